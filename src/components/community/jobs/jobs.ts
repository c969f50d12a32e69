import type { Job } from '@/records/job'
import { shuffle } from '@/utils/shuffle'

/** The first `len` adverts by their cost per click, lowest first. Those of equal cost come in random order. */
export const prioritise = (jobs: Job[], len: number) =>
  shuffle([...jobs])
    .sort((a, b) => a.cpc - b.cpc)
    .slice(0, len)

/** Repairs the line breaks and pound signs of an advertiser's text, and drops its accents. */
export const filterNonsense = (text?: string | null) =>
  (text ?? '')
    .replace(/\\n|<br>/g, '\n')
    .replaceAll('Â£', '£')
    .trim()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
