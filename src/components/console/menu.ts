/*
 * Describes the console's menu as plain data: sections in their order, with the entries' links and
 * the names of the counters behind their badges. Nothing is counted or hidden here. useMenu drops
 * the entries somebody may not see and turns the counter names into sums, so the order and the
 * grouping are changed in MENU alone.
 */
import type { Permission } from '@/records/user'
import type { WorkCounter } from '@/records/work'

/**
 * Counters that share a badge are added up: with 2 socialactions and 3 popularposts, Publicity
 * shows 5.
 */
export interface MenuEntry {
  /**
   * Not unique: "Approved" stands under both Messages and Members, so only the link tells the two
   * apart.
   */
  name: string
  link: string
  /** Counted in the red badge. */
  count?: WorkCounter[]
  /** Counted in the blue badge. */
  othercount?: WorkCounter[]
  /** Who sees the entry, and who sees its red badge; without them, everybody. */
  permission?: Permission
  /**
   * Without this right the red count becomes 0, but the entry stays, as Spammers does for somebody
   * who lacks SpamAdmin.
   */
  countPermission?: Permission
  /**
   * Applies on top of permission: an entry that sets both needs both to be met.
   */
  supportOnly?: boolean
}

/**
 * useMenu keeps a section even when none of its entries is left for somebody.
 */
export interface MenuSection {
  heading?: string
  entries: MenuEntry[]
}

/** The console's queues and tools, in the order of the menu. */
export const MENU: MenuSection[] = [
  { entries: [{ name: 'Dashboard', link: '/tendrix' }] },
  {
    heading: 'Messages',
    entries: [
      {
        name: 'Pending',
        link: '/tendrix/messages/pending',
        count: ['pending'],
        othercount: ['pendingother'],
      },
      { name: 'Approved', link: '/tendrix/messages/approved' },
      { name: 'Edits', link: '/tendrix/messages/edits', count: ['editreview'] },
    ],
  },
  {
    heading: 'Members',
    entries: [
      { name: 'Approved', link: '/tendrix/members/approved' },
      { name: 'Member Review', link: '/tendrix/members/review', count: ['spammembers'] },
      {
        name: 'Chat Review',
        link: '/tendrix/chats/review',
        count: ['chatreview'],
        othercount: ['chatreviewother'],
      },
      { name: 'Related', link: '/tendrix/members/related', count: ['relatedmembers'] },
      { name: 'Stories', link: '/tendrix/members/stories', count: ['stories'] },
      {
        name: 'Newsletter',
        link: '/tendrix/members/newsletter',
        count: ['newsletterstories'],
        permission: 'Newsletter',
      },
      { name: 'Gift Aid', link: '/tendrix/giftaid', count: ['giftaid'], permission: 'GiftAid' },
      { name: 'Feedback', link: '/tendrix/members/feedback', othercount: ['happiness'] },
      { name: 'MicroVols', link: '/tendrix/members/microvolunteering' },
      { name: 'Notes', link: '/tendrix/members/notes' },
    ],
  },
  {
    entries: [
      { name: 'Events', link: '/tendrix/communityevents', count: ['pendingevents'] },
      { name: 'Volunteering', link: '/tendrix/volunteering', count: ['pendingvolunteering'] },
      { name: 'Publicity', link: '/tendrix/publicity', count: ['socialactions', 'popularposts'] },
      { name: 'Admins', link: '/tendrix/admins', count: ['pendingadmins'] },
      {
        name: 'Spammers',
        link: '/tendrix/spammers',
        count: ['spammerpendingadd', 'spammerpendingremove'],
        countPermission: 'SpamAdmin',
      },
    ],
  },
  {
    entries: [
      { name: 'Logs', link: '/tendrix/logs' },
      { name: 'Support', link: '/tendrix/support', supportOnly: true },
      { name: 'Settings', link: '/tendrix/settings' },
      { name: 'Teams', link: '/tendrix/teams' },
    ],
  },
]
