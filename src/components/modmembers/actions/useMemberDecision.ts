import { createEventHook } from '@vueuse/core'
import { inject, provide, type InjectionKey } from 'vue'
import { useDecision } from '@/composables/useDecision'
import { useMe } from '@/composables/useMe'
import type { Comment } from '@/records/comment'
import type { Role } from '@/records/group'
import type { Member, Membership, ModeratedUser, SpammerCollection } from '@/records/member'
import { useMembersStore } from '@/store/members'
import { useSpammersStore } from '@/store/spammers'
import { useUserStore } from '@/store/user'
import { NOTE_LINES } from '@/utils/constants'
import { datetimeshort } from '@/utils/dates'
import { POSTING_STATUSES, TRUST_LEVELS, userIdOf } from '@/utils/members'
import { needsReview } from '../review/memberships'

type Person = ModeratedUser | Member

// A report that is new on the card is one's own: others can't report somebody twice.
export const LISTINGS: Partial<Record<SpammerCollection, string>> = {
  Spammer: 'has been confirmed as a spammer',
  Whitelisted: 'has been whitelisted',
  PendingRemove: 'has been disputed as a spammer',
}
const ROLES: Record<Role, string> = {
  Member: 'has been made an ordinary member',
  Moderator: 'has been made a Moderator',
  Owner: 'has been made an Owner',
}

export const setTo = <Value>(choices: { value: Value; text: string }[], chosen: Value) =>
  `has been set to “${choices.find(({ value }) => value === chosen)?.text ?? chosen}”`

export const withNote = (note: Pick<Comment, (typeof NOTE_LINES)[number]>) =>
  `has got the note “${NOTE_LINES.flatMap((line) => note[line] || []).join(' ')}”`

/** What volunteers have decided about somebody on all communities, or noted. */
function standingOf({ spammer, trustlevel, comments }: Person, myid?: number) {
  const notes = comments?.filter(({ byuser }) => byuser?.id !== myid) ?? []
  const state = [setTo(TRUST_LEVELS, trustlevel || null), ...notes.map(withNote)]
  if (!spammer) state.push('has been taken off the list of spammers')
  else if (LISTINGS[spammer.collection]) state.push(LISTINGS[spammer.collection]!)
  return state
}

function standingOn(membership: Membership) {
  const status = setTo(POSTING_STATUSES, membership.ourpostingstatus || 'MODERATED')
  return [ROLES[membership.role], status, ...(needsReview(membership) ? [] : ['has been reviewed'])]
}

interface OwnChange {
  userid: number
  /** For what holds on one community only. */
  groupid?: number | null
  state: string
}

/** Tells the cards of a member what this person has just made of them on another card or in a dialog. */
export const ownChange = createEventHook<OwnChange>()

function createDecision(person: () => Person, groupid: () => number | null | undefined) {
  const members = useMembersStore()
  const spammers = useSpammersStore()
  const users = useUserStore()
  const { hasPermissionSpamAdmin, myid } = useMe()

  const holderOf = (one?: Person) => (one && 'heldby' in one ? one.heldby : null)
  const banOf = (one: Person) => ('bandate' in one ? one.bandate : null)
  function factsOf(one: Person, heldby = holderOf(one), bandate = banOf(one)) {
    const membership = one.memberof?.find(({ id }) => id === groupid())
    const state = [...standingOf(one, myid.value), ...(membership ? standingOn(membership) : [])]
    if (bandate) state.push(`has been banned again (${datetimeshort(bandate)})`)
    return { id: membership?.membershipid, heldby, state }
  }

  /** Who holds somebody stands only in the lists. */
  async function readHolder(userid: number, { spammer }: Person) {
    if (spammer?.collection === 'PendingAdd' && hasPermissionSpamAdmin.value) {
      const heldby = await spammers.readHolder({ id: spammer.id, userid })
      members.keepHolder(userid, heldby)
      return heldby
    }
    if (!holderOf(person())) return null
    const listed = await members.rereadLastList()
    return holderOf(listed.find(({ id }) => id === person().id))
  }

  /** So does a ban. */
  async function readBan(userid: number) {
    const about = groupid()
    return banOf(person()) && about ? (await members.findBan({ userid, groupid: about }))?.bandate : null
  }

  const { decide, accept } = useDecision({
    noun: 'member',
    names: {},
    shown: () => factsOf(person()),
    async read() {
      const userid = userIdOf(person())
      await users.reread(userid)
      const current = users.get(userid)
      return current && factsOf(current, await readHolder(userid, current), await readBan(userid))
    },
  })

  ownChange.on(({ userid, state, ...place }) => {
    const isHere = !place.groupid || place.groupid === groupid()
    if (isHere && userid === userIdOf(person())) accept(() => ({ state: [state] }))
  })

  /** Pages that are kept may show the same member, and what is decided here is no news to their cards. */
  async function decideForAll<Result>(step: () => Promise<Result>) {
    const [userid, about] = [userIdOf(person()), groupid()]
    // The card's own record stays as it was if the decision takes it off the list.
    const records = () => [person(), users.get(userid) ?? []].flat()
    const general = () => records().flatMap((one) => standingOf(one, myid.value))
    const all = () => records().flatMap((one) => factsOf(one).state)
    let before: string[] = []
    const result = await decide(() => {
      before = all()
      return step()
    })
    for (const state of new Set(all())) {
      if (before.includes(state)) continue
      void ownChange.trigger({ userid, groupid: general().includes(state) ? undefined : about, state })
    }
    return result
  }

  return { decide: decideForAll }
}

const DECISION: InjectionKey<ReturnType<typeof createDecision>> = Symbol('member')

/** Checks decisions about a member against what colleagues have decided: the surrounding card's, if there is one. */
export const useMemberDecision = (...about: Parameters<typeof createDecision>) =>
  inject(DECISION, () => createDecision(...about), true)

/** The same for a card, so that each of its controls knows what the others have changed. */
export function provideMemberDecision(...about: Parameters<typeof createDecision>) {
  const decision = createDecision(...about)
  provide(DECISION, decision)
  return decision
}
