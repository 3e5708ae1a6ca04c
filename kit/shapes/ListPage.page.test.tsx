import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { AppFrame } from '../frame/AppFrame.tsx'
import { KitProvider } from '../theme/KitProvider.tsx'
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

let root: Root
afterEach(() => root.unmount())

test('figures and exports take exactly the rows that search and filters leave, listed or not', async () => {
  await page.viewport(1200, 800)
  const hand = vi.fn()
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <KitProvider animations={false}>
      <AppFrame>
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
          ]}
          columns={[{ label: 'Bill', cell: (bill) => `Bill ${bill.no}` }]}
          subtitle={(found) => `${found.length} bills`}
          actions={(found) => [{ label: 'Excel', icon: 'excel', run: () => hand(found.map((bill) => bill.no)) }]}
          cap={3}
          empty={{ icon: 'sales_list', title: 'Abhi koi bill nahi' }}
        />
      </AppFrame>
    </KitProvider>,
  )
  await userEvent.fill(page.getByLabelText('Customer'), 'SALEEM')
  await userEvent.click(page.getByRole('button', { name: 'Udhaar 5' }))
  await expect.element(page.getByText('5 bills')).toBeVisible()
  expect(document.querySelectorAll('tbody tr')).toHaveLength(3)
  await userEvent.click(page.getByText('Excel'))
  expect(hand).toHaveBeenCalledWith([4, 10, 16, 22, 28])
  await userEvent.fill(page.getByLabelText('Customer'), 'nobody')
  await expect.element(page.getByText('Kuch nahi mila')).toBeVisible()
})

test('by keyboard: typing searches, the only row found opens, arrows lead to the rows and Delete to what else can be done', async () => {
  const [open, more, mark] = [vi.fn(), vi.fn(), vi.fn()]
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <KitProvider animations={false}>
      <AppFrame>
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
        />
      </AppFrame>
    </KitProvider>,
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
