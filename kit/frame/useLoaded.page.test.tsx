/*
 * Checks that a failed load can be retried without remounting the form around it, with a mocked
 * loader that fails once and then delivers.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { useLoaded } from './useLoaded.ts'

/**
 * One function for all renders, since `useLoaded` keeps parts by the identity of their loader. The
 * first call rejects; later ones use the value set in the test.
 */
const load = vi.fn<() => Promise<string>>().mockRejectedValueOnce(new TypeError('Failed to fetch'))

function Form() {
  const { part, failed, retry } = useLoaded(load)
  return (
    <form>
      <input aria-label="Naam" />
      {part}
      {failed && (
        <button type="button" onClick={retry}>
          Again
        </button>
      )}
    </form>
  )
}

test('a part that did not arrive is asked for again, and the form around it keeps what was typed', async () => {
  vi.spyOn(console, 'error').mockReturnValueOnce()
  load.mockResolvedValue('Calendar')
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => root.unmount())
  root.render(<Form />)
  await page.getByLabelText('Naam').fill('Rehmat')
  await page.getByRole('button', { name: 'Again' }).click()
  await expect.element(page.getByText('Calendar')).toBeVisible()
  await expect.element(page.getByLabelText('Naam')).toHaveValue('Rehmat')
  // One failure and one retry; the render after that takes the part from the cache.
  expect(load).toHaveBeenCalledTimes(2)
})
