import type { Page } from '@playwright/test'
import type Axe from 'axe-core'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'

const script = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** Rules that axe calls moderate, and without which nobody finds their way by headings. */
const HEADING_RULES = ['page-has-heading-one', 'heading-order', 'empty-heading']

/** The serious and critical findings of axe on the page as it is, and those about its headings. */
export async function accessibilityFaults(page: Page) {
  // The page's policy forbids a script element.
  await page.evaluate(script)
  const faults = await page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof Axe }
    const rules = { 'target-size': { enabled: true } }
    return (await axe.run({ resultTypes: ['violations'], iframes: false, rules })).violations
  })
  return faults
    .filter(({ id, impact }) => impact === 'serious' || impact === 'critical' || HEADING_RULES.includes(id))
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`)
}
