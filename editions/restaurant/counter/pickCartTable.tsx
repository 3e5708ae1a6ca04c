/*
 * Lets the counter choose the table of an order, or go on without one. Tables are found by typing
 * or picked from tiles grouped by section, and both ways end in `choose`. A free table seats the
 * cart there; a table with an open order asks first and then attaches the cart to that bill, so
 * its lines become the next round.
 */
import { useRef, useState } from 'react'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { findRecords, recordMeant } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import { focusField, hasKeyboard } from '#kit/keyboard/focus.ts'
import { moveByArrow } from '#kit/keyboard/panes.ts'
import { useTypeAnywhere } from '#kit/keyboard/useTypeAnywhere.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { useShared } from '#kit/sharedValue.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { orderAtTable, orderTotal, type RestaurantOrder } from '../orders/order.ts'
import { openOrders } from '../orders/orderLists.ts'
import { TableTile, tableSections } from '../tables/FloorPlan.tsx'
import { type DiningTable, diningTables } from '../tables/table.ts'
import { attachCart, changeCart, detachCart, orderCart, seatCart } from './cart.ts'

export const pickCartTable = (): Promise<unknown> =>
  openSheet({
    title: 'Table chunein',
    subtitle: 'Bhare table par items usi bill mein jate hain',
    icon: 'table',
    width: 620,
    content: (close) => <Tables close={close} />,
    foot: (close) => (
      <Button
        label="Table ke baghair (counter)"
        onPress={() => {
          detachCart()
          // detachCart does nothing to a cart without a bill, so the table has to be emptied here
          // as well.
          changeCart({ type: 'take', table: '', tableName: '' })
          close()
        }}
      />
    ),
  })

/**
 * Only asks and resolves to the answer; attaching the cart is left to the caller.
 */
export const joinsBill = ({ name }: Pick<DiningTable, 'name'>, order: RestaurantOrder): Promise<boolean> =>
  confirm({
    title: `${name} par bill khula hai`,
    text: `Bill #${order.no} (${money(orderTotal(order))}) – naye items usi bill mein (new round) add karein?`,
    yes: 'Haan, add karein',
  })

/**
 * Serves both findRecords and recordMeant, so the list and the table picked on submit are judged
 * by the same texts.
 */
const tableTexts = ({ name, section }: DiningTable) => [name, [section]]

/** What is typed may be a table's number. The arrows go from table to table. */
function Tables({ close }: { close: () => void }) {
  const shop = useShopController()
  const tables = useDocs(diningTables).rows
  const cart = useShared(orderCart)
  const [text, setText] = useState('')
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  useTypeAnywhere(() => focusField(field.current))
  // Open orders are looked up at the moment of choosing, so a bill opened since the last render is
  // noticed. Choosing the table of the bill already attached just closes the sheet.
  async function choose(table: DiningTable): Promise<void> {
    const order = orderAtTable(openOrders(shop), table.uid)
    // Also releases the cart from an earlier bill, with its lines kept.
    if (!order) seatCart(table)
    else if (order.uid !== cart.attached) {
      // A refusal leaves the cart as it was and the sheet open for another table.
      if (!(await joinsBill(table, order))) return
      // Lines already in the cart stay, since attachCart changes just the bill, the type, the
      // table and the customer details.
      attachCart(order)
    }
    close()
  }
  const found = findRecords(tables, text, tableTexts)
  // The one table that submitting the field picks. Without one, the field gets no submit handler.
  const meant = recordMeant(found, text, tableTexts)
  if (tables.length === 0) return <InfoBox>Abhi koi table nahi. Tables & QR mein tables banayein.</InfoBox>
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears the arrows of the tables inside
    <div onKeyDown={moveByArrow}>
      <Stack gap={12}>
        {hasKeyboard() && (
          <SearchField
            ref={field}
            label="Table dhoondein"
            hint="Table ka number ya naam…"
            autoFocus
            value={text}
            onChange={setText}
            onSubmit={meant && (() => choose(meant))}
          />
        )}
        {tableSections(shop).map((section) => {
          // A section whose tables are all filtered out loses its heading too.
          const inSection = found.filter((table) => table.section === section)
          if (inSection.length === 0) return null
          // While text is typed, the highlighted tile is the one that submitting would choose;
          // with a blank field it is the cart's present table.
          return (
            <Stack key={section} gap={8}>
              <SectionTitle caption>{section}</SectionTitle>
              <Stack row wrap gap={8}>
                {inSection.map((table) => (
                  <TableTile
                    key={table.uid}
                    table={table}
                    isChosen={text.trim() ? table === meant : table.uid === cart.table}
                    onOpen={() => choose(table)}
                  />
                ))}
              </Stack>
            </Stack>
          )
        })}
      </Stack>
    </div>
  )
}
