import type { ModConfig, StdMsg, StdMsgAction } from '@/records/modconfig'
import type { IconName } from '@/utils/icons'

export type Variant = 'primary' | 'warning' | 'danger' | 'white'

const LOOKS: Record<string, { icon: IconName; variant: Variant }> = {
  Approve: { icon: 'check', variant: 'primary' },
  Reject: { icon: 'times', variant: 'warning' },
  Leave: { icon: 'envelope', variant: 'primary' },
  Delete: { icon: 'trash-alt', variant: 'danger' },
  Edit: { icon: 'pen', variant: 'primary' },
  'Hold Message': { icon: 'pause', variant: 'warning' },
  'Leave Approved Message': { icon: 'envelope', variant: 'primary' },
  'Delete Approved Message': { icon: 'trash-alt', variant: 'danger' },
  'Leave Approved Member': { icon: 'envelope', variant: 'primary' },
  'Delete Approved Member': { icon: 'trash-alt', variant: 'danger' },
}

/** How the button of a standard message looks. */
export const lookOf = ({ action }: Pick<StdMsg, 'action'>) =>
  LOOKS[action ?? ''] ?? { icon: 'check' as const, variant: 'white' as const }

/** Whether a press may send a message at once: only if it is still what its button says. */
export const sendsAtOnce = (stdmsg: StdMsg, shown: StdMsg) =>
  !!stdmsg.autosend && stdmsg.title === shown.title && stdmsg.action === shown.action

function orderOf({ messageorder }: ModConfig): number[] {
  try {
    const ids: unknown = JSON.parse(messageorder || '[]')
    return Array.isArray(ids) ? ids.map(Number) : []
  } catch {
    return []
  }
}

/** A configuration's standard messages: first those that its order names, then the rest as they stand. */
export function copyStdMsgs(config: ModConfig): StdMsg[] {
  const order = [...new Set(orderOf(config))]
  const all = config.stdmsgs ?? []
  const named = order.flatMap((id) => all.filter((stdmsg) => stdmsg.id === id))
  return [...named, ...all.filter((stdmsg) => !named.includes(stdmsg))]
}

/** The standard messages that fit, in the order of their buttons; the rare ones wait until they are asked for. */
export function stdMsgsFor(config: ModConfig | undefined, actions: StdMsgAction[]) {
  const all = config ? copyStdMsgs(config).filter(({ action }) => action && actions.includes(action)) : []
  return { all, frequent: all.filter(({ rarelyused }) => !rarelyused) }
}
