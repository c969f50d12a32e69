/**
 * For fetches that replace each other's result: only the answer to the latest is applied. A fetch that is
 * overtaken settles with the newer one, so that its caller finds the store filled.
 */
export class LatestRequest {
  private pending?: (outcome?: Promise<void>) => void

  run<Answer>(request: Promise<Answer>, apply: (answer: Answer) => void): Promise<void> {
    let settle!: (outcome?: Promise<void>) => void
    const result = new Promise<void>((resolve) => (settle = resolve))
    this.cancel(result)
    this.pending = settle

    const finish = () => {
      if (this.pending !== settle) return
      this.pending = undefined
      settle(applied)
    }
    const applied = request.then((answer) => {
      if (this.pending === settle) apply(answer)
    })
    applied.then(finish, finish)
    return result
  }

  /** Drops the answer that is on its way. Its caller goes on at once, or when the replacement settles. */
  cancel(replacement?: Promise<void>) {
    this.pending?.(replacement)
    this.pending = undefined
  }
}
