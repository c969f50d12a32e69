import 'bootstrap-vue-next'

declare global {
  const __BUILD_DATE__: string
}

// The looks that the theme adds to the kit's own.
declare module 'bootstrap-vue-next' {
  interface BaseButtonVariant {
    white: unknown
  }
}
