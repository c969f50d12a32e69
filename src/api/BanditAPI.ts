import { BaseAPI } from './BaseAPI'

/** A variant in an A/B test. */
export interface Variant {
  uid: string
  variant: string | number
}

export class BanditAPI extends BaseAPI {
  /** The variant to show; nothing for a test that the server doesn't run. */
  async choose(test: { uid: string }) {
    return (await this.$get<{ variant?: { variant: string } }>('/abtest', test)).variant
  }

  async shown(variant: Variant) {
    await this.$postOnce('/abtest', { ...variant, shown: true })
  }

  async chosen(variant: Variant & { score?: number; info?: string }) {
    await this.$postOnce('/abtest', { ...variant, action: true })
  }
}
