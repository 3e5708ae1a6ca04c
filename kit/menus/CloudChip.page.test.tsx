/*
 * Renders a busy cloud button with 3 waiting changes and checks its accessible name.
 */
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { showInFrame } from '../frame/showInFrame.tsx'
import { CloudChip } from './CloudChip.tsx'

test.each([
  ['Uploading your data to the server', 'Uploading your data to the server 3'],
  ['Offline: 3 change(s) waiting', 'Offline: 3 change(s) waiting'],
])('who only hears the cloud is told how many changes wait, once: %s', async (text, name) => {
  onTestFinished(showInFrame(<CloudChip cloud={{ busy: true, failed: 0, waiting: 3, text, sync: () => {} }} />))
  // Without `exact` a substring would do, so a second 3 at the end would go unnoticed.
  await expect.element(page.getByRole('button', { name, exact: true })).toBeVisible()
})
