import type { IconName } from '@/utils/icons'

/** The information pages that the footer and the left sidebar link to. */
export const INFORMATION_PAGES: { label: string; to: string; icon: IconName }[] = [
  { label: 'About', to: '/about', icon: 'info-circle' },
  { label: 'Terms', to: '/terms', icon: 'book-open' },
  { label: 'Privacy', to: '/privacy', icon: 'lock' },
  { label: 'Disclaimer', to: '/disclaimer', icon: 'gavel' },
  { label: 'Donate', to: '/donate', icon: 'hand-holding-heart' },
  { label: 'Contact', to: '/help', icon: 'envelope' },
]
