import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { TextField } from '../fields/TextField.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { pressAt } from './testKeys.ts'
import { useListCursor } from './useListCursor.ts'

let unmount = () => {}

afterEach(() => unmount())

const products = ['Chai Patti', 'Cheeni', 'Sabz Chai']

/** A counter as small as can be: a search box, what it found, the lines of the bill. */
function Counter() {
  const [query, setQuery] = useState('')
  const [bill, setBill] = useState<{ name: string; qty: number }[]>([])
  const found = products.filter((name) => name.toLowerCase().includes(query.toLowerCase()))
  const add = (name: string) => setBill((lines) => [...lines, { name, qty: 1 }])
  const cursor = useListCursor({
    query,
    results: found.length,
    lines: bill.length,
    latest: bill.length - 1,
    pick: (result) => add(found[result]!),
    step: (line, by) => setBill(bill.map((row, place) => (place === line ? { ...row, qty: row.qty + by } : row))),
    remove: (line) => setBill(bill.toSpliced(line, 1)),
  })
  function submit() {
    add(found[cursor.result]!)
    setQuery('')
  }
  return (
    <>
      <div {...cursor.area}>
        <TextField label="Search" value={query} onChange={setQuery} onSubmit={submit} autoFocus />
        <output>{bill.map(({ name, qty }) => `${name} x${qty}`).join(', ')}</output>
      </div>
      <button type="button">Card</button>
      <button type="button" onClick={() => setBill([])}>
        Save
      </button>
    </>
  )
}

test('a sale is made without the mouse: scan, choose, change the quantity, remove', async () => {
  unmount = showInFrame(<Counter />)
  const bill = page.getByRole('status')
  await expect.element(page.getByLabelText('Search')).toHaveFocus()
  // an empty bill: the arrows go through the products
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(bill).toHaveTextContent('Cheeni x1')
  // a scanner types its code and Enter in one go
  await userEvent.keyboard('chai{ArrowDown}{Enter}')
  await expect.element(bill).toHaveTextContent('Cheeni x1, Sabz Chai x1')
  // what was just added is what plus and minus mean
  await userEvent.keyboard('+{ArrowRight}-')
  await expect.element(bill).toHaveTextContent('Cheeni x1, Sabz Chai x2')
  await userEvent.keyboard('{ArrowUp}+')
  await expect.element(bill).toHaveTextContent('Cheeni x2, Sabz Chai x2')
  // also after a press on a button beside the goods
  await userEvent.click(page.getByRole('button', { name: 'Card' }))
  await userEvent.keyboard('+-')
  await expect.element(bill).toHaveTextContent('Cheeni x2, Sabz Chai x2')
  await userEvent.keyboard('+')
  await expect.element(bill).toHaveTextContent('Cheeni x3, Sabz Chai x2')
  // but not the hyphen of a scanned code
  const now = performance.now()
  for (const [place, key] of [...'04465-02220', 'Enter'].entries()) pressAt(now + 5 * place, key)
  await expect.element(bill).toHaveTextContent('Cheeni x3, Sabz Chai x2')
  await userEvent.click(page.getByLabelText('Search'))
  await userEvent.keyboard('{Delete}')
  await expect.element(bill).toHaveTextContent('Sabz Chai x2')
  await expect.element(page.getByLabelText('Search')).toHaveValue('')
  // an Enter after a press beside the buttons sells nothing
  const later = performance.now() + 1000
  vi.spyOn(performance, 'now').mockReturnValue(later)
  ;(document.activeElement as HTMLElement).blur()
  vi.mocked(performance.now).mockReturnValue(later + 1000)
  await userEvent.keyboard('{Enter}')
  vi.restoreAllMocks()
  await expect.element(bill).toHaveTextContent('Sabz Chai x2')
})
