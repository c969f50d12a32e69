/*
 * Lets leading zeros and outer spaces through, but not 0.
 */
import { matches } from '@/utils/rules'

export const userIdRule = matches(/^\s*0*[1-9]\d*\s*$/, 'A user id is a whole number.')
