/*
 * Holds addresses of the app, grouped by the sign-in under which they are to be opened. Most are
 * written as short lists of pages that under expands, and spreading joins these into one array for
 * a sign-in. The record is partial, so code that looks up a sign-in has to expect that there is no
 * list for it.
 */
import type { SignIn } from './app'

/**
 * Splits at white space, so a space within a page has to be encoded, as in SB1%201AA. Trimming
 * keeps a list that starts or ends with a line break from yielding an empty page. The folder
 * '/give' with 'whoami' becomes /give/whoami, and an empty folder with 'about' becomes /about.
 */
const under = (folder: string, pages: string) =>
  pages
    .trim()
    .split(/\s+/)
    .map((page) => `${folder}/${page}`)

/**
 * This place travels within the address itself, as JSON. It must go through encodeURIComponent
 * there, which turns its quotes, braces and commas into percent codes and leaves no white space at
 * which under would split it.
 */
const DUNMERE = JSON.stringify({
  name: 'Dunmere',
  bbox: [
    [52.89, -1.21],
    [52.91, -1.19],
  ],
})

/** At least one address for every route, under somebody who may see it. A new page adds its own. */
export const SAMPLE_ADDRESSES: Partial<Record<SignIn | 'visitor', string[]>> = {
  visitor: [
    ...under(
      '',
      'about help terms privacy disclaimer mobile norfolk how-it-works what-to-do-with-an-old/chair',
    ),
    ...under('', 'appupdate maintenance forgot unsubscribed no-such-page'),
    ...under('', 'engage?action=forgot merge?id=1&uid=sandbox yahoologin?returnto=/about'),
    ...under('', 'donate donated donations-this-month votefortrovana'),
    ...under('', 'message/144 livemap visualise explore give find'),
    ...under('/give', 'whereami?postcode=SB1%201AA whoami'),
    ...under('/find', 'whereami whoami'),
    ...under('/explore', `Ashcombe location/SB1%201AA region/Wales place/${encodeURIComponent(DUNMERE)}`),
    ...under('', 'communityevents/1 communityevent/1 volunteerings/1 volunteering/3'),
    ...under('', 'stories/1 stories/authority/1 story/1 jobs job/1'),
    ...under('', 'shortlinks/1 shortlink/unknown noticeboards/1 poster/1'),
    ...under('/stats', 'Ashcombe authorities authority/2 heatmap'),
    '/councils',
    ...under(
      '/councils',
      `banners bestpractice bulkywaste businesscards casestudies/cumbria casestudies/essex casestudies/sutton
      climate-emergency giveandtake graphics keylinks othercouncils overview photosvideos posters pressrelease
      socialhousing socialmedia stories volunteers why workbest`,
    ),
  ],
  newcomer: ['/explore/join/2'],
  member: [
    ...under('', 'settings settings/confirmmail/sandbox profile/9 mydata unsubscribe giftaid'),
    ...under('', 'browse isochrones myposts mypost/171 chats chats/1 handover/1 chitchat chitchat/2'),
    ...under('', 'stories/fornewsletter shortlinks promote'),
  ],
  moderator: [
    ...under('', 'tendrix forum discourse alert/viewed/2'),
    '/',
    ...under('/tendrix', 'messages/pending messages/approved messages/edits message/101 admins'),
    ...under(
      '/tendrix/members',
      `approved/1 approved/search/oscar approved/search/1/9 review related stories feedback/1 notes
      microvolunteering/1`,
    ),
    ...under('/tendrix', 'chats/20 chats/review logs settings/1 teams map/1'),
    ...under('/tendrix', 'communityevents volunteering publicity'),
  ],
  support: under('/tendrix', 'spammers members/newsletter support/14 support/refer/20'),
  admin: ['/tendrix/giftaid'],
}
