import type { DataExport } from '@/records/export'
import { BaseAPI } from './BaseAPI'

/** What names an export: whoever has both may read it. */
export interface ExportKey {
  id: number
  tag: string
}

export class ExportAPI extends BaseAPI {
  start() {
    return this.$postOnce<ExportKey>('/export', { dup: Date.now() })
  }

  /** How far an export is, and in the end its data. */
  async fetch({ id, tag }: ExportKey) {
    return (await this.$get<{ export?: DataExport }>('/export', { id, tag })).export
  }
}
