/*
 * Sorts a copy of the declarations by how complete they are, leaving the given array as it was.
 */
import type { GiftAid } from '@/records/donation'
import { hasSpace } from '../hasSpace'

type Details = Pick<GiftAid, 'fullname' | 'postcode'>

/**
 * From 0 to 2: one point for a postcode that isn't empty, one for a name with a space inside.
 */
const completeness = ({ fullname, postcode }: Details) => Number(!!postcode) + Number(hasSpace(fullname))

/** Declarations that need the least work come first. */
export const inReviewOrder = <T extends Details>(declarations: T[]) =>
  [...declarations].sort((a, b) => completeness(b) - completeness(a))
