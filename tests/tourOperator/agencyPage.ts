import type { Page } from 'playwright-core'
import { signUp } from '../openProgram.ts'

export { shows } from '../onScreen.ts'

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
