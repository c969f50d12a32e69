/*
 * Builds a store with `happenings`, which gets the API's `communityevent` part.
 */
import { defineStore } from 'pinia'
import { happenings } from './happenings'

export const useCommunityeventsStore = defineStore(
  'communityevents',
  happenings((api) => api.communityevent),
)
