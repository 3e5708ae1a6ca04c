import { useState } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { AppFrame } from '../frame/AppFrame.tsx'
import { KitProvider } from '../theme/KitProvider.tsx'
import { RowTable } from './RowTable.tsx'

interface Line {
  name: string
  unit: string
  quantity: string
}
let root: Root
let lines: Line[]
afterEach(() => root.unmount())

function Lines() {
  const [rows, setRows] = useState<Line[]>([{ name: '', unit: '', quantity: '' }])
  lines = rows
  return (
    <RowTable
      noun="Item"
      rows={rows}
      onChange={setRows}
      blank={() => ({ name: '', unit: '', quantity: '1' })}
      repeat={['unit']}
      fields={[
        { key: 'name', label: 'Name' },
        { key: 'unit', label: 'Unit' },
        { key: 'quantity', label: 'Qty', kind: 'number' },
      ]}
      atLeast={1}
    />
  )
}

test('a list of goods is typed in without the mouse', async () => {
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <KitProvider animations={false}>
      <AppFrame>
        <Lines />
      </AppFrame>
    </KitProvider>,
  )
  await userEvent.click(page.getByLabelText('Name'))
  await userEvent.keyboard('Cement{Enter}bori{Enter}10{Enter}')
  await expect.element(page.getByLabelText('Name').nth(1)).toHaveFocus()
  await userEvent.keyboard('Bond')
  expect(lines).toEqual([
    { name: 'Cement', unit: 'bori', quantity: '10' },
    { name: 'Bond', unit: 'bori', quantity: '1' },
  ])

  await userEvent.keyboard('{ArrowUp}')
  await expect.element(page.getByLabelText('Name').nth(0)).toHaveFocus()
  await userEvent.keyboard('{Control>}{Delete}{/Control}')
  await expect.element(page.getByLabelText('Name')).toHaveValue('Bond')
  await userEvent.keyboard('{Control>}{Delete}{/Control}')
  expect(lines).toHaveLength(1)
})
