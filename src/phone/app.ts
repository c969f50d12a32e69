interface AppListener {
  /** A link led from a mail, or from another app, into this one. */
  opened: (link: string) => void
  /** The Back key was pressed. Returns true if that has been dealt with. */
  back: () => boolean
}

/** Listens to the phone's events for the app. */
export async function watchApp({ opened, back }: AppListener) {
  const { App } = await import('@capacitor/app')
  await App.addListener('appUrlOpen', ({ url }) => opened(url))
  await App.addListener('backButton', ({ canGoBack }) => {
    if (back()) return
    if (canGoBack) history.back()
    else void App.minimizeApp()
  })
}

/** Clears every cookie, also those that the server alone can read. */
export async function clearCookies() {
  const { CapacitorCookies } = await import('@capacitor/core')
  await CapacitorCookies.clearAllCookies()
}
