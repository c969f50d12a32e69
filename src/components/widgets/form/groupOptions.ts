import type { Group, MyGroup } from '@/records/group'
import type { WorkCounter } from '@/records/work'
import { compareNames } from '@/utils/compareNames'

/** All groups at once, or none yet. */
export const NO_GROUP = null
export const SYSTEMWIDE = -2

export interface GroupOption {
  value: number | null
  text: string
}

export interface GroupOptionsQuery {
  /** The first entry stands for all groups, instead of asking to choose one. */
  all?: boolean
  /** The words of that entry: all communities, one's own, or those where one is active. */
  allMy?: boolean
  active?: boolean
  /** Every group of the network, of whatever type. */
  listall?: boolean
  systemwide?: boolean
  modonly?: boolean
  /** The counts to show behind each name. */
  work?: WorkCounter[]
  /** A group to offer even if it is not one's own, such as that of the record being edited. */
  alsoOffer?: Pick<Group, 'id' | 'nameshort' | 'namedisplay'>
  /** Only these entries stay. */
  disabledExceptFor?: (number | null)[] | null
}

function firstText({ all, allMy, active }: GroupOptionsQuery) {
  if (!all) return '-- Please choose --'
  if (active) return '-- My active communities --'
  return allMy ? '-- All my communities --' : '-- All communities --'
}

type Listed = Group & Partial<MyGroup>

const nameOf = (group: Pick<Group, 'nameshort' | 'namedisplay'>) => group.namedisplay || group.nameshort

function textOf(group: Listed, work: WorkCounter[] = []) {
  const backup = (group.mysettings?.active ?? true) ? '' : ' - backup'
  const counts = work.map((counter) => group.work?.[counter]).filter(Boolean)
  return [nameOf(group), ...counts.map((count) => ` (${count})${backup}`)].join('')
}

const isListed = (group: Listed, { listall, modonly }: GroupOptionsQuery) =>
  listall || (group.type === 'Trovana' && (!modonly || ['Owner', 'Moderator'].includes(group.role ?? '')))

export function groupOptions(groups: Listed[], query: GroupOptionsQuery): GroupOption[] {
  const entries = groups
    .filter((group) => isListed(group, query))
    .sort((a, b) => compareNames(nameOf(a), nameOf(b)))
    .map((group) => ({ value: group.id, text: textOf(group, query.work) }))

  const { alsoOffer } = query
  if (alsoOffer && !entries.some(({ value }) => value === alsoOffer.id)) {
    entries.push({ value: alsoOffer.id, text: nameOf(alsoOffer) })
  }

  const options: GroupOption[] = [
    { value: NO_GROUP, text: firstText(query) },
    ...(query.systemwide ? [{ value: SYSTEMWIDE, text: '-- Systemwide --' }] : []),
    ...entries,
  ]
  const { disabledExceptFor } = query
  return disabledExceptFor ? options.filter(({ value }) => disabledExceptFor.includes(value)) : options
}
