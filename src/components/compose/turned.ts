import { shallowReactive } from 'vue'

/** When photos were turned here. A turned photo keeps its address, so the browser must be told to look again. */
export const turned = shallowReactive(new Map<number, number>())
