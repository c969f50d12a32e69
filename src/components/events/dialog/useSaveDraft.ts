import { isOutcomeUnknown, MissingPayloadError, NetworkError } from '@/api/errors'
import type { Happening } from '@/records/happening'
import { isComplete } from '../dates/dateRows'
import type { HappeningKind } from '../kinds'
import { draftOf, textsOf, type Draft } from './draft'

type Parts = Pick<Happening, 'photo' | 'groups' | 'dates'>

/**
 * Returns a function that saves a draft, as a new record if there is no `original`. Saving takes several requests, and
 * any can fail. So each try starts from what the server holds, and a second one doubles no record and no date.
 */
export function useSaveDraft(kind: HappeningKind, original?: Happening) {
  const store = kind.useStore()
  let id = original?.id
  // A photo or community that wasn't changed here is not sent, since somebody else may have changed it.
  const opened = draftOf(kind, original)
  /** The community that the record was on, and those that earlier tries chose. Any others stay. */
  let replaceable: Set<number> | undefined

  async function fetchStored(id: number) {
    const [stored] = (await store.fetch({ id })).records
    if (!stored) throw new MissingPayloadError(kind.name)
    return stored
  }

  async function move(id: number, groupid: number, groups: Parts['groups']) {
    const current = groups?.map((group) => group.id) ?? []
    replaceable ??= new Set(current.slice(0, 1))
    replaceable.add(groupid)
    if (groupid > 0 && !current.includes(groupid)) await store.addGroup({ id, groupid })
    for (const old of current) {
      if (old !== groupid && replaceable.has(old)) await store.removeGroup({ id, groupid: old })
    }
  }

  async function saveParts(id: number, { photo, groupid, dates }: Draft, stored: Parts) {
    if (photo && photo.id !== opened.photo?.id && photo.id !== stored.photo?.id) {
      await store.setPhoto({ id, photoid: photo.id })
    }
    if (groupid && (groupid !== opened.groupid || replaceable)) await move(id, groupid, stored.groups)
    await store.setDates({ id, olddates: stored.dates ?? [], newdates: dates.filter(isComplete) })
  }

  async function save(draft: Draft) {
    if (id) {
      await saveParts(id, draft, await fetchStored(id))
      await store.save({ ...textsOf(kind, draft), id })
    } else {
      id = await store.add(textsOf(kind, draft))
      await saveParts(id, draft, {})
      await store.refresh(id)
    }
  }

  // The form stays editable meanwhile, and only what was validated may be sent.
  return (edited: Draft) =>
    save({ ...edited }).catch((error) => {
      // The steps after a lost answer were not sent, so "this may have gone through" would be wrong.
      throw isOutcomeUnknown(error) ? new NetworkError(error.message) : error
    })
}
