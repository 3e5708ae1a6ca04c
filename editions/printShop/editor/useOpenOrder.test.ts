/*
 * Checks that an unfinished order comes back into a blank editor, keeps what is typed afterwards
 * while the editor is hidden and shown again, and leaves the store when the editor is removed.
 * React's Activity plays the page that lies over the editor.
 */
import { Activity, type ReactNode } from 'react'
import { jsx } from 'react/jsx-runtime'
import { expect, test, vi } from 'vitest'
import { accountOf } from '#core/sales/held/holdAndResume.ts'
import { type PageForm, usePageForm } from '#kit/shapes/usePageForm.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { newLine } from '../orders/orderLine.ts'
import { testPrintShop } from '../testPrintShop.ts'
import { type OrderDraft, startDraft } from './orderDraft.ts'
import { useOpenOrder } from './useOpenOrder.ts'

/**
 * Assigned on each render, so the test reads the latest form from outside the component.
 */
let form: PageForm<OrderDraft>

function Editor({ khata }: { khata: PrintKhata }) {
  form = usePageForm(() => startDraft({}, khata.settings))
  useOpenOrder(khata, form, {})
  return null
}

/** Runs components that show nothing, without a browser. */
async function runComponents() {
  // Just enough of a browser for react-dom in Node; the globals have to exist before it is
  // imported.
  vi.stubGlobal('window', globalThis)
  vi.stubGlobal('HTMLIFrameElement', class {})
  const [{ flushSync }, { createRoot }] = await Promise.all([import('react-dom'), import('react-dom/client')])
  const ownerDocument = { nodeType: 9, addEventListener: () => {} }
  const place = { ...ownerDocument, nodeType: 1, tagName: 'DIV', ownerDocument }
  const root = createRoot(place as unknown as Element)
  // flushSync finishes the render before returning, so the checks right after `show` need no
  // polling.
  return (element: ReactNode) => flushSync(() => root.render(element))
}

test('an order that came back keeps what is typed into it after another page lay over it', async () => {
  const { khata, cust } = await testPrintShop()
  const left = {
    uid: 'ord_left',
    cust,
    lines: [newLine({ name: 'Flex', unit: 'fixed', price: 900 })],
    advance: '500',
    account: accountOf(khata.shop),
  }
  await khata.shop.prefs.set({ xk_open_cart_v1: JSON.stringify([left]) })
  const run = await runComponents()
  const show = (mode: 'visible' | 'hidden') => run(jsx(Activity, { mode, children: jsx(Editor, { khata }) }))
  show('visible')
  await expect.poll(() => form.values).toMatchObject({ advance: '500', rows: [{ price: '900' }] })
  form.set({ advance: '700' })
  await expect.poll(() => form.values.advance).toBe('700')
  const stored = () => khata.shop.prefs.text('xk_open_cart_v1')
  await expect.poll(stored).toContain('"advance":"700"')
  show('hidden')
  expect(stored()).toContain('"advance":"700"')
  // The mount effect runs again here, while its remembered draft still says 500; restoring it
  // twice would undo the 700.
  show('visible')
  expect(form.values.advance).toBe('700')
  run(null)
  expect(stored()).toBe('')
})
