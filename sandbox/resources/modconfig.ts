/*
 * Keeps moderators' configurations and their standard messages, and serves them through
 * '/modconfig', '/stdmsg' and the 'configs' part of the session. A message belongs to a
 * configuration by its configid, and it has no access rules of its own: its handlers check the
 * configuration instead. Reading goes through find, which asks reasonToSee, and changing goes
 * through findToChange, which also asks isLocked. The tables hold only settings; whole adds the
 * users, the reason for seeing it and the messages each time.
 */
import type { ModConfig, StdMsg, StdMsgAction } from '../../src/records/modconfig'
import { groups, isSupport, isVolunteer, memberships, moderatedBy, mustVolunteer } from '../data/groups'
import { Table } from '../data/network'
import { people, type Person } from '../data/people'
import { deny, refuse, resource, type Call } from '../server/server'
import { sessionPart } from './session'

/** A configuration without what is worked out from the rest of the network. */
type Config = Omit<ModConfig, 'using' | 'cansee' | 'sharedby' | 'sharedon' | 'stdmsgs'>

/**
 * The defaults both for the configurations below and for one that is created without a copy.
 */
const UNTOUCHED: Omit<Config, 'id' | 'name'> = {
  protected: false,
  messageorder: null,
  chatread: false,
  fromname: 'My name',
  coloursubj: true,
  subjlen: '68',
  subjreg: '^(OFFER|WANTED|TAKEN|RECEIVED|GIVING|SEEKING) *:.*\\(.+\\)',
  network: '',
  ccrejectto: 'Nobody',
  ccfollowupto: 'Nobody',
  ccfollmembto: 'Nobody',
}

const config = (id: number, name: string, more: Partial<Config>): Config => ({
  ...UNTOUCHED,
  id,
  name,
  ...more,
})

/**
 * The ids are what `configid` in the messages below and in members' settings refer to. Number 2
 * has no creator, which makes it a default that every volunteer can see.
 */
export const configs = new Table<Config>(() => [
  // One message is gone, another is named twice, and the last ones were added later.
  config(1, 'Ashcombe replies', { createdby: 1, messageorder: '[2,1,999,3,2,4,5,6,7,8,9,10]' }),
  config(2, 'Standard replies', { protected: true, chatread: true, fromname: 'Groupname Moderator' }),
  config(3, 'Birchley replies', {
    createdby: 2,
    protected: true,
    ccrejectto: 'Specific',
    ccrejectaddr: 'birchley-copies@sandbox.test',
  }),
  config(4, 'Ashcombe, as it was', { createdby: 1, protected: true }),
  config(5, 'Ideas for later', { createdby: 1, coloursubj: false }),
  config(6, 'Replies when Morwenna is away', { createdby: 2 }),
])

/**
 * Message 15 turns each name into a line such as 'myname: $myname', so one message shows all of
 * them.
 */
const EVERY_VARIABLE = [
  'networkname',
  'groupnonetwork',
  'groupname',
  'owneremail',
  'volunteersemail',
  'volunteeremail',
  'groupemail',
  'groupurl',
  'myname',
  'nummembers',
  'nummods',
  'repostoffer',
  'repostwanted',
  'origsubj',
  'recentmsg',
  'recentoffer',
  'recenttaken',
  'recentwanted',
  'recentreceived',
  'recentother',
  'numrecentmsg',
  'numrecentoffer',
  'numrecenttaken',
  'numrecentwanted',
  'numrecentreceived',
  'numrecentother',
  'memberreason',
  'membersubdate',
  'membermail',
  'memberid',
  'membername',
  'duplicatemessages',
]

/**
 * The names with a dollar sign are plain text in ordinary quotes and stay in the stored body as
 * they are.
 */
const HELLO = 'Hi $membername,\n\n'
const BYE = '\n\nThanks,\n$myname, volunteer for $groupname'

/**
 * Stands in for whatever a message leaves out, here and when one is created through '/stdmsg'.
 */
const PLAIN: Omit<StdMsg, 'id' | 'configid' | 'title'> = {
  edittext: 'Unchanged',
  autosend: 0,
  rarelyused: 0,
  newmodstatus: 'UNCHANGED',
  newdelstatus: 'UNCHANGED',
  subjpref: '',
  subjsuff: '',
  insert: 'Top',
  body: '',
}

/**
 * An empty body gets no greeting or closing. `more` is spread last, so a body given there replaces
 * the wrapped one, which is how message 15 goes without both.
 */
const stdmsg = (
  id: number,
  configid: number,
  action: StdMsgAction,
  title: string,
  body: string,
  more: Partial<StdMsg> = {},
): StdMsg => ({ ...PLAIN, id, configid, title, action, body: body && HELLO + body + BYE, ...more })

export const stdmsgs = new Table<StdMsg>(() => [
  stdmsg(1, 1, 'Approve', 'Welcome', 'Your first post on $groupname is live. Good luck with it!'),
  stdmsg(2, 1, 'Reject', 'No selling', 'We can only pass things on for free, so this post has to stay out.'),
  stdmsg(3, 1, 'Leave', 'Which size?', 'Could you tell us the size? More people will answer then.'),
  stdmsg(4, 1, 'Edit', 'Tidy up', '', { edittext: 'Correct Case' }),
  stdmsg(5, 1, 'Hold Message', 'Ask and hold', 'Is this still available? We keep your post until we hear.'),
  stdmsg(
    6,
    1,
    'Delete',
    'Posted twice',
    'You have posted this already, so we have taken out the second one.',
  ),
  stdmsg(7, 1, 'Delete Approved Message', 'Not allowed', 'Sorry, we had to remove your post.'),
  stdmsg(8, 1, 'Leave Approved Message', 'Still there?', 'Has somebody taken this? Please mark it if so.'),
  stdmsg(9, 1, 'Delete Approved Member', 'Say goodbye', 'We have taken you off $groupname, as you asked.'),
  stdmsg(10, 1, 'Leave Approved Member', 'How is it going?', 'Is there anything that we can help you with?'),
  stdmsg(11, 1, 'Leave', 'Thank you', 'Thank you for giving this away.', { autosend: 1 }),
  stdmsg(12, 1, 'Leave', 'Safety advice', 'Please read http://safety.example.test before you meet.', {
    autosend: 1,
  }),
  stdmsg(13, 1, 'Reject', 'Live animals', 'Please ask a rescue centre to find them a home.', {
    rarelyused: 1,
  }),
  stdmsg(14, 1, 'Reject', 'Last warning', 'From now on we look at each of your posts first.', {
    newmodstatus: 'MODERATED',
    newdelstatus: 'DIGEST',
    rarelyused: 1,
  }),
  stdmsg(15, 1, 'Edit', 'Every variable', '', {
    edittext: 'Correct Case',
    subjsuff: ' $groupname',
    insert: 'Bottom',
    body: EVERY_VARIABLE.map((name) => `${name}: $${name}`).join('\n'),
    rarelyused: 1,
  }),
  stdmsg(21, 2, 'Reject', 'Not free', 'Everything on $groupname is free, without swaps or deposits.'),
  stdmsg(22, 2, 'Leave', 'Add a photo', 'Posts with a photo get more replies. Could you add one?'),
  stdmsg(23, 2, 'Leave Approved Member', 'Welcome', 'Welcome to $groupname!'),
  stdmsg(31, 3, 'Approve', 'Approve with thanks', 'Thank you, your post is live.', { autosend: 1 }),
  stdmsg(32, 3, 'Reject', 'Too far away', 'Please post this on the group nearest to you.'),
  stdmsg(33, 3, 'Leave Approved Member', 'Ask', 'May we ask you something?'),
  stdmsg(41, 4, 'Reject', 'No selling', 'We can only pass things on for free.'),
  stdmsg(51, 5, 'Leave', 'Nicely put', 'What a lovely post.'),
  stdmsg(61, 6, 'Reject', 'Please wait', 'Morwenna looks at this when she is back.'),
])

/**
 * Protection shuts out everybody except the creator. Without a creator Number(undefined) is NaN,
 * which equals no id, so a protected default such as number 2 is locked for everyone.
 */
const isLocked = (config: Config, me: Person) => !!config.protected && Number(config.createdby) !== me.id

/** Somebody uses it on a group that `me` looks after too; others come before oneself. */
function sharing(config: Config, me: Person) {
  const mine = moderatedBy(me)
  const uses = usesOf(config).filter(({ groupid }) => mine.includes(groupid))
  // The fallback is one's own use, or undefined when nobody uses it on those groups.
  return uses.find(({ userid }) => userid !== me.id) ?? uses[0]
}

/**
 * Only memberships above 'Member' count. The id in the settings goes through Number, so it may
 * also be text. Memberships without a known person are left out, and the callers that read
 * `people.get(...)!` depend on that.
 */
const usesOf = ({ id }: Config) =>
  memberships.where(
    ({ role, mysettings, userid }) =>
      role !== 'Member' && Number(mysettings.configid) === id && people.get(userid),
  )

/**
 * The first reason that fits wins, so creators see 'Created' even when the configuration is also
 * shared with them. Undefined means that it may not be seen.
 */
function reasonToSee(config: Config, me: Person): Partial<ModConfig> | undefined {
  if (!isVolunteer(me)) return undefined
  if (Number(config.createdby) === me.id) return { cansee: 'Created' }
  if (!config.createdby) return { cansee: 'Default' }
  const use = sharing(config, me)
  // An empty object is still truthy: Support may open the configuration by its id, but with no
  // `cansee` it stays out of the session's list.
  if (!use) return isSupport(me) ? {} : undefined
  const { id, displayname } = people.get(use.userid)!
  const { id: groupid, namedisplay } = groups.get(use.groupid)!
  return { cansee: 'Shared', sharedby: { id, displayname }, sharedon: { id: groupid, namedisplay } }
}

/**
 * `using` lists memberships, so somebody who uses the configuration on two groups appears twice,
 * with a different id each time.
 */
const whole = (config: Config, me: Person): ModConfig => ({
  ...config,
  ...reasonToSee(config, me),
  using: usesOf(config).map(({ id, userid }) => ({ id, userid, fullname: people.get(userid)!.displayname })),
  stdmsgs: stdmsgs.where(({ configid }) => configid === config.id),
})

// Asks for `cansee` and not just for a result, which leaves out what somebody can open only as
// Support.
sessionPart('configs', ({ me }) => ({
  configs: configs.where((one) => reasonToSee(one, me)?.cansee).map((one) => whole(one, me)),
}))

/**
 * An id that does not exist is refused, while one that exists but may not be seen is denied.
 */
function find(id: number, { me }: Call): Config {
  mustVolunteer(me)
  const config = configs.get(id) ?? refuse('No such configuration')
  return reasonToSee(config, me) ? config : deny()
}

/**
 * An unprotected configuration can be changed by anyone who may see it, not just by its creator.
 */
function findToChange(id: number, call: Call): Config {
  const config = find(id, call)
  return isLocked(config, call.me) ? deny() : config
}

/**
 * The settings that a PATCH may take over. The id and the creator are not among them, so a change
 * cannot pass a configuration on to somebody else.
 */
const SETTINGS = [
  'name',
  'protected',
  'messageorder',
  'chatread',
  'fromname',
  'coloursubj',
  'subjlen',
  'subjreg',
  'network',
  'ccrejectto',
  'ccrejectaddr',
  'ccfollowupto',
  'ccfollowupaddr',
  'ccfollmembto',
  'ccfollmembaddr',
]

resource('/modconfig', {
  GET: (call) => ({ config: whole(find(call.number('id'), call), call.me) }),

  POST: (call) => {
    mustVolunteer(call.me)
    // Copying needs only the right to see, so a protected configuration can be copied too.
    const copied = call.has('id') ? find(call.number('id'), call) : undefined
    // The last three fields override those of the original: the copy belongs to the caller and
    // starts unprotected.
    const added = configs.add({
      ...(copied ?? UNTOUCHED),
      name: call.text('name'),
      createdby: call.me.id,
      protected: false,
    })
    // From each original message's id to that of its copy, needed to translate the order below.
    const ids = new Map<number, number>()
    // Without an original this compares with undefined, which no message matches, so a new
    // configuration starts without messages.
    for (const message of stdmsgs.where(({ configid }) => configid === copied?.id)) {
      ids.set(message.id, stdmsgs.add({ ...message, configid: added.id }).id)
    }
    if (added.messageorder) {
      // The copied order still names the original messages. If 1 became 70 and 2 became 71,
      // '[2,1,999]' turns into '[71,70]': 999 has no copy, so it gives undefined and is filtered
      // out. A message named twice stays named twice.
      const order = (JSON.parse(added.messageorder) as number[]).map((id) => ids.get(id))
      added.messageorder = JSON.stringify(order.filter(Boolean))
    }
    return { id: added.id }
  },

  PATCH: (call) => {
    const config = findToChange(call.number('id'), call)
    // The result is not used. Reading the name before the assignment means that a refusal here
    // leaves the configuration unchanged.
    if (call.has('name')) call.text('name')
    Object.assign(config, call.pick(...SETTINGS))
  },

  DELETE: (call) => {
    const config = findToChange(call.number('id'), call)
    // Has to come before the deletion, since members' settings would otherwise point to a
    // configuration that is gone.
    if (usesOf(config).length) refuse('This is being used')
    configs.delete(config.id)
    // The messages go too, so that none is left with a configid that leads nowhere.
    for (const { id } of stdmsgs.where(({ configid }) => configid === config.id)) stdmsgs.delete(id)
  },
})

/**
 * Checks only that the message exists. Each caller still has to check its configuration.
 */
const findStdMsg = (call: Call) => stdmsgs.get(call.number('id')) ?? refuse('No such standard message')

/**
 * Leaves out `configid`, so a PATCH cannot move a message to another configuration.
 */
const FIELDS = [
  'title',
  'action',
  'edittext',
  'autosend',
  'rarelyused',
  'newmodstatus',
  'newdelstatus',
  'subjpref',
  'subjsuff',
  'insert',
  'body',
]

resource('/stdmsg', {
  GET: (call) => {
    const stdmsg = findStdMsg(call)
    // Called only for its checks: who may see the configuration may see its messages.
    find(stdmsg.configid, call)
    return { stdmsg }
  },

  POST: (call) => {
    const { id: configid } = findToChange(call.number('configid'), call)
    // The configid and title come after the picked fields, so the configuration that was checked
    // is the one the message is stored under.
    return { id: stdmsgs.add({ ...PLAIN, ...call.pick(...FIELDS), configid, title: call.text('title') }).id }
  },

  PATCH: (call) => {
    const stdmsg = findStdMsg(call)
    findToChange(stdmsg.configid, call)
    if (call.has('title')) call.text('title')
    Object.assign(stdmsg, call.pick(...FIELDS))
  },

  DELETE: (call) => {
    const stdmsg = findStdMsg(call)
    findToChange(call.number('configid'), call)
    // The right to change was checked for the configuration named in the call, not for the
    // message's own. Without this comparison, the right to change one configuration would be
    // enough to delete a message from another.
    if (stdmsg.configid !== call.number('configid')) refuse('No such standard message')
    stdmsgs.delete(stdmsg.id)
  },
})
