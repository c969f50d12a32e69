import type { Message } from '@/records/message'
import { settings } from '@/utils/settings'

type Sent = Pick<Message, 'source' | 'sourceheader' | 'fromaddr' | 'fromip' | 'fromcountry'>

/** How a post was sent. */
export function sourceOf({ source, sourceheader, fromaddr }: Sent) {
  if (source === 'Email' && fromaddr?.includes(settings.trashNothingDomain)) return 'TrashNothing'
  if (sourceheader === 'Trovana App') return 'Trovana Mobile App'
  return source === 'Platform' ? 'Trovana website' : source
}

export const isSentFromAbroad = ({ fromip, fromcountry }: Sent) =>
  !!fromip && !!fromcountry && fromcountry !== 'United Kingdom'

const LONGEST_ADDRESS = 16

/** Where it was sent from, as far as that is known; a long text is a hash of the address. */
export function originOf({ fromip }: Sent) {
  if (!fromip) return 'IP unavailable.'
  return `from IP ${fromip.length > LONGEST_ADDRESS ? 'hash' : 'address'} ${fromip}`
}
