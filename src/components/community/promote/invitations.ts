import type { Contact } from '@/phone'
import { mailto } from '@/utils/emails'
import type { IconName } from '@/utils/icons'
import { uniqueBy } from '@/utils/uniqueBy'

interface Recipient {
  name: string
  /** A phone number or a mail address. */
  address: string
}

interface Channel {
  heading: string
  icon: IconName
  links: (Recipient & { href: string })[]
}

/** Links take only digits and "+". A number in national form counts as one in the UK. */
export const internationalNumber = (written: string) =>
  written
    .replace('(0)', written.trim().startsWith('(0)') ? '0' : '')
    .replace(/[^\d+]/g, '')
    .replace(/^0(?=[1-9])/, '+44')

const nameOf = ({ displayName }: Contact, type?: string) =>
  displayName ? [displayName, type].filter(Boolean).join(' ') : ''

function phonesOf(contact: Contact): Recipient[] {
  const phones = contact.phoneNumbers.map(({ type, value }) => ({
    name: nameOf(contact, type),
    address: internationalNumber(value),
  }))
  return uniqueBy(phones, 'address').filter(({ address }) => address)
}

/** The ways in which a contact can be sent a text, each with a link for every number or address. */
export function invitationsFor(contact: Contact, invitation: string): Channel[] {
  const text = encodeURIComponent(invitation)
  const phones = phonesOf(contact)
  const emails = contact.emails.map(({ type, value }) => ({ name: nameOf(contact, type), address: value }))
  const linksTo = (recipients: Recipient[], href: (address: string) => string) =>
    recipients.map((recipient) => ({ ...recipient, href: href(recipient.address) }))

  const channels: Channel[] = [
    {
      heading: 'Invite by WhatsApp',
      icon: 'brands/whatsapp',
      links: linksTo(phones, (number) => `whatsapp://send?phone=${number}&text=${text}`),
    },
    {
      heading: 'Invite by text (SMS)',
      icon: 'sms',
      links: linksTo(phones, (number) => `sms://${number};?&body=${text}`),
    },
    {
      heading: 'Invite by email',
      icon: 'envelope',
      links: linksTo(
        emails,
        (address) => `${mailto(address)}?subject=Have you tried Trovana%3F&body=${text}`,
      ),
    },
  ]
  return channels.filter(({ links }) => links.length)
}
