import { computed, ref, watch } from 'vue'
import { ExplainedError } from '@/api/errors'
import { useMe } from '@/composables/useMe'
import { useMergedEdit } from '@/composables/useMergedEdit'
import { useTrystStore } from '@/store/tryst'
import { dayjs, ISO_DAY } from '@/utils/dates'
import { logFailure } from '@/utils/logFailure'

const TIME = 'HH:mm'
/** With the month and the year: an earlier handover may have been on the same weekday and date. */
const fullTime = (arrangedfor: string) => dayjs(arrangedfor).format('dddd Do MMMM YYYY HH:mm a')

interface Arrangement {
  time: string
}

/** The day and time of the hand-over with a member. They show the arrangement until they are changed. */
export function useHandover(userid: () => number, proposedDay?: string) {
  const trysts = useTrystStore()
  const { myid } = useMe()
  trysts.fetch().catch(logFailure('No hand-overs'))

  const tryst = computed(() => trysts.getByUser(userid()))
  const arranged = (format: string) => (tryst.value ? dayjs(tryst.value.arrangedfor).format(format) : '')

  const merge = useMergedEdit<Arrangement>('handover', { time: 'time' })
  const arrangement = (): Arrangement => ({
    time: tryst.value ? fullTime(tryst.value.arrangedfor) : 'No time',
  })
  /** What was arranged when the person began to change it. */
  let before: Arrangement | undefined

  const typed = ref<{ day?: string; time?: string }>({ day: proposedDay })
  const field = (name: 'day' | 'time', format: string) =>
    computed({
      get: () => typed.value[name] ?? arranged(format),
      set(value) {
        before ??= arrangement()
        // The day that was left as it is belongs to a new time, also when the arrangement is cancelled meanwhile.
        typed.value = { day: day.value || undefined, time: time.value || undefined, [name]: value }
      },
    })
  const day = field('day', ISO_DAY)
  const time = field('time', TIME)
  const changed = computed(() => day.value !== arranged(ISO_DAY) || time.value !== arranged(TIME))
  /** A time that was chosen has no day. Without one, the time that is arranged already stays. */
  const needsDay = computed(() => !day.value && !!time.value && time.value !== arranged(TIME))

  watch(userid, (_, previous) => {
    before = undefined
    // A time that was chosen before the member stays.
    if (tryst.value || trysts.getByUser(previous)) typed.value = { day: proposedDay }
  })

  /** Resolves to false if the person declines to replace a time that the other member has chosen meanwhile. */
  async function save() {
    if (!day.value || !time.value || !changed.value) return
    const arrangedfor = dayjs(`${day.value} ${time.value}`).toISOString()
    before ??= arrangement()
    // The other member, or an earlier try whose answer was lost, may have made an arrangement meanwhile.
    await trysts.fetch()
    const edit = await merge(before, { time: fullTime(arrangedfor) }, arrangement())
    if (!edit) return false
    if (!edit.changes.time) return
    if (tryst.value) await trysts.edit({ id: tryst.value.id, arrangedfor })
    else await trysts.add({ user1: myid.value!, user2: userid(), arrangedfor })
  }

  async function cancel() {
    const shown = arrangement().time
    await trysts.fetch()
    const now = arrangement().time
    if (tryst.value && now !== shown) throw new ExplainedError(`The time has changed to ${now} meanwhile.`)
    if (tryst.value) await trysts.delete({ id: tryst.value.id })
    typed.value = {}
    before = undefined
  }

  /** Leaves the hand-over for later. */
  const clear = () => (typed.value = { day: '' })

  return { day, time, changed, needsDay, save, cancel, clear }
}
