import { useMemo, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { categoryOf } from '#editions/shopTemplate/items/item.ts'
import { searchItems } from '#editions/shopTemplate/items/itemSearch.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { numberIn, numberProblem } from '#kit/formats/typedNumber.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { type HardwareStore, type hardware, hardwareDb } from '../kind.ts'
import { RaiseCard, RateGrid, RateHistory, type TypedRaise } from './rateCards.tsx'
import { type RateKey, rateChanges } from './rateChange.ts'
import { changedItems, changesText, changeTitle, type RateEdits, rateListText, withRaise } from './rateEdits.ts'

/** Opened with an item as `recordId`, it starts at that item's category and group. */
export function HardwareRateChangeScreen({ recordId }: EntryProps) {
  const books = useBooks<typeof hardware>()
  const isPhone = useIsPhone()
  const { listed, scope, filters } = useListedItems(books, recordId)
  const [edits, setEdits] = useState<RateEdits>(new Map())
  const [typedRaise, setRaise] = useState<TypedRaise>({
    amount: '',
    isPercent: false,
    keys: ['retail', 'thekedar', 'wholesale'],
  })
  const raise = { ...typedRaise, amount: numberIn(typedRaise.amount) }
  const changes = useMemo(() => changedItems(books, edits), [books, edits])

  async function save() {
    // Such a text reads as no number, which would set the rate to 0.
    const problem = [...edits.values()].flatMap((rates) => Object.values(rates).map(numberProblem)).find(Boolean)
    if (problem) return notice(problem, true)
    const question = { title: `${changes.length} items ka rate save karein?`, text: changesText(changes) }
    if (!(await confirm({ ...question, yes: 'Haan, save' }))) return
    const rows = changes.map(({ item, rates }) => ({ item: item.uid, rates }))
    const saved = accepted(
      await hardwareDb(books.shop).applyRateChange(rateChanges.newId(), changeTitle(scope, raise), rows),
    )
    setEdits(new Map())
    setRaise({ ...typedRaise, amount: '' })
    notice(`${saved.rows.length} items ka naya rate lag gaya`)
  }

  const edit = (item: string, key: RateKey, text: string) =>
    setEdits(new Map(edits).set(item, { ...edits.get(item), [key]: text }))
  const share: PageAction = {
    label: 'WhatsApp rate list',
    icon: 'whatsapp',
    run: () => openWhatsAppChat('', rateListText(books, listed)),
  }
  const discard: PageAction = { label: 'Sab wapas (unsaved)', icon: 'undo', run: () => setEdits(new Map()) }
  const grid = <RateGrid items={listed} edits={edits} onEdit={edit} />
  const raiseCard = (
    <RaiseCard
      count={listed.length}
      raise={typedRaise}
      onChange={setRaise}
      onApply={() => setEdits(withRaise(edits, listed, raise.keys, raise))}
    />
  )
  const label = changes.length > 0 ? `Save (${changes.length} items)` : 'Save'
  const button = (
    <Button kind="primary" size="main" wide icon="save" label={label} disabled={changes.length === 0} onPress={save} />
  )
  return (
    <Page
      title="Aaj ka Rate"
      subtitle={`${isPhone ? '' : 'Poore group ka rate ek jagah • '}${listed.length} items`}
      actions={changes.length > 0 ? [discard, share] : [share]}
      band={filters}
      bottom={isPhone && button}
    >
      {isPhone ? (
        <Stack>
          {raiseCard}
          {grid}
          <RateHistory books={books} />
        </Stack>
      ) : (
        <Panes shares={[7, 3]} stackBelow={0} gap={12}>
          {grid}
          <Stack sticks>
            {raiseCard}
            {button}
            <RateHistory books={books} />
          </Stack>
        </Panes>
      )}
    </Page>
  )
}

/** The items that category, group and search leave, and the controls of the three. */
function useListedItems(books: HardwareStore, startItem: string | undefined) {
  const [{ cat, group }, choose] = useState({ cat: '', group: '' })
  const [text, setText] = useState('')
  useOpenedRecord(startItem, (id) => {
    const item = books.items.get(id)
    if (item) choose({ cat: item.cat, group: item.group })
  })
  const { categories, groups } = useMemo(() => {
    const byCategory = Map.groupBy(books.items.rows, (item) => item.cat)
    const items = cat ? (byCategory.get(cat) ?? []) : books.items.rows
    return {
      categories: books.kind.categories.filter(({ key }) => byCategory.has(key)),
      groups: [...new Set(items.map((item) => item.group))].filter(Boolean).sort(),
    }
  }, [books, cat])
  const chosenGroup = groups.includes(group) ? group : ''
  const listed = useMemo(
    () => searchItems(books, text, cat).filter((item) => !chosenGroup || item.group === chosenGroup),
    [books, text, cat, chosenGroup],
  )
  const filters = (
    <Stack gap={8}>
      <Chips
        label="Qisam"
        choices={[{ value: '', label: 'Sab' }, ...categories.map(({ key, label }) => ({ value: key, label }))]}
        value={cat}
        onChange={(cat) => choose({ cat, group })}
        oneLine
      />
      <Panes stackBelow={0}>
        <Dropdown
          label="Group"
          hideLabel
          choices={[{ value: '', label: 'Sab group' }, ...textChoices(groups)]}
          value={chosenGroup}
          onChange={(group) => choose({ cat, group })}
        />
        <SearchField label="Item dhoondein" value={text} onChange={setText} />
      </Panes>
    </Stack>
  )
  return { listed, filters, scope: chosenGroup || (cat && categoryOf(books.kind, cat).label) }
}
