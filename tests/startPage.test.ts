import { test } from 'vitest'
import { testProgram } from './testProgram.ts'

const program = testProgram()

test('a start whose files do not arrive says so, and can be tried again', async () => {
  const page = await program.start()
  const signUpButton = page.getByRole('button', { name: 'Free account banayein' })
  await signUpButton.waitFor()
  for (const file of ['**/database.worker-*.js', '**/program-*.js']) {
    await page.context().route(file, (route) => route.abort())
    await page.reload()
    await page.getByRole('alert').getByText('App start nahi ho saki').waitFor()
    await page.context().unroute(file)
    await page.getByRole('button', { name: 'Dobara koshish karein' }).click()
    await signUpButton.waitFor()
  }
})
