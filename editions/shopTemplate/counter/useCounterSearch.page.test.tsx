import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { findRecords } from '#kit/formats/matchesSearch.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { useCounterSearch } from './useCounterSearch.ts'

const goods = ['12 Volt Charger', 'Elbow 12', 'Tap']
const textsOf = (name: string) => [name]
const find = (text: string) => findRecords(goods, text, textsOf).sort()

function Counter() {
  const [lines, setLines] = useState<{ key: number; qty: number; unit: string }[]>([])
  const search = useCounterSearch({
    find,
    texts: textsOf,
    takeByCode: () => false,
    unknownCode: (code) => code,
    put(name: string) {
      const key = goods.indexOf(name)
      setLines((before) => [...before, { key, qty: 1, unit: 'Pcs' }])
      return key
    },
    lines,
    setQty: (key, qty) => setLines(lines.map((line) => (line.key === key ? { ...line, qty } : line))),
    editLine: () => {},
  })
  const { field, text, setText, submit, cursor, found } = search
  return (
    <div {...cursor.area}>
      <SearchField ref={field} label="Search" value={text} onChange={setText} onSubmit={submit} autoFocus />
      <p>{found.join(' | ')}</p>
      <output>{lines.map(({ key, qty }) => `${qty} ${goods[key]}`).join(', ')}</output>
    </div>
  )
}

test('a typed number is the quantity of the last goods, unless the arrows have led to others that have it in their name', async () => {
  const close = showInFrame(<Counter />)
  const bill = page.getByRole('status')
  await expect.element(page.getByLabelText('Search')).toHaveFocus()
  await userEvent.keyboard('tap{Enter}')
  await expect.element(bill).toHaveTextContent('1 Tap')
  const type12 = async () => {
    await userEvent.keyboard('12')
    await expect.element(page.getByText(/^12 Volt Charger \| Elbow 12$/)).toBeVisible()
  }
  await type12()
  await userEvent.keyboard('{Enter}')
  await expect.element(bill).toHaveTextContent('12 Tap')
  await type12()
  await userEvent.keyboard('{ArrowUp}{Enter}')
  await expect.element(bill).toHaveTextContent('12 Tap, 1 12 Volt Charger')
  close()
})
