import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { type } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()

/** Goes to a control as a user without a mouse does. */
async function tabTo(page: Page, name: string | RegExp): Promise<void> {
  const wanted = page.getByRole('button', { name }).or(page.getByRole('switch', { name })).or(page.getByLabel(name))
  await wanted.first().waitFor()
  for (let step = 0; step < 200; step++) {
    await page.keyboard.press('Tab')
    const focused = page.locator(':focus')
    if ((await focused.count()) > 0 && (await focused.and(wanted).count()) > 0) return
  }
  throw new Error(`Tab never reaches ${name}`)
}

async function press(page: Page, name: string | RegExp): Promise<void> {
  await tabTo(page, name)
  await page.keyboard.press('Enter')
}

const title = (page: Page) => page.getByRole('heading', { level: 1 })

/** Every tool in the drawer opens, and Escape leads back. */
async function openEachTool(page: Page): Promise<string[]> {
  await press(page, 'Menu')
  await page.getByRole('dialog').waitFor()
  const tools = await page.getByRole('dialog').getByRole('button').locator('span').allTextContents()
  await page.keyboard.press('Escape')
  for (const tool of tools) {
    await press(page, 'Menu')
    await press(page, tool)
    await page.getByRole('dialog').waitFor({ state: 'detached' })
    await page.getByText('Rehmat Super Store').first().waitFor({ state: 'hidden' })
    expect(await title(page).textContent(), tool).not.toBe('')
    expect(await page.getByText('Yeh page ruk gaya').count(), tool).toBe(0)
    await page.keyboard.press('Escape')
    await page.getByText('Aaj ki Sale').waitFor()
  }
  return tools
}

test('a shop is opened, looked through, set up, left and entered again without a mouse', async () => {
  const page = await program.start()
  await press(page, 'Free account banayein')
  await type(page, 'Rehmat Super Store', 'Rehmat Ali', '0300-0001234', 'Multan', 'rehmat@example.com', 'secret12')
  await page.keyboard.press('Space')
  await page.keyboard.press('Enter')
  await page.getByText('tabdeel NAHI ho sakti').waitFor()
  await page.keyboard.press('Enter')
  await page.getByText('Aaj ki Sale').waitFor()

  expect((await openEachTool(page)).length).toBeGreaterThan(5)

  await press(page, 'Settings')
  await press(page, 'Español')
  await page.getByRole('button', { name: 'Ajustes' }).waitFor()
  await tabTo(page, 'Dark mode')
  await page.keyboard.press('Space')
  await page.locator('html[data-scheme=dark]').waitFor()
  await tabTo(page, /^Desktop view/)
  await page.keyboard.press('Space')
  await press(page, 'Shortcut Keys')
  await press(page, 'Badlein')
  await page.keyboard.press('Control+J')
  await press(page, 'Save')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Control+J')
  await type(page, 'closing')
  await title(page).getByText('Cierre del Día').waitFor()

  await page.keyboard.press('Alt+1')
  await press(page, 'Ajustes')
  await press(page, 'Sign out')
  await page.getByRole('dialog', { name: 'Sign out?' }).waitFor()
  await page.keyboard.press('Enter')
  await title(page).getByText('Login Karein').waitFor()
  await page.getByLabel('Email address').and(page.locator(':focus')).waitFor()
  await type(page, 'rehmat@example.com', 'wrong')
  await page.getByText('Email ya password ghalat hai.').waitFor()
  await page.locator('input[type=password]:focus').waitFor()
  await type(page, 'secret12')
  await page.getByText('Ajustes').waitFor()
  expect(await page.locator('html').getAttribute('data-scheme')).toBe('dark')
})
