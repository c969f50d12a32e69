import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useApi } from '@/api'
import { explain, isOutcomeUnknown } from '@/api/errors'
import { useOneAtATime } from '@/composables/useOneAtATime'
import { useDonationsStore } from '@/store/donations'
import { findDonorError } from './findDonorError'
import type { BankDonation } from './parseBankList'

/** `unknown`: it was sent, but the answer was lost. */
type Outcome = 'recorded' | 'failed' | 'unknown'

/** `key` finds a donation again after the text was edited. Equal donations in one list are numbered. */
type Entry = BankDonation & { key: string }

function withKeys(donations: BankDonation[]): Entry[] {
  const counts = new Map<string, number>()
  return donations.map((donation) => {
    const identity = `${donation.date} ${donation.amount} ${donation.userid}`
    const count = (counts.get(identity) ?? 0) + 1
    counts.set(identity, count)
    return { ...donation, key: `${identity} ${count}` }
  })
}

/** Validates a pasted list of bank donations and records each of them at most once. */
export function useBankImport() {
  const api = useApi()
  const donations = useDonationsStore()

  const csv = ref('')
  const error = ref('')
  const { busy, run } = useOneAtATime()
  /** Set while the text is as it was when it passed validation. */
  const validated = shallowRef<Entry[]>()
  const submitted = shallowRef<Entry[]>([])
  const outcomes = reactive(new Map<string, Outcome>())
  /** A whole list has gone through. Another import needs a new visit to the page. */
  const finished = ref(false)

  watch(csv, () => (validated.value = undefined), { flush: 'sync' })

  const needsSending = ({ key }: Entry) => (outcomes.get(key) ?? 'failed') === 'failed'
  const results = computed(() =>
    submitted.value.map((entry) => ({ ...entry, outcome: outcomes.get(entry.key) ?? ('waiting' as const) })),
  )

  async function validate() {
    validated.value = undefined
    const { parseBankList } = await import('./parseBankList')
    const list = parseBankList(csv.value)
    // These are the rows above any error in the text, so an error among them comes first.
    const donorError = await findDonorError(list.donations, (id) => api.user.fetch({ id }))
    error.value = donorError ?? list.error ?? ''
    if (!error.value) validated.value = withKeys(list.donations)
    return !error.value
  }

  async function submit() {
    if (!validated.value || finished.value) return false
    submitted.value = validated.value
    for (const { key, row, userid, amount, date } of submitted.value.filter(needsSending)) {
      try {
        outcomes.set(key, (await donations.add({ userid, amount, date })) ? 'recorded' : 'failed')
      } catch (failure) {
        outcomes.set(key, isOutcomeUnknown(failure) ? 'unknown' : 'failed')
        error.value = `Stopped at row ${row}.  ${explain(failure)}`
        break
      }
    }
    finished.value = !submitted.value.some(needsSending)
    return finished.value && !error.value
  }

  const oneAtATime = (step: () => Promise<boolean>) => () =>
    run(() => {
      error.value = ''
      return step()
    })

  return {
    csv,
    error,
    busy,
    validated,
    results,
    finished,
    validate: oneAtATime(validate),
    submit: oneAtATime(submit),
  }
}
