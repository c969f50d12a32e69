/** A signal that aborts a transfer once nothing has moved for a while. A slow transfer calls `restart`. */
export function idleTimeout(ms: number) {
  const controller = new AbortController()
  const abort = () => controller.abort()
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = () => clearTimeout(timer)

  function restart() {
    stop()
    timer = setTimeout(abort, ms)
  }

  restart()
  return { signal: controller.signal, restart, stop, abort }
}
