/*
 * Calls the sandbox's request handler directly, without a listening server, and breaks the request
 * off while its body is still awaited. The handler must finish without an error and without an
 * answer.
 */
import { IncomingMessage, ServerResponse } from 'node:http'
import { Socket } from 'node:net'
import { expect, test } from 'vitest'
import { handle } from '..'

test('a client that leaves in the middle of its request does not take the server down', async () => {
  const request = Object.assign(new IncomingMessage(new Socket()), { method: 'POST', url: '/api/image' })
  const response = new ServerResponse(request)

  const handled = handle(request, response, () => {})
  request.destroy(new Error('aborted'))

  await expect(handled).resolves.toBeUndefined()
  expect(response.headersSent).toBe(false)
})
