/** Detects outdated answers: take `next()` before a request, and drop its answer if that number `isStale`. */
export class RequestCounter {
  private request = 0

  next = () => ++this.request
  now = () => this.request
  isStale = (request: number) => request !== this.request
}
