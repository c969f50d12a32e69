import type { InjectionKey, Ref } from 'vue'

/** The name of the page on show. */
export const CURRENT_PAGE: InjectionKey<Readonly<Ref<string | undefined>>> = Symbol('current page')
