/*
 * Fetches the platform's status and passes the answer on unchanged.
 */
import type { PlatformStatus } from '@/records/status'
import { BaseAPI } from './BaseAPI'

export class StatusAPI extends BaseAPI {
  fetch() {
    return this.$get<PlatformStatus>('/status')
  }
}
