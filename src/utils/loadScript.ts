const loads = new Map<string, Promise<void>>()

/** Adds a script to the page once, and resolves when it has run. After a failure, the next call tries again. */
export function loadScript(address: string): Promise<void> {
  const load =
    loads.get(address) ??
    new Promise<void>((resolve, reject) => {
      const script = document.createElement('script')
      script.src = address
      script.onload = () => resolve()
      script.onerror = () => {
        loads.delete(address)
        script.remove()
        reject(new Error(`Could not load ${address}`))
      }
      document.head.append(script)
    })
  loads.set(address, load)
  return load
}
