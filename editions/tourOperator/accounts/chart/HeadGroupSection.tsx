/*
 * Shows one section of the chart as a table, or as cards, with totals for debit and credit. The
 * account tree is read from the books once the records it needs are loaded, then flattened into
 * numbered lines of three levels: head, sub head and account. Cells, cards and totals take their
 * figures from these lines and pass the same check for costs, so a figure hidden in one is hidden
 * in the others. Until the lines exist the totals show an ellipsis.
 */
import type { ReactNode } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useFromBooks } from '../../access/agency.ts'
import { hiddenFigure, useCostVisible } from '../../access/Profit.tsx'
import { isModuleOn } from '../../access/routes.ts'
import { useAccess } from '../../access/useAccess.ts'
import { posSales } from '../../travel/counter/posSale.ts'
import { groups } from '../../travel/groups/group.ts'
import { tickets } from '../../travel/tickets/ticket.ts'
import {
  type AccountHead,
  type AccountRow,
  buildAccountTree,
  type Head,
  type HeadGroup,
  type Side,
} from './accountTree.ts'
import { showHeadForm } from './chartForms.tsx'
import { AccountButtons, HeadButtons } from './rowButtons.tsx'

/** One line of the table. A sub head without rows is followed by a line that has neither `head` nor `row`. */
interface Line {
  /**
   * Counts from 1 at each level and serves as the row key, so it has to be unique within the
   * section.
   */
  number: string
  level: 1 | 2 | 3
  head?: Head
  row?: AccountRow
}

/**
 * The third account of the first head's second sub head is 1.2.3. A sub head without rows still
 * yields a line ending in .1, with `row` undefined, which nameOf turns into the text for no
 * accounts.
 */
const linesOf = (tree: readonly AccountHead[]): Line[] =>
  tree.flatMap((head, h): Line[] => [
    { number: `${h + 1}`, level: 1, head },
    ...head.subHeads.flatMap((subHead, s): Line[] => [
      { number: `${h + 1}.${s + 1}`, level: 2, head: subHead },
      ...(subHead.rows.length > 0 ? subHead.rows : [undefined]).map(
        (row, a): Line => ({ number: `${h + 1}.${s + 1}.${a + 1}`, level: 3, row }),
      ),
    ]),
  ])

function nameOf({ level, head, row }: Line): ReactNode {
  if (head)
    return level === 1 ? (
      <Text size="name" tone="kind">
        {head.name.toUpperCase()}
      </Text>
    ) : (
      <b>{head.name}</b>
    )
  return row ? (
    row.name.toUpperCase()
  ) : (
    <Text size="small" tone="muted">
      No accounts found
    </Text>
  )
}

/**
 * Takes out the first dot, which is enough for heads: sub head 1.2 becomes 12. An account shows
 * its own code.
 */
const codeOf = ({ number, head, row }: Line) => (head ? number.replace('.', '') : row?.code)
const addedBy = ({ level, head, row }: Line) => (head ? (level === 1 ? 'ADMIN' : 'admin') : row?.kind)

export function HeadGroupSection({ section }: { section: HeadGroup }) {
  const shop = useShopController()
  const seesCost = useCostVisible()
  const modules = {
    agents: useShop(() => isModuleOn(shop, 'agents')),
    inventory: useShop(() => isModuleOn(shop, 'inventory')),
  }
  // What parties owe on tickets and counter sales is in no tally.
  const isLoaded = useShop(({ docs }) => section.groups[0] !== 'Assets' || docs.loaded(tickets, posSales, groups))
  // `modules` is a new object on each render, so its JSON text is passed instead: equal switches
  // give equal text.
  const lines = useFromBooks(
    () => (isLoaded ? linesOf(buildAccountTree(shop, section, modules)) : undefined),
    JSON.stringify([modules, isLoaded]),
  )

  // A group has `costs` of credit alone, so its price stays visible while its cost is hidden; a
  // head line has no row and hides nothing.
  const isHidden = (row: AccountRow | undefined, side: Side) => !seesCost && row?.costs?.includes(side)
  const amount = ({ row }: Line, side: Side) => (isHidden(row, side) ? hiddenFigure : row && amountText(row[side]))
  // A total would give away the one figure that is hidden in it.
  const total = (side: Side) => {
    if (!lines) return '…'
    // Control rows are left out of the sum: with a party at 950, walk-ins at 100 and the control
    // account at 1000, the total is 1050, not 2050.
    return lines.some(({ row }) => isHidden(row, side))
      ? hiddenFigure
      : amountText(sumOf(lines, ({ row }) => (row && !row.isControl ? row[side] : 0)))
  }
  const buttons = ({ level, head, row }: Line) =>
    head ? <HeadButtons {...{ section, head, level }} /> : row && <AccountButtons row={row} />
  const columns: Column<Line>[] = [
    { label: '#', width: 64, cell: ({ number, head }) => (head ? <b>{number}</b> : number) },
    { label: 'Account Name', cell: nameOf },
    { label: 'ID', width: 76, cell: codeOf },
    { label: 'Added By', width: 120, cell: addedBy },
    { label: 'BALANCE DR', width: 110, align: 'right', cell: (line) => amount(line, 'debit') },
    { label: 'BALANCE CR', width: 110, align: 'right', cell: (line) => amount(line, 'credit') },
    { label: 'Actions', width: 190, align: 'right', cell: buttons },
  ]
  const card = (line: Line) => (
    <RecordCard
      title={nameOf(line)}
      subtitle={line.row ? `${line.number} • ${line.row.code}` : line.number}
      trailing={buttons(line)}
      figures={
        line.row && [
          { label: 'BALANCE DR', value: amount(line, 'debit') },
          { label: 'BALANCE CR', value: amount(line, 'credit') },
        ]
      }
    />
  )
  // useAccess is a hook: as the first operand of its && it runs on each render, and it may not
  // move behind a condition.
  return (
    <SectionCard
      title={`HEAD: ${section.title}`}
      head="band"
      flush
      trailing={
        useAccess().can('ledger:c') && (
          <Button
            size="small"
            icon="add"
            shrinks
            label="Add Sub Head Level 1"
            onPress={() => showHeadForm(shop, section)}
          />
        )
      }
      figures={[
        { label: 'Total Debit:', value: total('debit') },
        { label: 'Total Credit:', value: total('credit') },
      ]}
    >
      <DataTable
        label={section.title}
        minWidth={900}
        rowHeight={47}
        rows={lines}
        rowKey={({ number }) => number}
        {...{ columns, card }}
      />
    </SectionCard>
  )
}
