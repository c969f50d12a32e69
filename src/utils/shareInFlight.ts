/** Concurrent calls with the same key share one promise. */
export function shareInFlight<Key, Result>(step: (key: Key) => Promise<Result>) {
  const underWay = new Map<Key, Promise<Result>>()
  return (key: Key): Promise<Result> => {
    let call = underWay.get(key)
    if (!call) {
      call = step(key).finally(() => underWay.delete(key))
      underWay.set(key, call)
    }
    return call
  }
}
