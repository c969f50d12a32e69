import type { StandardReply } from '@/records/common'

/** The server requires these fields even when they are empty. */
export const NO_REPLY: StandardReply = { subject: null, stdmsgid: null, body: null }

export const sendsMail = ({ subject, body }: StandardReply) => !!(subject || body)
