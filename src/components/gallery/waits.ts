import { PhoneError } from '@/phone'

// Simulated server responses for the gallery.
export const wait = () => new Promise<void>((resolve) => setTimeout(resolve, 500))
export const never = () => new Promise<never>(() => {})
export async function fail(): Promise<never> {
  await wait()
  throw new PhoneError('This always fails.')
}
