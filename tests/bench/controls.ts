import type { Page } from 'playwright-core'
import { menuRow } from '../onScreen.ts'

// What a `Press` of the benchmark clicks, and how it leaves.

export const button = (name: RegExp) => (page: Page) => page.getByRole('button', { name }).first()
export const entry = (label: string) => (page: Page) => menuRow(page, label)
export const back = (page: Page) => page.keyboard.press('Escape')
export const home = (page: Page) => button(/^Home/)(page).click()
