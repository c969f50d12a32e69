/*
 * Presses the Apple and Google buttons of ExternalSignIn against fake providers and a fake login
 * call, and reads the messages that appear. One test runs through the failures in turn and ends
 * with a login that succeeds, so it also shows that an earlier failure doesn't block the next try.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi, type Mock } from 'vitest'
import { NO_APPLE_TOKEN, PhoneError, signInWithApple, signInWithGoogle } from '@/phone'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import ExternalSignIn from './ExternalSignIn.vue'

vi.mock('vue-router', () => ({ useRoute: () => ({ fullPath: '/settings' }) }))
// Only these three functions are replaced. PhoneError and NO_APPLE_TOKEN stay the real ones, so
// the component recognises the errors that the test throws.
vi.mock('@/phone', async (original) => ({
  ...(await original<object>()),
  platform: () => 'ios',
  signInWithApple: vi.fn(),
  signInWithGoogle: vi.fn(),
}))

function open(login: Mock) {
  const pinia = useFakeApi({ session: { login } })
  const column = mount(ExternalSignIn, { global: { plugins: [pinia] } })
  const press = async (name: string) => {
    await column
      .findAll('button')
      .find((button) => button.text().includes(name))!
      .trigger('click')
    await flushPromises()
  }
  return { column, press }
}

it('says why a provider or the server refuses, and lets people try again', async () => {
  // The server refuses with an answer, not a rejected promise. This answer serves one call only,
  // and it is still there for Google because the failed Apple attempts never get as far as login.
  const login = vi.fn().mockResolvedValueOnce({ ret: 3, status: 'Who is that?' })
  const { column, press } = open(login)

  vi.mocked(signInWithApple).mockRejectedValueOnce(new PhoneError('Cancelled'))
  await press('Apple')
  expect(column.text()).toContain('Login Failed: Apple login error: Cancelled')
  vi.mocked(signInWithApple).mockRejectedValueOnce(new PhoneError(NO_APPLE_TOKEN))
  await press('Apple')
  expect(column.text()).toContain('Login Failed: Apple login fail: no token')

  vi.mocked(signInWithGoogle).mockResolvedValue('token')
  await press('Google')
  expect(column.text()).toContain('Login Failed: Google login error Who is that?')
  // The wait message has to go after a refusal too.
  expect(column.text()).not.toContain('Please wait...')

  login.mockResolvedValue({ ret: 0, status: 'Success', user: { id: 5, displayname: 'Mel' } })
  await press('Google')
  expect(login).toHaveBeenLastCalledWith({ googlelogin: true, googlejwt: 'token' })
  expect(useAuthStore()).toMatchObject({ user: { id: 5 }, loginType: 'Google' })
})
