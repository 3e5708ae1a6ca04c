import { expect, test } from 'vitest'
import { signUp } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()

test('a question reaches the server, and a reply is sent once however often its key is pressed', async () => {
  const page = await program.start()
  await signUp(page)
  await page.getByRole('button', { name: 'Help / Support' }).click()
  await page.getByRole('button', { name: 'Naya sawal' }).click()
  await page.getByLabel('Tafseel').fill('Printer nahi chalta')
  await page.getByRole('button', { name: 'Bhejein' }).click()
  await page.getByRole('log').getByText('Printer nahi chalta').waitFor()

  // a slow server, which answers only after both presses
  const pressed = Promise.withResolvers<void>()
  let replies = 0
  await page.route(/action=support_send/, async (route) => {
    replies++
    await pressed.promise
    await route.continue()
  })
  await page.getByPlaceholder('Message likhein...').fill('Ab bhi band hai')
  await page.keyboard.press('Control+Enter')
  await page.keyboard.press('Control+Enter')
  pressed.resolve()
  await page.getByRole('log').getByText('Ab bhi band hai').first().waitFor()

  await page.keyboard.press('Escape')
  await page.getByText('Aap: Ab bhi band hai').waitFor()
  expect(replies).toBe(1)
})
