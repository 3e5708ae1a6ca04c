/*
 * Renders the import page in a browser, presses its template button and reads the resulting
 * workbook back with the reader that imports use. The download is caught at the anchor's click, so
 * the test gets the file's bytes from the link itself.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { ImportScreen } from './ImportScreen.tsx'
import { readXlsxRows } from './readXlsxRows.ts'

afterEach(() => vi.restoreAllMocks())

test('the template is a workbook, which keeps all digits of an IMEI where a CSV file loses them in a spreadsheet program', async () => {
  const saved: HTMLAnchorElement[] = []
  // A plain function, because an arrow function would not get the clicked anchor as `this`. The
  // mock does not call the real click.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this)
  })
  const template = { name: 'Tallivo_Template', headers: ['Model', 'IMEI'], rows: [['Nova', '356789012345672']] }
  const unmount = showInFrame(
    <ShopContext value={{ prefs: { businessName: 'Rehmat' } } as ShopController}>
      <ImportScreen
        title="Import"
        instructions={[]}
        template={template}
        source={{ words: { model: ['model'] }, required: ['model'], noColumn: '' }}
        read={() => []}
        describe={() => ({ title: '' })}
        figures={() => []}
        store={async () => ({ notice: '' })}
      />
    </ShopContext>,
  )
  await page.getByRole('button', { name: 'Template download karein' }).click()
  // The workbook is made asynchronously, so the anchor may not be there yet when the press
  // returns.
  await expect.poll(() => saved[0]?.download).toMatch(/^Tallivo_Template_[\d-]+\.xlsx$/)
  const file = new Uint8Array(await (await fetch(saved[0].href)).arrayBuffer())
  expect(readXlsxRows(file).map(({ cells }) => cells)).toEqual([template.headers, ...template.rows])
  unmount()
})
