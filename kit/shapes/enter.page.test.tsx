import { useState } from 'react'
import { flushSync } from 'react-dom'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { Button } from '../buttons/Button.tsx'
import { SearchField } from '../fields/SearchField.tsx'
import { findRecords } from '../formats/matchesSearch.ts'
import { Page } from '../frame/Page.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { typeInto } from '../keyboard/focus.ts'
import { pressAt } from '../keyboard/testKeys.ts'
import { layers } from '../overlays/layers.ts'
import { pickParty } from '../pickers/pickParty.tsx'
import { pickRecord } from '../pickers/pickRecord.tsx'
import { openSearchPalette } from '../shells/openSearchPalette.tsx'
import { ListPage } from './ListPage.tsx'

interface Case {
  typed: string
  /** what there is: a name or number, behind a comma another one, and behind a semicolon what only finds it */
  records: string[]
  /** what Enter opens */
  opens?: string
  /** what it opens only where the user sees it marked */
  marked?: string
}

const [bilal, akram] = ['Bilal, 0300-1234567', 'Akram, 0300-7654321']
const cases: Case[] = [
  { typed: '1', records: ['#21', '#12', '#1'], opens: '#1' },
  { typed: '1', records: ['#12'] },
  { typed: '1', records: ['#7, T-1', '#1, T-7'], opens: '#1, T-7' },
  { typed: '12', records: ['INV-0129', 'K7M-00012', 'INV-0120'], opens: 'K7M-00012' },
  { typed: '12', records: ['INV-0012', 'K7M-00012'] },
  { typed: '0012', records: ['#120', '#12'], opens: '#12' },
  { typed: 'k7m-00012', records: ['K7M-000120', 'K7M-00012'], opens: 'K7M-00012' },
  { typed: 'INV-0042', records: ['INV-0042.1'] },
  { typed: 'INV-00421', records: ['INV-0042', 'INV-0042.1'], opens: 'INV-0042.1' },
  { typed: 'sale1', records: ['sale19', 'sale1'], opens: 'sale1' },
  { typed: 'sale1', records: ['sale19'] },
  { typed: '5', records: ['Table 50', 'Table 5'], opens: 'Table 5' },
  { typed: '1001', records: ['Aata, 10012'] },
  { typed: '1001', records: ['Aata, 10012', 'Zeera, 1001'], opens: 'Zeera, 1001' },
  { typed: '8964000999001', records: ['Aata, 8964000999002', 'Zeera'] },
  { typed: '4567', records: [akram, bilal], opens: bilal },
  { typed: '0300', records: [akram, bilal] },
  { typed: '1', records: ['Akram, 0300-0000001'] },
  { typed: 'ali', records: ['Akbar Ali', 'Ali', 'Ali Raza'], opens: 'Ali' },
  { typed: 'raza', records: ['Akbar Ali', 'Ali', 'Ali Raza'], opens: 'Ali Raza' },
  { typed: 'nestle', records: ['Nestle Distributor', 'Imran; Nestle'], marked: 'Nestle Distributor' },
  { typed: 'ali', records: ['Ali, 0300-1234567', 'Ali, 0345-9998888', 'Ali Raza'] },
  { typed: 'al', records: ['Akbar Ali', 'Khalid', 'Ali Raza'], marked: 'Ali Raza' },
  { typed: 'al', records: ['Khalid', 'Akbar Ali'], marked: 'Akbar Ali' },
  { typed: 'ali r', records: ['Ali Raza, 0300-1112222', 'Ali Raza, 0345-9998888'] },
  { typed: 'ali r', records: ['Ali Raza', 'INV-0012, Ali Raza', 'INV-0007, Ali Raza'], marked: 'Ali Raza' },
]

const textsOf = (record: string) => {
  const [names, others = ''] = record.split('; ')
  return [...names.split(', '), [others]]
}
const opened = vi.fn()

/** Each shows the records, and calls `opened` with the one that Enter takes. */
const pieces: Record<string, (records: string[]) => unknown> = {
  'a picker': (records) =>
    pickRecord({
      title: 'Bill',
      hint: 'Search',
      records,
      recordKey: (record) => record,
      texts: textsOf,
      row: (record) => record,
    }).then(opened),
  'a picker of parties': (records) => {
    const parties = records.map((id) => {
      const [names, detail] = id.split('; ')
      const [name, phone] = names.split(', ')
      return { id, name, phone, detail }
    })
    return pickParty({ title: 'Customer', hint: 'Search', parties }).then((party) => opened(party?.id))
  },
  'the search over everything': (records) => {
    const shared = { icon: 'sales_list', subtitle: '', group: 'Bill' }
    const entries = records.map((title) => ({
      ...shared,
      title,
      texts: textsOf(title),
      open: () => opened(title),
    }))
    return openSearchPalette({ hint: 'Search', find: (typed) => findRecords(entries, typed, ({ texts }) => texts) })
  },
}

let time = 0

/** As a scanner types it, with two Enters. */
async function scan(typed: string): Promise<void> {
  await expect.element(page.getByRole('textbox', { name: 'Search' })).toHaveFocus()
  flushSync(() => typeInto(document.activeElement as HTMLInputElement, typed))
  time += 1000
  for (const pause of [0, 5]) pressAt(time + pause, 'Enter')
}

async function expectOpened(record: string | undefined, typed: string, records: string[]): Promise<void> {
  const what = `"${typed}" of ${records.join(' and ')}`
  if (record) return expect.poll(() => opened.mock.calls, { message: what }).toEqual([[record]])
  // the next text takes the place of this one
  expect([getSelection()?.toString(), opened.mock.calls], what).toEqual([typed, []])
}

test.each(Object.keys(pieces))('%s: Enter takes what was typed, or what is marked', async (piece) => {
  const unmount = showInFrame('Dukaan')
  for (const { typed, records, opens, marked } of cases) {
    opened.mockClear()
    pieces[piece](records)
    await scan(typed)
    await expectOpened(opens ?? marked, typed, records)
    layers.set([])
  }
  unmount()
})

test('a list: Enter opens what was typed', async () => {
  for (const { typed, records, opens } of cases) {
    opened.mockClear()
    const unmount = showInFrame(
      <ListPage
        title="Bills"
        rows={records}
        rowKey={(record) => record}
        search={{ hint: 'Search', texts: textsOf, autoFocus: true }}
        row={(record) => record}
        onOpen={opened}
        empty={{ icon: 'sales_list', title: 'Abhi kuch nahi' }}
      />,
    )
    await scan(typed)
    await expectOpened(opens, typed, records)
    unmount()
  }
})

function NarrowedPage() {
  const [text, setText] = useState('')
  return (
    <Page title="Rates" bottom={<Button label="Save" onPress={opened} />}>
      <SearchField label="Search" autoFocus value={text} onChange={setText} />
    </Page>
  )
}

test('a page that the search only narrows: Enter saves nothing', async () => {
  opened.mockClear()
  const unmount = showInFrame(<NarrowedPage />)
  await scan('sabun')
  await expectOpened(undefined, 'sabun', [])
  unmount()
})
