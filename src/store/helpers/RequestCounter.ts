/**
 * Detects answers that nobody waits for any more.
 *
 *     const request = requests.next()
 *     const answer = await fetchPage()
 *     if (requests.isStale(request)) return // another search has begun
 */
export class RequestCounter {
  private request = 0

  next = () => ++this.request
  now = () => this.request
  isStale = (request: number) => request !== this.request
}
