import type { ChatMessage } from '@/records/chat'

const CLOCK_TOLERANCE_MS = 5000

/** Whether a chat message that was just fetched is not older than `time`. */
export const wasSentSince = ({ secondsago = 0 }: ChatMessage, time: number) =>
  secondsago * 1000 <= Date.now() - time + CLOCK_TOLERANCE_MS
