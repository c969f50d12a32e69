import type { HappeningQuery } from '@/api/HappeningAPI'
import type { Page } from '@/records/common'
import type { CommunityEvent, Happening, Volunteering } from '@/records/happening'
import type { WorkCounter } from '@/records/work'
import { useCommunityeventsStore } from '@/store/communityevents'
import { useVolunteeropsStore } from '@/store/volunteerops'

type Changes =
  'add' | 'save' | 'delete' | 'forget' | 'reread' | 'setPhoto' | 'addGroup' | 'removeGroup' | 'setDates'

/** What the two stores have in common. */
interface HappeningStore<Entry> extends Pick<ReturnType<typeof useCommunityeventsStore>, Changes> {
  get: (id: number | string) => Entry | undefined
  fetch: (query?: HappeningQuery) => Promise<Page<Entry>>
}

/** What sets events and volunteering opportunities apart, for the screens that serve both. */
export interface HappeningKind<Entry = Happening> {
  /** The server's name for a record, and the path of its page. */
  name: 'communityevent' | 'volunteering'
  /** The path of the list page. */
  listPage: 'communityevents' | 'volunteerings'
  /** The key of a community's settings that can forbid this kind. */
  setting: 'communityevents' | 'volunteering'
  /** The moderators' count of those that wait for approval. */
  counter: WorkCounter
  noun: string
  useStore: () => HappeningStore<Entry>
}

export const EVENTS: HappeningKind<CommunityEvent> = {
  name: 'communityevent',
  listPage: 'communityevents',
  setting: 'communityevents',
  counter: 'pendingevents',
  noun: 'event',
  useStore: useCommunityeventsStore,
}

export const OPPORTUNITIES: HappeningKind<Volunteering> = {
  name: 'volunteering',
  listPage: 'volunteerings',
  setting: 'volunteering',
  counter: 'pendingvolunteering',
  noun: 'opportunity',
  useStore: useVolunteeropsStore,
}
