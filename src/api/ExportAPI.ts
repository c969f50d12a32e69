import type { DataExport } from '@/records/export'
import { BaseAPI } from './BaseAPI'
import { payloadOf } from './payload'

/** What names an export: whoever has both may read it. */
export interface ExportKey {
  id: number
  tag: string
}

export class ExportAPI extends BaseAPI {
  async start(): Promise<ExportKey> {
    const answer = await this.$postOnce('/export', { dup: Date.now() })
    return { id: payloadOf(answer, 'id'), tag: payloadOf(answer, 'tag') }
  }

  /** How far an export is, and in the end its data. */
  async fetch({ id, tag }: ExportKey) {
    return payloadOf<DataExport>(await this.$get('/export', { id, tag }), 'export')
  }
}
