import { useMiscStore } from '@/store/misc'

const KEPT_FOR_MS = 24 * 60 * 60 * 1000

const isTypedText = (key: string): key is `typed-${string}` => key.startsWith('typed-')

/** Forgets what the device keeps of the unsent texts in a form, and all such texts that are older than a day. */
export function forgetKeptTexts(form?: string) {
  const misc = useMiscStore()
  for (const key of Object.keys(misc.values).filter(isTypedText)) {
    const { typedAt = Date.now() } = misc.get(key) ?? {}
    if (key.startsWith(`typed-${form}/`) || Date.now() - typedAt > KEPT_FOR_MS)
      misc.set({ key, value: undefined })
  }
}
