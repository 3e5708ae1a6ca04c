import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '../frame/showInFrame.tsx'
import { typeInto } from '../keyboard/focus.ts'
import { ListPage } from './ListPage.tsx'

interface Bill {
  no: number
  customer: string
  due: number
}
const bills: Bill[] = Array.from({ length: 30 }, (_, index) => ({
  no: index + 1,
  customer: index % 2 ? 'Saleem' : 'Nasreen',
  due: index % 3 ? 0 : 100,
}))

let unmount = () => {}
afterEach(() => unmount())

const show = (screen: ReactNode) => {
  unmount = showInFrame(screen)
}

test('figures and exports take exactly the rows that search and filters leave, listed or not', async () => {
  await page.viewport(1200, 800)
  const hand = vi.fn()
  show(
    <ListPage<Bill>
      title="Bills"
      rows={bills}
      rowKey={(bill) => bill.no}
      search={{ hint: 'Customer', texts: (bill) => [bill.customer] }}
      filters={[
        {
          label: 'State',
          counted: true,
          choices: [
            { value: 'all', label: 'Sab' },
            { value: 'due', label: 'Udhaar', keeps: (bill) => bill.due > 0 },
          ],
        },
        {
          label: 'Nos',
          choices: [
            { value: 'all', label: 'Har bill' },
            { value: 'first', label: 'Pehle 10', keeps: (bill) => bill.no <= 10 },
          ],
        },
      ]}
      columns={[{ label: 'Bill', cell: (bill) => `Bill ${bill.no}` }]}
      subtitle={(found) => `${found.length} bills`}
      actions={(found) => [{ label: 'Excel', icon: 'excel', run: () => hand(found.map((bill) => bill.no)) }]}
      cap={3}
      empty={{ icon: 'sales_list', title: 'Abhi koi bill nahi' }}
    />,
  )
  await userEvent.fill(page.getByLabelText('Customer'), 'SALEEM')
  await userEvent.click(page.getByRole('button', { name: 'Udhaar 5' }))
  await expect.element(page.getByText('5 bills')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Pehle 10' }))
  await expect.element(page.getByRole('button', { name: 'Udhaar 2' })).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Sab 5' })).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Har bill' }))
  expect(document.querySelectorAll('tbody tr')).toHaveLength(3)
  await userEvent.click(page.getByText('Excel'))
  expect(hand).toHaveBeenCalledWith([4, 10, 16, 22, 28])
  await userEvent.fill(page.getByLabelText('Customer'), 'nobody')
  await expect.element(page.getByText(/Nothing found|Kuch nahi mila/)).toBeVisible()
})

test('by keyboard: typing searches, the only row found opens, arrows lead to the rows and Delete to what else can be done', async () => {
  const [open, more, mark] = [vi.fn(), vi.fn(), vi.fn()]
  show(
    <ListPage<Bill>
      title="Bills"
      rows={bills}
      rowKey={(bill) => bill.no}
      search={{ hint: 'Bill #', find: (text) => bills.filter((bill) => String(bill.no).startsWith(text)) }}
      onOpen={open}
      onMore={more}
      row={(bill) => (
        <button type="button" tabIndex={-1} onClick={() => mark(bill.no)}>
          Mark {bill.no}
        </button>
      )}
      empty={{ icon: 'sales_list', title: 'Abhi koi bill nahi' }}
    />,
  )
  await expect.element(page.getByLabelText('Bill #')).toBeVisible()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Delete}')
  expect(more.mock.lastCall?.[0]).toBe(bills[1])
  await userEvent.keyboard('2{ArrowDown}{ArrowDown}{Delete}')
  expect(more.mock.lastCall?.[0]).toBe(bills[19])
  await userEvent.fill(page.getByLabelText('Bill #'), '17')
  await userEvent.keyboard('{Enter}')
  expect(open).toHaveBeenCalledExactlyOnceWith(bills[16])
  await userEvent.click(page.getByText('Mark 17'))
  expect([open.mock.calls.length, mark.mock.calls]).toEqual([1, [[17]]])
})

const plain = {
  title: 'Bills',
  rowKey: (bill: Bill) => bill.no,
  columns: [{ label: 'Bill', cell: (bill: Bill) => `Bill ${bill.no}` }],
  empty: { icon: 'sales_list', title: 'Abhi koi bill nahi' },
}

test('a scanned number opens its record, also where a filter leaves it out', async () => {
  const open = vi.fn()
  show(
    <ListPage<Bill>
      {...plain}
      rows={bills}
      search={{ hint: 'Bill #', texts: (bill) => [`B-${bill.no}`, `#${bill.no}`, bill.customer] }}
      filters={[{ label: 'State', choices: [{ value: 'due', label: 'Udhaar', keeps: (bill) => bill.due > 0 }] }]}
      onOpen={open}
    />,
  )
  // none has udhaar, but several that do have a 2 as well; the last two mean no one bill
  for (const typed of ['b-2', 'b-20', '2', 'b-', 'Nobody 1']) {
    await userEvent.fill(page.getByLabelText('Bill #'), typed)
    // a key between them: two Enters at once are a scanner's
    await userEvent.keyboard('{Shift}{Enter}')
  }
  expect(open.mock.calls.map(([bill]) => bill.no)).toEqual([2, 20, 2])
})

test('a table of periods limits the rows, and the screen is told the range', async () => {
  const [changed, exported] = [vi.fn(), vi.fn()]
  const choices = [
    { value: 'early', label: 'Pehle', range: () => ({ start: 1, end: 10 }) },
    { value: 'late', label: 'Baad', range: () => ({ start: 26, end: 30 }) },
  ]
  show(
    <ListPage<Bill>
      {...plain}
      rows={bills}
      period={{ dateOf: (bill) => bill.no, choices, chipsOnly: true, onChange: changed }}
      subtitle={(found, { period }) => `${period}: ${found.length}`}
      actions={(_, { range }) => [{ label: 'Excel', icon: 'excel', run: () => exported(range) }]}
    />,
  )
  await expect.element(page.getByText('Pehle: 10')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Baad' }))
  await expect.element(page.getByText('Baad: 5')).toBeVisible()
  await userEvent.click(page.getByText('Excel'))
  expect([changed.mock.calls, exported.mock.calls]).toEqual([[[{ start: 26, end: 30 }]], [[{ start: 26, end: 30 }]]])
})

test('while older rows are coming, rows are listed but no figure, export or "not found" is too early', async () => {
  const exported = vi.fn()
  show(
    <ListPage<Bill>
      {...plain}
      rows={bills}
      loadingOlder
      search={{ hint: 'Customer', texts: (bill) => [bill.customer] }}
      figures={(found) => <b>Kul {found.length}</b>}
      actions={() => [{ label: 'Excel', icon: 'excel', run: exported }]}
    />,
  )
  await expect.element(page.getByText('Bill 30')).toBeVisible()
  await expect.element(page.getByText('Kul 30')).not.toBeVisible()
  await userEvent.click(page.getByText('Excel'))
  await userEvent.fill(page.getByLabelText('Customer'), 'nobody')
  await expect.element(page.getByText('Bill 30')).not.toBeInTheDocument()
  expect(page.getByText('Kuch nahi mila').query()).toBeNull()
  expect(exported).not.toHaveBeenCalled()
})

test('a letter shows before 200,000 rows are searched, and Enter still opens the exact match', async () => {
  const many = Array.from({ length: 200_000 }, (_, index) => ({ no: index, customer: `C${index}X`, due: 0 }))
  const open = vi.fn()
  let searched = 0
  const texts = (bill: Bill) => {
    searched++
    return [bill.customer]
  }
  show(
    <ListPage<Bill>
      {...plain}
      rows={many}
      search={{ hint: 'Customer', texts }}
      subtitle={(found) => `${found.length} bills`}
      onOpen={open}
    />,
  )
  await expect.element(page.getByText('200000 bills')).toBeVisible()
  const field = page.getByLabelText('Customer').element() as HTMLInputElement
  field.focus()
  flushSync(() => typeInto(field, 'c199999x'))
  expect(searched).toBeGreaterThan(0)
  expect(searched).toBeLessThan(many.length)
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))
  expect(open).toHaveBeenCalledExactlyOnceWith(many[199_999])
  await expect.element(page.getByText('1 bills', { exact: true })).toBeVisible()
  // the one that was found is also asked for its number
  expect(searched).toBe(many.length + 1)
})

test('two Enters after a text that nothing has open no row of the list before it', async () => {
  const many = Array.from({ length: 200_000 }, (_, index) => ({ no: index, customer: `C${index}X`, due: 0 }))
  const open = vi.fn()
  const texts = (bill: Bill) => [bill.customer]
  show(<ListPage<Bill> {...plain} rows={many} search={{ hint: 'Customer', texts }} onOpen={open} />)
  await expect.element(page.getByText('Bill 0', { exact: true })).toBeVisible()
  const field = page.getByLabelText('Customer').element() as HTMLInputElement
  field.focus()
  flushSync(() => typeInto(field, 'nobody'))
  const enter = () => new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  for (const _ of [1, 2]) document.activeElement!.dispatchEvent(enter())
  await expect.element(page.getByText(/Nothing found|Kuch nahi mila/)).toBeVisible()
  expect(open).not.toHaveBeenCalled()
})

test('a list says in its own words that a period is empty', async () => {
  const empty = { icon: 'sales_list', title: 'Abhi koi bill nahi', notFound: 'Is dauran koi bill nahi' } as const
  show(<ListPage<Bill> {...plain} rows={bills} period={{ dateOf: () => 1, start: 'today' }} empty={empty} />)
  await expect.element(page.getByText('Is dauran koi bill nahi')).toBeVisible()
})
