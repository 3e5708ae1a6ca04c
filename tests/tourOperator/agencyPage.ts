import { setTimeout } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { patience, signUp } from '../openProgram.ts'

// How a test works the tour operator's program.

/** A new agency, with its dashboard open. */
export const signUpAgency = (page: Page): Promise<void> => signUp(page, 'Caravo', 'Executive Dashboard')

export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).filter({ visible: true }).last()

/** Opens a module by its row in the side menu, which a narrow window keeps in a drawer. */
export async function goTo(page: Page, row: string): Promise<void> {
  const drawer = page.getByRole('button', { name: 'Menu kholein' })
  if (await drawer.isVisible()) await drawer.click()
  await page.locator('aside').getByRole('navigation').getByText(row, { exact: true }).last().click()
}

/** Types into the fields that are in sight, by their labels. */
export async function fill(page: Page, fields: Record<string, string>): Promise<void> {
  for (const [label, text] of Object.entries(fields)) {
    await page.getByLabel(label).filter({ visible: true }).last().fill(text)
  }
}

/** Waits until the window shows all the texts, whatever their letter case and line breaks. */
export async function shows(page: Page, ...texts: string[]): Promise<void> {
  const deadline = AbortSignal.timeout(patience)
  for (;;) {
    const shown = (await page.locator('body').innerText()).replace(/\s+/g, ' ')
    const missing = texts.find((text) => !shown.toLowerCase().includes(text.toLowerCase()))
    if (missing === undefined) return
    if (deadline.aborted) throw new Error(`"${missing}" is not shown in: ${shown}`)
    await setTimeout(50)
  }
}
