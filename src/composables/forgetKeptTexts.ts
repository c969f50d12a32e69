import { useMiscStore } from '@/store/misc'

const KEPT_FOR_MS = 24 * 60 * 60 * 1000

const isTypedText = (key: string): key is `typed-${string}` => key.startsWith('typed-')

/**
 * Forgets what the device keeps of the unsent texts in a form, but for a `rest` that was written after what is sent, and
 * all such texts that are older than a day.
 */
export function forgetKeptTexts(form?: string, rest?: string) {
  const misc = useMiscStore()
  for (const key of Object.keys(misc.values).filter(isTypedText)) {
    const kept = misc.get(key)
    const isOld = !!kept && Date.now() - kept.typedAt > KEPT_FOR_MS
    const isOfForm = key.startsWith(`typed-${form}/`)
    if (isOld || isOfForm)
      misc.set({ key, value: kept && rest && isOfForm ? { ...kept, text: rest } : undefined })
  }
}
