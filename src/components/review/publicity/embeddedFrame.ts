const DEFAULT_SIZE = { width: 500, height: 400 }

/**
 * The attributes for a frame of our own that shows what the server's markup embeds. It never gets
 * `allow-same-origin`, so its content can't reach the app's page or storage.
 */
export function embeddedFrame(markup: string) {
  const frame = new DOMParser().parseFromString(markup, 'text/html').querySelector('iframe')
  if (!frame) return undefined
  const size = {
    width: Number(frame.getAttribute('width')) || DEFAULT_SIZE.width,
    height: Number(frame.getAttribute('height')) || DEFAULT_SIZE.height,
  }
  const src = frame.getAttribute('src')
  const srcdoc = frame.getAttribute('srcdoc')
  // `sandbox` comes first: it only applies to content that is set after it.
  if (src?.startsWith('https://')) return { sandbox: 'allow-scripts allow-popups', src, ...size }
  return srcdoc ? { sandbox: '', srcdoc, ...size } : undefined
}
