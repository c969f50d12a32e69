import { isOutcomeUnknown, isRefusal, MissingPayloadError, OutcomeUnknownError } from '@/api/errors'
import { SYSTEMWIDE } from '@/components/widgets/form/groupOptions'
import { useMe } from '@/composables/useMe'
import { useMergedEdit } from '@/composables/useMergedEdit'
import type { Happening } from '@/records/happening'
import { logFailure } from '@/utils/logFailure'
import { isSame, mergeEdits } from '@/utils/mergeEdits'
import { pick } from '@/utils/pick'
import type { HappeningKind } from '../kinds'
import { contentOf, draftOf, HAPPENING_FIELDS, nameOfDate, textsOf, type Content, type Draft } from './draft'

const SAVED_IN_PART =
  "The server's answer didn't arrive, so only a part of this may be saved. Please save it again."

const mayBeWaiting = (noun: string) =>
  `The server's answer didn't arrive, so our volunteers may have this ${noun} already, but without its community. ` +
  'You can save it again: they will see which one is complete.'

/**
 * Saves a draft, as a new record if there is no `original`. Saving takes several requests, and any can fail. So each
 * try starts from what the server holds, and a second one doubles no date, and no record that can be found.
 *
 * `save` resolves to false if the person declines to replace what others have written.
 */
export function useSaveDraft(kind: HappeningKind, original?: Happening) {
  const store = kind.useStore()
  const { myid, loggedIn, supportOrAdmin, fetchMe } = useMe()
  const merge = useMergedEdit<Content>(kind.noun, HAPPENING_FIELDS)
  let id = original?.id
  let isFinished = !!original
  /** A new record as it was last sent. */
  let sent: Draft | undefined
  /** What the draft held at first. */
  const before = contentOf(draftOf(kind, original))
  /** The community that the record was on, and those that earlier tries chose. Any others stay. */
  let replaceable: Set<number> | undefined

  async function fetchStored(id: number) {
    const page = await store.fetch({ id }).catch((error) => {
      // Somebody has deleted it.
      if (isRefusal(error)) store.forget(id)
      throw error
    })
    const [stored] = page.records
    if (!stored) throw new MissingPayloadError(kind.name)
    return stored
  }

  /** Finds the record of an earlier try without an answer. Only Support volunteers can list those without a community. */
  async function findSent() {
    if (!sent || !supportOrAdmin.value) return
    const { title, description } = textsOf(kind, sent)
    const { records } = await store.fetch({ pending: true })
    return records.find(
      (record) =>
        record.user?.id === myid.value &&
        !record.groups?.length &&
        record.title === title &&
        record.description === description,
    )?.id
  }

  /** Whether somebody has written another one in the form of what was last sent. A new title alone is a correction. */
  function isAnother(draft: Draft) {
    if (!sent) return false
    const [now, then] = [contentOf(draft), contentOf(sent)]
    const fields = ['description', 'location', 'dates'] as const
    return now.title !== then.title && fields.some((field) => !isSame(now[field], then[field]))
  }

  /** What an earlier try has stored, unless a volunteer has deleted it, or approved it and this is another one. */
  async function readEarlier(draft: Draft) {
    if (!id || isFinished) return id ? fetchStored(id) : undefined
    try {
      const stored = await fetchStored(id)
      if (stored.pending || !isAnother(draft)) return stored
    } catch (error) {
      if (!isRefusal(error) && !(error instanceof MissingPayloadError)) throw error
      // It is missing from a visitor's answer too.
      await fetchMe(['me'], true)
      if (!loggedIn.value) throw error
    }
    id = sent = replaceable = undefined
  }

  async function move(id: number, groupid: number, groups: Happening['groups']) {
    const current = groups?.map((group) => group.id) ?? []
    replaceable ??= new Set(current.slice(0, 1))
    replaceable.add(groupid)
    if (groupid > 0 && !current.includes(groupid)) await store.addGroup({ id, groupid })
    for (const old of current) {
      if (old !== groupid && replaceable.has(old)) await store.removeGroup({ id, groupid: old })
    }
  }

  async function saveSteps(draft: Draft) {
    id ??= await findSent()
    const stored = await readEarlier(draft)
    const current = draftOf(kind, stored)
    const edit = await merge(before, contentOf(draft), contentOf(current))
    if (!edit) return false
    const { changes, merged } = edit

    if (!id) {
      sent = draft
      id = await store.add(textsOf(kind, draft))
    }
    if (changes.photo) await store.setPhoto({ id, photoid: changes.photo.id })
    if (draft.groupid && ('groupid' in changes || replaceable)) await move(id, draft.groupid, stored?.groups)
    const rows = [...current.dates, ...draft.dates]
    await store.setDates({
      id,
      olddates: current.dates,
      newdates: merged.dates.map((date) => rows.find((row) => nameOfDate(row) === date)!),
    })
    const texts = stored ? textsOf(kind, changes) : {}
    if (Object.keys(texts).length) await store.save({ ...texts, id })
    else await store.reread(id).catch(logFailure('Saved record not shown yet'))
    isFinished = true
    return true
  }

  async function save(edited: Draft) {
    // The form stays editable meanwhile, and only what was validated may be sent.
    const draft = { ...edited }
    try {
      return await saveSteps(draft)
    } catch (error) {
      // When a sign-in has expired, a visitor's answer lacks the record.
      const isMissing = error instanceof MissingPayloadError && loggedIn.value
      if (!isOutcomeUnknown(error) && !isMissing) throw error
      const lost = draft.groupid === SYSTEMWIDE ? undefined : mayBeWaiting(kind.noun)
      throw new OutcomeUnknownError(error.message, id ? SAVED_IN_PART : lost)
    }
  }

  /**
   * Takes back a new record that is only partly saved, unless a volunteer has approved it. Without a community it would
   * seem to be meant for all.
   */
  async function discard() {
    if (id && !isFinished && (await fetchStored(id)).pending) await store.delete({ id })
  }

  /** Brings a draft up to date with the record, except for fields that were changed in the draft. */
  function takeOthers(draft: Draft, record?: Happening): Draft {
    const current = draftOf(kind, record)
    const theirs = contentOf(current)
    const { changes } = mergeEdits(HAPPENING_FIELDS, { before, mine: contentOf(draft), theirs })
    const edited = Object.keys(changes)
    Object.assign(before, theirs, pick(before, edited))
    return { ...current, ...pick(draft, edited) }
  }

  return { save, discard, takeOthers }
}
