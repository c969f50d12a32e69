import type { Page } from '@playwright/test'
import type Axe from 'axe-core'
import { createRequire } from 'node:module'

const script = createRequire(import.meta.url).resolve('axe-core/axe.min.js')

/** The serious and critical findings of axe on the page as it is. */
export async function accessibilityFaults(page: Page) {
  await page.addScriptTag({ path: script })
  const faults = await page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof Axe }
    return (await axe.run({ resultTypes: ['violations'], iframes: false })).violations
  })
  return faults
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`)
}
