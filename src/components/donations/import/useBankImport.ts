import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useApi } from '@/api'
import { explain } from '@/api/errors'
import { useAskBeforeLeaving } from '@/composables/useAskBeforeLeaving'
import { useChange } from '@/composables/useChange'
import { useConfirm } from '@/composables/useConfirm'
import { onLeave, useIsSeen } from '@/composables/useShown'
import { useDonationsStore } from '@/store/donations'
import { sentDonations, type SentOutcome } from '@/store/helpers/sentDonations'
import { runPooled } from '@/utils/runPooled'
import { useRecordedDonations } from '../useRecordedDonations'
import { findDonorError } from './findDonorError'
import type { BankDonation } from './parseBankList'

export const HOW_TO_FINISH = 'To finish it, submit the same list again: what was recorded is not sent twice.'

const IMPORTED_BY_OTHERS =
  'Somebody else is importing this list too, and this donation is recorded twice now.'

const CHECKS_AT_ONCE = 4

/** `key` finds a donation again when its list is submitted again. Equal donations in one list are numbered. */
type Entry = BankDonation & { key: string }

function withKeys(donations: BankDonation[]): Entry[] {
  const counts = new Map<string, number>()
  return donations.map((donation) => {
    const { date, amount, userid, reference } = donation
    const identity = `${date} ${amount} ${userid} ${reference.trim()}`
    const count = (counts.get(identity) ?? 0) + 1
    counts.set(identity, count)
    return { ...donation, key: `${identity} ${count}` }
  })
}

/** Validates a pasted list of bank donations and records each of them at most once. */
export function useBankImport() {
  const api = useApi()
  const donations = useDonationsStore()
  const countRecorded = useRecordedDonations()
  const { confirm } = useConfirm()

  const csv = ref('')
  const { busy, failure: error, run } = useChange()
  /** Set while the text is as it was when it passed validation. */
  const validated = shallowRef<Entry[]>()
  /** The list whose outcomes are shown. */
  const submitted = shallowRef<Entry[]>([])
  const outcomes = reactive(new Map<string, SentOutcome | 'failed'>())
  /** A whole list has gone through. Another import needs a new visit to the page. */
  const finished = ref(false)
  const isSeen = useIsSeen()

  watch(csv, () => (validated.value = undefined), { flush: 'sync' })
  onLeave(() => {
    if (!finished.value) return
    // The next list may be there already.
    if (validated.value === submitted.value) csv.value = ''
    submitted.value = []
    finished.value = false
  })
  useAskBeforeLeaving(() => busy.value && !!validated.value, {
    title: 'Leave during the import?',
    message: `It stops when you leave. ${HOW_TO_FINISH}`,
    ok: 'Leave',
  })

  const needsSending = ({ key }: Entry) => (outcomes.get(key) ?? 'failed') === 'failed'
  const results = computed(() =>
    submitted.value.map((entry) => ({ ...entry, outcome: outcomes.get(entry.key) ?? ('waiting' as const) })),
  )

  /** Looks up what became of a donation on an earlier visit, or in another tab. */
  async function recall({ key }: Entry) {
    const outcome = await sentDonations.get(key)
    if (outcome) outcomes.set(key, outcome)
    return !!outcome
  }

  async function validate() {
    validated.value = undefined
    const { parseBankList } = await import('./parseBankList')
    const list = parseBankList(csv.value)
    // These are the rows above any error in the text, so an error among them comes first.
    const donorError = await findDonorError(list.donations, (id) => api.user.fetch({ id }))
    error.value = donorError ?? list.error ?? ''
    if (error.value) return false
    const entries = withKeys(list.donations)
    const known = await Promise.all(entries.map(recall))
    if (!submitted.value.length && known.includes(true)) submitted.value = entries
    validated.value = entries
    return true
  }

  /** Whether somebody else has recorded such a donation. Those from here are known by their keys. */
  async function isRepeated(entry: Entry) {
    const identity = `${entry.date} ${entry.amount} ${entry.userid} `
    const own = [...outcomes].filter(([key, outcome]) => key.startsWith(identity) && outcome !== 'failed')
    return (await countRecorded(entry)) > own.length
  }

  async function findRepeated(entries: Entry[]) {
    const repeated: number[] = []
    const check = (entry: Entry) => async () => void ((await isRepeated(entry)) && repeated.push(entry.row))
    await runPooled(entries.filter(needsSending).map(check), CHECKS_AT_ONCE)
    return repeated.sort((a, b) => a - b)
  }

  const confirmRepeats = (rows: number[]) =>
    confirm({
      title: 'Record these donations again?',
      message: [
        `These rows are recorded already: ${rows.join(', ')}.`,
        'Perhaps a colleague has imported them. If so, please take them out of the list.',
      ],
      ok: 'Record again',
      danger: true,
    })

  /** Resolves to whether to go on with the next donation. */
  async function send({ key, row, userid, amount, date }: Entry) {
    const { outcome, failure } = await donations.record(key, { userid, amount, date })
    outcomes.set(key, outcome)
    if (failure) error.value = `Stopped at row ${row}.  ${explain(failure)}`
    return !failure
  }

  async function submit() {
    if (!validated.value || finished.value) return false
    await Promise.all(validated.value.map(recall))
    const repeated = await findRepeated(validated.value)
    if (repeated.length && !(await confirmRepeats(repeated))) return false
    submitted.value = validated.value
    // Of two volunteers who begin at the same time, neither has found anything recorded before.
    let mustCheck = !repeated.length
    for (const entry of submitted.value) {
      await recall(entry)
      if (!isSeen()) return false
      if (!needsSending(entry)) continue
      if (!(await send(entry))) break
      if (mustCheck && (await isRepeated(entry))) {
        error.value = `Stopped at row ${entry.row}.  ${IMPORTED_BY_OTHERS}`
        break
      }
      mustCheck = false
    }
    finished.value = !submitted.value.some(needsSending)
    return finished.value && !error.value
  }

  return {
    csv,
    error,
    busy,
    validated,
    results,
    finished,
    validate: () => run(validate),
    submit: () => run(submit),
  }
}
