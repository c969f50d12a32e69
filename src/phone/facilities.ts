import { isPhone, PhoneError } from './platform'

const LOCATING_TIMEOUT = 20_000
const ANSWER_DELAY = 1000

/** Opens the camera for one photo; a browser without one offers its files. */
export async function takePhoto(): Promise<File> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    const { webPath } = await Camera.getPhoto({
      source: CameraSource.Camera,
      resultType: CameraResultType.Uri,
      quality: 50,
      width: 800,
      height: 800,
      webUseInput: true,
    })
    const picture = await (await fetch(webPath!)).blob()
    return new File([picture], 'photo.jpg', { type: picture.type || 'image/jpeg' })
  } catch (error) {
    if (wasCancelled(error)) throw new PhoneError('No photo taken or chosen')
    throw new PhoneError("The camera can't be used. Please check that the app may use it.", { cause: error })
  }
}

export async function findPosition(): Promise<{ lat: number; lng: number }> {
  const { Geolocation } = await import('@capacitor/geolocation')
  try {
    const { coords } = await Geolocation.getCurrentPosition({ timeout: LOCATING_TIMEOUT })
    return { lat: coords.latitude, lng: coords.longitude }
  } catch (error) {
    throw new PhoneError("We can't tell where you are. Please check that the app may know your location.", {
      cause: error,
    })
  }
}

export interface Contact {
  displayName?: string
  phoneNumbers: { type?: string; value: string }[]
  emails: { type?: string; value: string }[]
}

/** Browsers have no address book to offer. */
export const canPickContact = isPhone

/** Lets somebody choose one contact from the phone's address book; resolves to nothing if they cancel. */
export async function pickContact(): Promise<Contact | undefined> {
  if (!isPhone()) throw new PhoneError('A browser has no address book.')
  const { Contacts } = await import('@capacitor-community/contacts')
  try {
    const picked = await Promise.race([
      Contacts.pickContact({ projection: { name: true, phones: true, emails: true } }),
      backInApp(),
    ])
    if (!picked) return undefined
    const { contact } = picked
    return {
      displayName: contact.name?.display ?? undefined,
      phoneNumbers: (contact.phones ?? []).flatMap(({ type, number }) =>
        number ? [{ type, value: number }] : [],
      ),
      emails: (contact.emails ?? []).flatMap(({ type, address }) =>
        address ? [{ type, value: address }] : [],
      ),
    }
  } catch (error) {
    if (/permission/i.test(String(error))) throw new PhoneError('Sorry, no permission')
    throw new PhoneError(`Sorry: error ${error instanceof Error ? error.message : error}`)
  }
}

interface CalendarEvent {
  title: string
  description: string
  start: Date
  end: Date
}

/** Opens the phone's calendar with a new event filled in. */
export async function addToCalendar({ title, description, start, end }: CalendarEvent) {
  if (!isPhone())
    throw new PhoneError('A browser has no calendar. On your phone, the app can add this to yours.')
  const { CapacitorCalendar } = await import('@ebarooni/capacitor-calendar')
  await CapacitorCalendar.createEventWithPrompt({
    title,
    description,
    startDate: start.getTime(),
    endDate: end.getTime(),
  })
}

/** Describes this device for the support volunteers. */
export async function deviceId() {
  const { Device } = await import('@capacitor/device')
  return (await Device.getId()).identifier
}

/** Android doesn't say that its address book was closed without a choice; it only comes back to the app. */
function backInApp() {
  return new Promise<void>((resolve) => {
    document.addEventListener('visibilitychange', function look() {
      if (document.hidden) return
      document.removeEventListener('visibilitychange', look)
      setTimeout(resolve, ANSWER_DELAY)
    })
  })
}

const wasCancelled = (error: unknown) => /cancell?ed|no image/i.test(String(error))
