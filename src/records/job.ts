/** An advert. Its texts come as the advertiser wrote them. */
export interface Job {
  id: number
  title?: string
  location?: string
  body?: string
  url: string
  /** What a click earns, in pounds. */
  cpc: number
  job_reference: string | number
}
