import { test } from 'vitest'
import { testProgram } from './testProgram.ts'

const program = testProgram()

const files = ['**/database.worker-*.js', '**/program-*.js']
/** as in a browser that is too old for it */
const unknown = { contentType: 'text/javascript', body: 'Map.notKnownYet()' }

test('a start whose files do not arrive or do not run says so, and can be tried again', async () => {
  const page = await program.start()
  const signUpButton = page.getByRole('button', { name: 'Free account banayein' })
  await signUpButton.waitFor()
  for (const file of files) {
    for (const arrives of [false, true]) {
      await page.context().route(file, (route) => (arrives ? route.fulfill(unknown) : route.abort()))
      await page.reload()
      await page.getByRole('alert').getByText('App start nahi ho saki').waitFor()
      await page.context().unroute(file)
      await page.getByRole('button', { name: 'Dobara koshish karein' }).click()
      await signUpButton.waitFor()
    }
  }
})
