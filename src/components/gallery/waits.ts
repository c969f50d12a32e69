import { PhoneError } from '@/phone'

// What a server might do with a request.
export const wait = () => new Promise<void>((resolve) => setTimeout(resolve, 500))
export const never = () => new Promise<never>(() => {})
export async function fail(): Promise<never> {
  await wait()
  throw new PhoneError('This always fails.')
}
