/*
 * Holds the dialogs around a table: the sheet with its bills and actions, the form to add or edit
 * it, and its QR code on screen or on printed cards. The sheet does not run an action itself but
 * closes with it, and the action runs afterwards. Writes go through restaurantCalls, and their
 * refusals are shown to the user or returned to the form. Links are built only after the QR key
 * has been checked.
 */
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { QrCode } from '#documents/codes/Code.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { type Choice, textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { sendOrCopy } from '#kit/files/openOutside.ts'
import { wholeIn } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { inform, notice, warn } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { restaurantCalls } from '../calls.ts'
import { seatCart } from '../counter/cart.ts'
import { sections } from '../menu.ts'
import { itemQuantity, orderTotal } from '../orders/order.ts'
import { openOrders } from '../orders/orderLists.ts'
import { openBill } from '../orders/orderViews.tsx'
import { printQrCards } from '../papers/printQrCards.tsx'
import { restaurantHead, restaurantSettingsOf } from '../settings/settings.ts'
import { currentStaffUser, hasStaffPermission } from '../staff/staffUser.ts'
import { timeSince } from '../times.ts'
import { tableSections, tableState, tableStates } from './FloorPlan.tsx'
import { guestsCannotReach, guestsReachServer, tableMenuLink } from './menuLink.ts'
import { type DiningTable, diningTables } from './table.ts'

export async function showTableActions(shop: ShopController, table: DiningTable): Promise<void> {
  // The filter makes a new array, so reversing it leaves the list of the shop untouched.
  const bills = openOrders(shop)
    .filter((order) => order.table === table.uid)
    .reverse()
  // The permission, the bills and the state are read once on opening; the sheet does not follow
  // later changes.
  const isManager = hasStaffPermission(currentStaffUser(shop), 'tables')
  const { label, tone } = tableStates[tableState(shop, table)]
  // The table is put into the cart before the counter opens, so the order is started for it.
  const newOrder = () => {
    seatCart(table)
    openEntry(sections.pos)
  }
  // The sheet's result is the function to run next, or nothing when it is dismissed.
  const next = await openSheet<() => unknown>({
    title: table.name,
    subtitle: `${table.section} • ${table.seats} seats`,
    icon: 'table',
    width: 460,
    // The first bill's button has the focus, or the one for a new order when there are no bills.
    // Delete is disabled while a bill is open; the operation checks the same again, since a bill
    // may be opened in the meantime.
    content: (close) => (
      <Stack gap={12}>
        <Stack row>
          <Pill tone={tone}>{label}</Pill>
        </Stack>
        {bills.map((bill, at) => (
          <Stack key={bill.uid} gap={8}>
            <KeyValueRow
              label={`Bill #${bill.no} • ${itemQuantity(bill)} items • ${timeSince(bill.createdAt)}`}
              value={<Money amount={orderTotal(bill)} />}
            />
            <Button
              label="Bill kholein"
              kind="primary"
              wide
              autoFocus={at === 0}
              onPress={() => close(() => openBill(bill.uid))}
            />
          </Stack>
        ))}
        {bills.length === 0 && (
          <Button label="Is table par naya order" kind="primary" wide autoFocus onPress={() => close(newOrder)} />
        )}
        <Stack row wrap gap={8}>
          <Button label="QR menu" icon="qr" size="small" onPress={() => close(() => showTableQr(shop, table))} />
          <Button
            label="QR card"
            icon="printer"
            size="small"
            onPress={() => close(() => printTableQrCards(shop, [table]))}
          />
          {isManager && (
            <Button
              label="Edit"
              icon="edit"
              size="small"
              onPress={() => close(() => editTable(shop, table.section, table))}
            />
          )}
          {isManager && (
            <Button
              label="Delete"
              icon="delete"
              size="small"
              kind="danger"
              disabled={bills.length > 0}
              onPress={() => close(() => deleteTable(shop, table))}
            />
          )}
        </Stack>
      </Stack>
    ),
  })
  // Running the action only now keeps the next dialog from opening on top of this sheet.
  await next?.()
}

async function deleteTable(shop: ShopController, table: DiningTable): Promise<void> {
  if (await confirmDelete({ title: `${table.name} delete?`, text: 'Table hamesha ke liye hat jaye ga' }))
    accepted(await restaurantCalls(shop).deleteTable(table.uid))
}

/** After a table was deleted, the number of the next one may be taken. */
function nextTableName(tables: readonly DiningTable[]): string {
  // Starts after the number of tables and counts up until no name ends in that number: with T-1,
  // T-2 and T-4 it tries 4, finds it taken and gives T-5. T-04 also counts as 4. A name without
  // digits at its end becomes NaN, which equals no number.
  let number = tables.length + 1
  while (tables.some(({ name }) => Number(/\d+$/.exec(name)?.[0]) === number)) number++
  return `T-${number}`
}

const shapes: Choice<DiningTable['shape']>[] = [
  { value: 'square', label: 'Square' },
  { value: 'round', label: 'Round' },
  { value: 'long', label: 'Long' },
]

/**
 * Without a table the form adds one, otherwise it edits the given one. The section argument is the
 * preset choice for a new table and the present section for an existing one.
 */
export function editTable(shop: ShopController, section: string, table?: DiningTable): Promise<unknown> {
  // A new id is made once per form, not per save, so trying again after a refusal uses the same
  // id.
  const uid = table?.uid ?? diningTables.newId()
  // These values fill the form and are also the base against which the changes are compared when
  // saving.
  const { name = nextTableName(shop.docs.of(diningTables).rows), seats = 4, shape = 'square' } = table ?? {}
  // Seats are kept as text while typing and turned into a number only on saving.
  return openForm({
    title: table ? 'Table edit' : 'Naya table',
    width: 420,
    values: { name, seats: String(seats), section, shape },
    // The section choices come from tableSections, so a table cannot be given a section here that
    // the screen does not list.
    fields: ({ values, set }) => (
      <>
        <TextField label="Table ka naam / number" value={values.name} onChange={(name) => set({ name })} />
        <NumberField label="Seats" value={values.seats} onChange={(seats) => set({ seats })} />
        <Dropdown
          label="Section"
          choices={textChoices(tableSections(shop))}
          value={values.section}
          onChange={(section) => set({ section })}
        />
        <Segmented label="Shape" wide choices={shapes} value={values.shape} onChange={(shape) => set({ shape })} />
      </>
    ),
    save: async (values) => {
      // The limits 1 and 40 are those of the seats field in the table's definition.
      const next = {
        ...values,
        name: values.name.trim(),
        seats: wholeIn(values.seats, 1, 1, 40),
      }
      // A returned text is the message for the user. The check comes after trimming, so a name of
      // spaces alone is turned down too.
      if (!next.name) return 'Naam likhein'
      const calls = restaurantCalls(shop)
      // An edit sends only what differs from the opening values. Renaming a table sends just its
      // name, so its place and a seat count changed elsewhere meanwhile are not overwritten.
      return refusalOf(
        await (table
          ? calls.changeTable(uid, changedValues({ name, seats, section, shape }, next))
          : calls.addTable(uid, next)),
      )
    },
  })
}

async function showTableQr(shop: ShopController, table: DiningTable): Promise<void> {
  // A link without the key would be of no use to a guest, so nothing is shown until it exists.
  // Unlike printTableQrCards, this does not ask for the key to be made.
  if (!restaurantSettingsOf(shop).qrKey)
    return notice('QR key abhi ban rahi hai, Admin se login kar ke dobara try karein', true)
  const link = tableMenuLink(shop, table)
  await openSheet({
    title: `${table.name} - QR menu`,
    width: 440,
    // The warning does not hide the code, which can still be looked at. The link field ignores
    // typing, because its value is fixed and onChange does nothing.
    content: () => (
      <Stack gap={12}>
        {!guestsReachServer(shop) && (
          <InfoBox tone="warning" icon="warning">
            {guestsCannotReach}
          </InfoBox>
        )}
        <Stack align="center" gap={8}>
          <QrCode text={link} size={220} onScreen />
          <Text size="label">Customer scan kar ke menu dekhe aur order bheje</Text>
        </Stack>
        <TextField label="Link" isPrivate lines={3} value={link} onChange={() => undefined} />
      </Stack>
    ),
    // Neither button closes the sheet, so a link can be copied and the card printed one after the
    // other.
    foot: () => (
      <>
        <Button label="Link copy" icon="copy" onPress={() => sendOrCopy('', link, 'Link copy ho gaya')} />
        <Button
          label="Card print"
          icon="printer"
          kind="primary"
          autoFocus
          onPress={() => printTableQrCards(shop, [table])}
        />
      </>
    ),
  })
}

/**
 * Serves both a single table from its sheet and all tables from the screen.
 */
export async function printTableQrCards(shop: ShopController, tables: readonly DiningTable[]): Promise<void> {
  if (tables.length === 0) return notice('Koi table nahi', true)
  const { shopName } = restaurantHead(shop)
  if (!restaurantSettingsOf(shop).qrKey) {
    // The first attempt only creates the key and asks the user to print again; the cards are made
    // on the next press, when the settings hold the key.
    accepted(await restaurantCalls(shop).ensureQrKey(shopName))
    return inform('QR key ban gayi, dobara print dabayein')
  }
  // Only a warning: the cards are printed even if phones cannot open their links yet.
  if (!guestsReachServer(shop)) warn(guestsCannotReach)
  // The links are made here, after the key check, as each of them contains the key.
  await printQrCards(
    shop,
    shopName,
    tables.map((table) => ({ name: table.name, link: tableMenuLink(shop, table) })),
  )
}
