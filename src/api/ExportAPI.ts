import type { DataExport } from '@/records/export'
import { BaseAPI } from './BaseAPI'
import { MissingPayloadError } from './errors'
import { payloadOf } from './payload'

/** The id and tag of an export; whoever has both may read it. */
export interface ExportKey {
  id: number
  tag: string
}

export class ExportAPI extends BaseAPI {
  async start(): Promise<ExportKey> {
    const answer = await this.$postDirect('/export', { dup: Date.now() })
    return { id: payloadOf(answer, 'id'), tag: payloadOf(answer, 'tag') }
  }

  /** An export's progress, and its data once it is complete. */
  async fetch({ id, tag }: ExportKey) {
    const progress = payloadOf<DataExport>(await this.$getDirect('/export', { id, tag }), 'export')
    if (progress.completed && !progress.data) throw new MissingPayloadError('data')
    return progress
  }
}
