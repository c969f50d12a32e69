import type { Page } from '@playwright/test'
import type Axe from 'axe-core'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'

const script = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** Rules that axe calls moderate, and without which nobody finds their way by headings. */
const HEADING_RULES = ['page-has-heading-one', 'heading-order', 'empty-heading']

const NAMED = ['button', 'link', 'image', 'textbox', 'combobox', 'checkbox', 'switch', 'slider', 'dialog']

/** What a screen reader would say twice, because its description repeats its name, or would call by its role only. */
async function speechFaults(page: Page) {
  const reader = await page.context().newCDPSession(page)
  const { nodes } = await reader.send('Accessibility.getFullAXTree')
  await reader.detach()
  return nodes.flatMap(({ ignored, role, name, description }) => {
    if (ignored) return []
    if (name?.value && name.value === description?.value) return `said twice: ${name.value}`
    return NAMED.includes(role?.value) && !name?.value
      ? `without a name: ${role?.value} ${description?.value}`
      : []
  })
}

/** The serious and critical findings of axe on the page as it is, those about its headings, and what is said badly. */
export async function accessibilityFaults(page: Page) {
  // The page's policy forbids a script element.
  await page.evaluate(script)
  const faults = await page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof Axe }
    const rules = { 'target-size': { enabled: true } }
    return (await axe.run({ resultTypes: ['violations'], iframes: false, rules })).violations
  })
  const found = faults
    .filter(({ id, impact }) => impact === 'serious' || impact === 'critical' || HEADING_RULES.includes(id))
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`)
  return [...found, ...(await speechFaults(page))]
}
