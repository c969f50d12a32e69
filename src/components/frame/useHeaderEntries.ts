/*
 * Builds the two lists of header links as computed values over the news store and the current
 * member. A poll fetches the counts into those sources, and a change of member id starts a fetch
 * too. The lists read the counts reactively, so they follow without being rebuilt by hand.
 */
import { computed, watch } from 'vue'
import { firstPageLoaded } from '@/api/firstPage'
import { useMe } from '@/composables/useMe'
import { usePoll } from '@/composables/usePoll'
import { useNewsfeedStore } from '@/store/newsfeed'
import type { IconName } from '@/utils/icons'

export interface Entry {
  label: string
  icon: IconName
  to: string
  /**
   * Undefined where an entry has nothing to count, and for My Posts until the member's record has
   * the number.
   */
  count?: number
  /** Says what is counted. */
  counted?: string
}

const COUNTS_PAUSE = 60_000

/** The entries of the members' header in its two groups. Their counts are kept up to date. */
export function useHeaderEntries() {
  const news = useNewsfeedStore()
  const { me, myid, loggedIn, simple, fetchMe } = useMe()

  const refreshCounts = usePoll(async () => {
    await firstPageLoaded()
    // The login is checked after the wait and on each round, so somebody who signs in later is
    // included, and a visitor causes no requests.
    if (loggedIn.value) await Promise.all([news.fetchCount(), fetchMe(['openposts'], true)])
  }, COUNTS_PAUSE)
  // A newly signed-in member would otherwise have to wait for the next round.
  watch(myid, refreshCounts)

  // Gives an empty list in simple mode, so that spreading it adds nothing. It is called inside the
  // computed lists, which therefore follow a change of mode.
  const onFullSite = (...entries: Entry[]) => (simple.value ? [] : entries)

  const sections = computed<Entry[]>(() => [
    { label: 'Browse', icon: 'eye', to: '/browse' },
    { label: 'Give', icon: 'gift', to: '/give' },
    { label: 'Ask', icon: 'shopping-cart', to: '/find' },
    { label: 'My Posts', icon: 'home', to: '/myposts', count: me.value?.openposts, counted: 'open post' },
    ...onFullSite(
      {
        label: 'ZizuVivo',
        icon: 'coffee',
        to: '/chitchat',
        count: news.count,
        counted: 'unread ZizuVivo post',
      },
      { label: 'Events', icon: 'calendar-alt', to: '/communityevents' },
      { label: 'Volunteer', icon: 'hands-helping', to: '/volunteerings' },
    ),
  ])

  const services = computed<Entry[]>(() => [
    ...onFullSite({ label: 'Promote', icon: 'bullhorn', to: '/promote' }),
    { label: 'Help', icon: 'question-circle', to: '/help' },
    { label: 'Settings', icon: 'cog', to: '/settings' },
  ])

  return { sections, services }
}
