/*
 * Runs the auth store together with the account, memberships, messages, misc and user stores
 * against a fake API, and checks what the signed-in person's record holds afterwards. `setUp`
 * installs the API methods that a test hands it and puts person 1 in place; the test then calls
 * store actions and reads the state they leave. Several tests hold an answer back, or let a
 * request fail after the server has acted, because the order of answers decides what the record
 * may show. The file mocks share one set of paths, `cache`, which the last test reads.
 */
import { expect, it, vi } from 'vitest'
import { isSignInNeeded, LoginError, MissingPayloadError, OutcomeUnknownError } from '@/api/errors'
import { saveFile } from '@/phone'
import type { MyGroup, MySettings } from '@/records/group'
import type { Me, UserSettings } from '@/records/user'
import { useAccountStore } from './account'
import { useAuthStore } from './auth'
import { useMembershipsStore } from './memberships'
import { useMessagesStore } from './messages'
import { useMiscStore } from './misc'
import { useUserStore } from './user'
import { later, useFakeApi } from '@/testing/stores'

/**
 * Vitest moves `vi.mock` calls above the imports, so the set that the file mock uses has to be
 * created by `vi.hoisted` to exist in time.
 */
const { cache } = vi.hoisted(() => ({ cache: new Set<string>() }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Encoding: {},
  Filesystem: {
    writeFile: async ({ path }: { path: string }) => ({ uri: [...cache.add(path)].join() }),
    rmdir: async ({ path }: { path: string }) => {
      // A Set may lose entries while it is iterated. The slash in the prefix keeps a folder `a`
      // from matching `ab/x`.
      for (const file of cache) if (file.startsWith(`${path}/`)) cache.delete(file)
    },
  },
}))
vi.mock('@capacitor/share', () => ({
  Share: { canShare: async () => ({ value: true }), share: async () => ({}) },
}))

const persistent = { id: 1, series: 'a', token: 't' }
const me = { id: 1, displayname: 'Mo', persistent } as Me
const group = (id: number) => ({ id, nameshort: `Group ${id}`, role: 'Member' }) as MyGroup
const done = { ret: 0, status: 'Success' }

/**
 * Signs person 1 in through `setUser`, without a login request, so that tests of `login` can start
 * with somebody already there.
 */
function setUp(clients: Parameters<typeof useFakeApi>[0]) {
  useFakeApi(clients)
  const auth = useAuthStore()
  auth.setUser(me)
  return auth
}

it('says why a sign-in is refused, and keeps the current user signed in', async () => {
  const login = vi.fn().mockResolvedValue({ ret: 3, status: 'The password is wrong.' })
  const auth = setUp({ session: { login } })
  const refusal = auth.login({ email: 'a@b.test', password: 'x' })
  // Any `ret` but 0 makes `login` throw before it reaches `setUser`, so the refusal leaves person
  // 1 untouched.
  await expect(refusal).rejects.toThrow(new LoginError(3, 'The password is wrong.'))
  expect(auth.user?.id).toBe(1)
})

it('fails a sign-in whose answer names nobody, and keeps the current user signed in', async () => {
  // `ret` 0 passes the first check, but taking the user out of the answer throws while the
  // argument of `setUser` is still being built. Nothing has changed by then.
  const auth = setUp({ session: { login: vi.fn().mockResolvedValue({ ...done, user: null }) } })
  await expect(auth.login({ email: 'a@b.test', password: 'x' })).rejects.toThrow(MissingPayloadError)
  expect(auth.user?.id).toBe(1)
})

it('keeps the session when the person is fetched again, unless the server renews it', async () => {
  const answer = { ...done, me: { id: 1, displayname: 'Morwenna' }, groups: [group(2)] }
  const renewed = { id: 1, series: 'a', token: 'u' }
  // The first answer has no `persistent`, the later ones bring a new token. So the first fetch
  // must leave token `t` in place, and the second must replace it with `u`.
  const fetch = vi
    .fn()
    .mockResolvedValueOnce(answer)
    .mockResolvedValue({ ...answer, persistent: renewed })
  const auth = setUp({ session: { fetch } })
  await auth.fetchUser({ components: ['me', 'groups'] })
  expect(auth.user).toMatchObject({ displayname: 'Morwenna', persistent, groups: [{ id: 2 }] })
  await auth.fetchUser({ components: ['me', 'groups'] })
  expect(auth.user?.persistent).toEqual(renewed)
  expect(auth.member(2)).toBe('Member')
  expect(auth.member(3)).toBeUndefined()
})

// 10 is `EMAIL_SENT`: it isn't 0, yet it means that the save went through.
it.each([
  [0, true],
  [10, true],
  [3, false],
])('treats ret %i of a save as accepted: %s', async (ret, accepted) => {
  setUp({ session: { save: vi.fn().mockResolvedValue({ ret, status: 'Why' }) } })
  const saving = useAccountStore().saveEmail({ email: 'a@b.test' })
  const outcome = await saving.then(
    () => true,
    () => false,
  )
  expect(outcome).toBe(accepted)
})

it('signs out although the server never answers', async () => {
  // The fake clock must be in place before `logout` starts its timer, or the test would wait for
  // five real seconds.
  vi.useFakeTimers()
  const auth = setUp({ session: { logout: () => new Promise(() => {}) } })
  const over = auth.logout()
  // Exactly `LOGOUT_TIMEOUT_MS`: the timer wins the race against a request that never settles, and
  // the `finally` block signs out.
  await vi.advanceTimersByTimeAsync(5000)
  await over
  expect(auth.user).toBeNull()
  vi.useRealTimers()
})

it('keeps only the device’s preferences when the person changes', async () => {
  const auth = setUp({ message: { fetch: vi.fn().mockResolvedValue({ id: 7 }) } })
  const [misc, messages] = [useMiscStore(), useMessagesStore()]
  auth.setLoginType('Google')
  auth.keepParts({ groups: [group(2)], work: { pending: 3 } })
  misc.set({ key: 'help-pending', value: true })
  misc.set({ key: 'chatdraft-1', value: 'Hello' })
  await messages.fetch({ id: 7 })

  // Id 2 differs from the owner's id 1, so `setUser` resets the stores before it puts the new
  // person in.
  auth.setUser({ id: 2, displayname: 'Bo' })
  expect([messages.getAll, auth.groups, auth.work]).toEqual([[], [], {}])
  // Both values were set in the same way; the key decides which one outlives the person. A draft
  // belongs to its writer, a hint about the app to the device.
  expect(misc.values).toEqual({ 'help-pending': true })
  expect(auth).toMatchObject({ loginType: 'Google', loggedInEver: true, userlist: [1, 2] })
})

it('does not bring settings back as they were before a save', async () => {
  // Holds the resolver of each fetch by order of request: 0 is the refresh from before the save, 1
  // the read that follows the save, 2 the repeat of the refresh.
  const answers: ((answer: object) => void)[] = []
  const session = {
    save: vi.fn().mockResolvedValue(done),
    fetch: vi.fn(() => new Promise<never>((resolve) => answers.push(resolve as (answer: object) => void))),
  }
  const auth = setUp({ session })
  const answer = (index: number, simple: boolean) =>
    answers[index]!({ ...done, me: { id: 1, settings: { simple } } })
  const refresh = auth.fetchUser({ components: ['me'] })
  const save = useAccountStore().saveAndGet({ settings: { simple: true } })
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answer(1, true)
  await save
  // This answer still says `simple: false`, as it was before the save. It must be dropped and
  // asked for again, which is why a third request appears.
  answer(0, false)
  await vi.waitFor(() => expect(answers).toHaveLength(3))
  expect(auth.user?.settings?.simple).toBe(true)
  // Without this answer the repeated refresh would never settle, and the `await` below would hang.
  answer(2, true)
  await refresh
})

it('never keeps a password', async () => {
  const session = {
    save: vi.fn().mockResolvedValue(done),
    fetch: vi.fn().mockResolvedValue({ ...done, me: { id: 1, displayname: 'Mo' } }),
  }
  const auth = setUp({ session })
  await useAccountStore().saveAndGet({ password: 'secret' })
  // Searches the state as one text, so a copy nested deep in the record is found as well.
  expect(JSON.stringify(auth.$state)).not.toContain('secret')
})

it('forgets a community that was left, and keeps it when the server refuses', async () => {
  const leaveGroup = vi.fn().mockRejectedValueOnce(new Error('refused')).mockResolvedValueOnce(done)
  const auth = setUp({ memberships: { leaveGroup } })
  // Fills the groups without a request. They are held twice, in `auth.groups` and in the user's
  // record, and a departure has to reach both.
  auth.keepParts({ groups: [group(1), group(2)] })
  await expect(useMembershipsStore().leaveGroup({ userid: 1, groupid: 1 })).rejects.toThrow('refused')
  expect(auth.groups).toHaveLength(2)
  await useMembershipsStore().leaveGroup({ userid: 1, groupid: 1 })
  expect(auth.user?.groups?.map(({ id }) => id)).toEqual([2])
})

it('signs out when the account is gone, and not when the server keeps it', async () => {
  const forget = vi.fn()
  const auth = setUp({ session: { forget } })
  forget.mockResolvedValueOnce({ ret: 1, status: 'Not logged in' })
  await expect(auth.forget()).rejects.toSatisfy(isSignInNeeded)
  forget.mockResolvedValueOnce({ ret: 2, status: 'No' }).mockResolvedValueOnce(done)
  // `true` means that the server refused: `ret` 2 keeps the account and the sign-in. `ret` 1 above
  // rejects instead, as it asks for a new sign-in, and `ret` 0 below resolves to `false` and signs
  // out.
  expect(await auth.forget()).toBe(true)
  expect(auth.user?.id).toBe(1)
  expect(await auth.forget()).toBe(false)
  expect(auth.user).toBeNull()
})

it('finds out whether the account is gone when the answer is lost', async () => {
  const forget = vi.fn().mockRejectedValue(new OutcomeUnknownError())
  const fetch = vi.fn().mockResolvedValueOnce({ ...done, me })
  const auth = setUp({ session: { forget, fetch } })
  // The outcome is unknown, so `forget` reads the record again. The person is still there, hence
  // the removal wasn't made and the error is passed on.
  await expect(auth.forget()).rejects.toThrow(OutcomeUnknownError)
  expect(auth.user?.id).toBe(1)
  // The client does this when the server no longer knows the session.
  fetch.mockImplementation(async () => (auth.expire(), { ret: 1, status: 'Not logged in' }))
  // Now the reread expires the session and leaves no user, which counts as a removal that was
  // made. The `setUser(null)` that follows also clears the expired id, so `ownerId` ends up
  // undefined.
  expect(await auth.forget()).toBe(false)
  expect(auth.ownerId).toBeUndefined()
})

it('shows accepted changes although their refreshes fail', async () => {
  const birchley = { ...group(2), type: 'Trovana' }
  const auth = setUp({
    session: { save: vi.fn().mockResolvedValue(done), fetch: vi.fn().mockRejectedValue(new Error('lost')) },
    memberships: { joinGroup: vi.fn() },
    user: { unbounce: vi.fn(), save: vi.fn() },
  })
  auth.user!.bouncing = true
  await useAccountStore().saveAndGet({ settings: { simple: true }, phone: '07700900123', password: 'secret' })
  // The group's record is handed over because rereading fails here: the membership can be shown
  // from nothing else.
  await useMembershipsStore().joinGroup({ userid: 1, groupid: 2 }, birchley)
  await useAccountStore().unbounce({ id: 1 })
  await useAccountStore().setTrustLevel('Declined')
  expect(auth.user).toMatchObject({ settings: { simple: true }, phone: '07700900123', bouncing: false })
  expect(auth.user).toMatchObject({ trustlevel: 'Declined', groups: [{ id: 2, role: 'Member' }] })
  expect(auth.user).not.toHaveProperty('password')
})

it('shows what became of changes whose answers were lost', async () => {
  const server = {
    me: { id: 1, displayname: 'Mo', emails: [{ email: 'old@example.test' }] },
    groups: [group(1)],
    aboutme: { text: '' },
  }
  // Makes the change at the server first and then fails, as when the connection breaks before the
  // answer arrives.
  const lose = (act: () => unknown) => async () => {
    act()
    throw new OutcomeUnknownError()
  }
  const auth = setUp({
    session: {
      save: lose(() => (server.aboutme = { text: 'Hello' })),
      // The clone cuts the tie between the store and `server`. With shared objects, a change would
      // show in the store without being read again.
      fetch: async () => ({ ...done, ...structuredClone(server) }) as never,
    },
    memberships: {
      joinGroup: lose(() => server.groups.push(group(2))),
      leaveGroup: lose(() => server.groups.shift()),
    },
    user: { removeEmail: lose(() => server.me.emails.pop()) },
  })
  await auth.fetchUser({ components: ['me', 'groups', 'aboutme'] })

  // These show in one's record, so nobody is asked to check.
  await useAccountStore().saveAboutMe('Hello')
  await useMembershipsStore().joinGroup({ userid: 1, groupid: 2 })
  await useMembershipsStore().leaveGroup({ userid: 1, groupid: 1 })
  const removal = useUserStore().removeEmail({ id: 1, email: 'old@example.test' })
  // This action still rejects, although the reread record already shows that the address is gone.
  await expect(removal).rejects.toThrow(OutcomeUnknownError)
  expect(auth.user).toMatchObject({ aboutme: { text: 'Hello' }, groups: [{ id: 2 }], emails: [] })
})

it('changes one setting after the other, and leaves what another device has changed', async () => {
  const server = { settings: { playbeep: true } as UserSettings }
  const auth = setUp({
    session: {
      fetch: async () => ({ ...done, me: { id: 1, displayname: 'Mo', ...structuredClone(server) } }) as never,
      save: async ({ settings }) => {
        // A save replaces the settings whole, so one that starts from an old copy would undo
        // changes made elsewhere.
        server.settings = settings!
        return done
      },
    },
  })
  await auth.fetchUser({ components: ['me'] })
  // The store still holds `playbeep: true`. Both saves must build on what the server has now, and
  // the second on the result of the first, or `playbeep` or `simple` would be wrong at the end.
  server.settings = { playbeep: false }
  await Promise.all(
    [{ simple: true }, { showmod: true }].map((change) => useAccountStore().saveSettings(() => change)),
  )
  expect(server.settings).toEqual({ playbeep: false, simple: true, showmod: true })
  expect(auth.user?.settings).toEqual(server.settings)
})

it('does not send a waiting save in the name of the next person', async () => {
  const [answered, answer] = later<typeof done>()
  const save = vi.fn().mockReturnValue(answered)
  const auth = setUp({ session: { save } })
  const saves = Promise.allSettled([
    useAccountStore().save({ displayname: 'Mog' }),
    useAccountStore().save({ password: 'secret' }),
  ])
  // The first save is under way and the second waits behind it when the person changes. The second
  // must not be sent, and the first must not rename Bo to Mog.
  auth.setUser({ id: 2, displayname: 'Bo' })
  answer(done)
  await saves
  expect(save).toHaveBeenCalledOnce()
  expect(auth.user?.displayname).toBe('Bo')
})

it('leaves what a visitor has loaded when they sign in', async () => {
  useFakeApi({ message: { fetch: vi.fn().mockResolvedValue({ id: 7 }) } })
  await useMessagesStore().fetch({ id: 7 })
  // A visitor has no `ownerId`, so `setUser` skips the reset. `setUp` isn't used here because it
  // would sign somebody in before the message is loaded.
  useAuthStore().setUser(me)
  expect(useMessagesStore().get(7)).toBeDefined()
})

it("sends one's settings on a group whole, and loses neither of two quick changes", async () => {
  let mysettings: MySettings = { emailfrequency: 24 }
  const update = vi.fn(async (changes: { settings?: MySettings }) => {
    // The update overwrites all the settings. Sending just `{ configid: 3 }` would lose both
    // `emailfrequency` and `active`.
    mysettings = changes.settings!
    return done
  })
  const fetch = async () => ({ ...done, groups: [{ ...group(5), mysettings }] }) as never
  const auth = setUp({ memberships: { update }, session: { fetch } })
  const place = { userid: 1, groupid: 5 }

  await Promise.all(
    [{ active: 0 as const }, { configid: 3 }].map((settings) =>
      useMembershipsStore().setGroup({ ...place, settings }),
    ),
  )

  expect(mysettings).toEqual({ emailfrequency: 24, active: 0, configid: 3 })
  // The fetched group has `configid` only inside `mysettings`; the field on the group itself has
  // to follow the change too.
  expect(auth.groups[0]?.configid).toBe(3)
})

it("leaves no saved file in a phone's cache after a sign-out", async () => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  const auth = setUp({})
  await saveFile({ name: 'members.csv', type: 'text/csv', text: 'mel@example.test' })
  expect(cache.size).toBe(1)
  auth.setUser(null)
  // `setUser` starts the deletion but doesn't wait for it, so the test has to poll.
  await vi.waitFor(() => expect(cache.size).toBe(0))
  vi.unstubAllGlobals()
})
