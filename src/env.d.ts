import 'bootstrap-vue-next'

declare global {
  const __BUILD_DATE__: string
  /** The settings that the build was given, by their names without the prefix. */
  const __SETTINGS__: Partial<Record<string, string>>
  /** Whether the build may show the sample network's own settings. */
  const __SAMPLE__: boolean
}

// The looks that the theme adds to the kit's own.
declare module 'bootstrap-vue-next' {
  interface BaseButtonVariant {
    white: unknown
  }
}
