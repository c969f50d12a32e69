/*
 * Maps each network to its label, its icon and a function that builds the address to open for a
 * shared link. The functions pick the fields that go into the query and leave the encoding to one
 * helper, so a link's raw text can be passed in.
 */
import type { IconName } from '@/utils/icons'
import { encodeQuery } from '@/utils/encodeQuery'
import { settings } from '@/utils/settings'

export interface SharedLink {
  url: string
  title: string
  description?: string
}

interface ShareNetwork {
  label: string
  icon: IconName
  address: (link: SharedLink) => string
}

const HASHTAGS = ['trovana', 'free', 'reuse']

const pages = settings.sharePages
/**
 * The address may be a bare scheme: 'sms:' gives 'sms:?body=...', with no recipient.
 */
const withQuery = (address: string, query: object) => `${address}?${encodeQuery(query)}`
/**
 * Mail addresses encode a line break as CRLF, hence \r\n. The default keeps the word "undefined"
 * out of the text.
 */
const message = ({ url, description = '' }: SharedLink) => `${url}\r\n\r\n${description}`

/** The networks on which a link can be shared, in the order of their buttons. */
export const SHARE_NETWORKS = {
  facebook: {
    label: 'Facebook',
    icon: 'brands/facebook',
    address: ({ url, title, description }) =>
      withQuery(pages.facebook, { u: url, title, description, hashtag: `#${HASHTAGS[0]}` }),
  },
  twitter: {
    label: 'Twitter',
    icon: 'brands/twitter',
    // join() without an argument puts commas between the tags: 'trovana,free,reuse'.
    address: ({ url, title }) => withQuery(pages.twitter, { url, text: title, hashtags: HASHTAGS.join() }),
  },
  whatsapp: {
    label: 'Whatsapp',
    icon: 'brands/whatsapp',
    address: (link) => withQuery(pages.whatsapp, { text: message(link) }),
  },
  pinterest: {
    label: 'Pinterest',
    icon: 'brands/pinterest',
    address: ({ url, title }) => withQuery(pages.pinterest, { url, description: title }),
  },
  telegram: {
    label: 'Telegram',
    icon: 'brands/telegram',
    address: ({ url, description }) => withQuery(pages.telegram, { url, text: description }),
  },
  sms: { label: 'SMS', icon: 'sms', address: (link) => withQuery('sms:', { body: message(link) }) },
  email: {
    label: 'Email',
    icon: 'envelope',
    address: (link) => withQuery('mailto:', { subject: link.title, body: message(link) }),
  },
  skype: {
    label: 'Skype',
    icon: 'brands/skype',
    address: ({ url, description }) => withQuery(pages.skype, { url, text: description }),
  },
  googleplus: {
    label: 'Google+',
    icon: 'brands/google-plus',
    address: ({ url }) => withQuery(pages.googleplus, { url }),
  },
} satisfies Record<string, ShareNetwork>

/**
 * This is a union of the literal keys, because the table uses satisfies; a Record annotation would
 * widen it to string.
 */
export type ShareNetworkKey = keyof typeof SHARE_NETWORKS
