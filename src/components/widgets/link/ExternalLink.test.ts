/*
 * Mounts the link component with a given address and checks what its copy button hands to the
 * phone module, when it announces success, and which addresses become an href.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import * as phone from '@/phone'
import ExternalLink from './ExternalLink.vue'

vi.mock('@/phone', { spy: true })

const copyText = vi.mocked(phone.copyText)

/**
 * Vue passes a failed event handler's error to this function, so the refused copy can be counted.
 */
const errorHandler = vi.fn()
const open = (href: string) => mount(ExternalLink, { props: { href }, global: { config: { errorHandler } } })

it('copies a mail address alone, and says so only once that has worked', async () => {
  const link = open('mailto:jo@trovana.test?subject=Hello')
  // The refusal holds for one click only; the second click succeeds and must fill the status that
  // stayed empty.
  copyText.mockRejectedValueOnce(new Error('refused'))
  await link.get('button').trigger('click')
  await flushPromises()
  expect(link.get('[role=status]').text()).toBe('')
  expect(errorHandler).toHaveBeenCalledOnce()

  copyText.mockResolvedValueOnce()
  await link.get('button').trigger('click')
  await flushPromises()
  expect(copyText).toHaveBeenLastCalledWith('jo@trovana.test')
  expect(link.get('[role=status]').text()).toBe('Copied')
})

it('has no link when the address is unsafe', () => {
  expect(open('https://trovana.test').get('a').attributes('href')).toBe('https://trovana.test')
  expect(open('javascript:alert(1)').get('a').attributes('href')).toBeUndefined()
})
