/*
 * Lays out the restaurant's settings page: identity, modules and billing, with printers, security
 * and backup beside them. The screen makes one rows object from the settings and their save call
 * and hands it to the sections, which build their toggles, fields and choices from it. Some things
 * go other ways: printer choices through savePrinterChoices, the QR key through its own call, and
 * the admin PIN through its own dialog. The sample and test buttons show slips filled from made-up
 * or current values.
 */
import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { restoreBackupFile, saveBackupFile } from '#editions/shared/backup/editionBackup.tsx'
import { AccountSection, AppSection, SettingsPage } from '#editions/shared/settings/SettingsPage.tsx'
import { editSettings, type SettingRows, useSettingRows } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { pickPhoto } from '#kit/files/pickPhoto.ts'
import { money } from '#kit/formats/money.ts'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { SettingsRow } from '#shell/settings/SettingsRow.tsx'
import { SettingsControl, SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { restaurantCalls } from '../calls.ts'
import { kitchenTickets } from '../kitchen/ticket.ts'
import { sections } from '../menu.ts'
import { restaurantOrders } from '../orders/order.ts'
import { type PrintKind, printerChoices, savePrinterChoices } from '../papers/routePrint.ts'
import { showBillPrintChooser, showKotPrintChooser, showTextSlip } from '../papers/slipChoosers.tsx'
import { testPrintText } from '../papers/slipTexts.ts'
import { changeAdminPin } from '../staff/changeAdminPin.tsx'
import { tableMenuLink } from '../tables/menuLink.ts'
import { restaurantBackup } from './backup.ts'
import { type RestaurantSettings, restaurantHead, restaurantSettings } from './settings.ts'

/**
 * Passed down from the screen, so the sections read the same settings and save through the same
 * call.
 */
type Rows = { rows: SettingRows<RestaurantSettings> }

export function RestaurantSettingsScreen() {
  const shop = useShopController()
  // rows carries the current values as rows.settings along with the row builders and save. A save
  // takes just the changed keys, as the logo row shows by sending nothing but logo.
  const rows = useSettingRows(restaurantSettings, restaurantCalls(shop).saveRestaurantSettings)
  // Needed only for the texts beside the billing rows; the fields themselves are named by their
  // keys.
  const { taxPct, deliveryCharge, overdueMin } = rows.settings
  // The first argument of each toggle is the key of the setting it switches. For qrOrders,
  // inventory and purchasing these are the same keys that ModuleOff reads and can switch on.
  return (
    <SettingsPage
      beside={
        <>
          <PrinterSection rows={rows} />
          <SecuritySection rows={rows} />
          <SettingsSection title="Backup & Restore">
            <SettingsRow
              icon="backup"
              title="Backup file"
              detail="Menu, orders, staff aur kharchay ek file mein"
              onOpen={() => saveBackupFile(shop, restaurantBackup)}
            />
            <SettingsRow
              icon="restore"
              title="Restore"
              detail="Backup file se data wapas layein"
              onOpen={() => restoreBackupFile(shop, restaurantBackup)}
            />
          </SettingsSection>
          <AppSection hasOwnPrinter />
        </>
      }
    >
      <IdentitySection rows={rows} />
      <SettingsSection title="Modules">
        {rows.toggle('kitchen', {
          icon: 'kitchen',
          title: 'Kitchen Display (KDS)',
          detail: 'KOT kitchen screen par jaye',
        })}
        {rows.toggle('qrOrders', { icon: 'qr', title: 'QR table orders', detail: 'Customer table QR se order bheje' })}
        {rows.toggle('riders', { icon: 'rider', title: 'Riders / Delivery', detail: 'Rider app aur GPS map' })}
        {rows.toggle('inventory', {
          icon: 'stocks',
          title: 'Inventory',
          detail: 'Stock aur recipe se katoti (default band)',
        })}
        {rows.toggle('purchasing', {
          icon: 'purchase',
          title: 'Purchasing',
          detail: 'Supplier purchases (default band)',
        })}
        {rows.toggle('readySound', {
          icon: 'sound',
          title: 'Ready sound',
          detail: 'Khana ready ho to counter par awaz',
        })}
      </SettingsSection>
      <SettingsSection title="Billing">
        {rows.field('taxPct', { icon: 'tax', title: 'Tax', value: `${taxPct} %` }, { label: 'Tax (%)', most: 100 })}
        {rows.field(
          'deliveryCharge',
          { icon: 'delivery', title: 'Delivery charges', value: money(deliveryCharge) },
          { label: 'Delivery charges (Rs)' },
        )}
        {rows.field(
          'overdueMin',
          { icon: 'clock', title: 'Kitchen late alert', value: `${overdueMin} min` },
          { label: 'Kitchen late alert (min)' },
        )}
      </SettingsSection>
      <AccountSection />
    </SettingsPage>
  )
}

/**
 * Works with two sources: restaurantHead gives the name, address, phone and logo to display, while
 * settings holds what is stored here. The row that removes the logo looks at settings.logo, so it
 * appears only when there is a stored one to remove.
 */
function IdentitySection({ rows }: Rows) {
  const shop = useShopController()
  const { settings } = rows
  const { shopName, address, phone, logo } = restaurantHead(shop)
  // When no photo comes back nothing is saved, and the present logo stays.
  const pickLogo = async () => {
    const photo = await pickPhoto({ side: 320, quality: 85 })
    if (photo) await rows.save({ logo: photo.url })
  }
  // Opens with the values shown on the page, those of restaurantHead, and gives the name the key
  // shop, which is its key in the settings.
  const editIdentity = () =>
    editSettings({
      title: 'Restaurant ki pehchan',
      fields: [
        { key: 'shop', label: 'Restaurant ka naam' },
        { key: 'address', label: 'Address' },
        { key: 'phone', label: 'Phone' },
      ],
      settings: { shop: shopName, address, phone },
      // An emptied name is left out of the save, so the stored one stays; address and phone may be
      // emptied. { shop: '', address: 'A', phone: 'B' } is saved as { address: 'A', phone: 'B' }.
      save: ({ shop: name, ...others }) => rows.save({ ...others, ...(name && { shop: name }) }),
    })
  // The name decides: a password without a network name still reads as no WiFi. A name without a
  // password is shown with words saying so.
  const wifi = settings.wifiName
    ? `${settings.wifiName}  •  ${settings.wifiPass || 'bina password'}`
    : 'Nahi (bill par WiFi box nahi aaye ga)'
  return (
    <SettingsSection title="Restaurant ki pehchan (Bill / KOT par)">
      <SettingsRow
        picture={<ShopLogo logo={logo} kind="dinaro" size={44} />}
        title={logo ? 'Logo badlein' : 'Logo lagayein'}
        detail={
          logo ? 'Bill, KOT, WhatsApp aur A4 par chhapta hai' : 'Abhi logo nahi - bill par Dinaro icon chhapta hai'
        }
        onOpen={pickLogo}
      />
      {settings.logo && (
        <SettingsRow icon="delete" title="Logo hatayein" danger onOpen={() => rows.save({ logo: '' })} />
      )}
      <SettingsRow icon="store" title={shopName} detail={dotted(address, phone)} onOpen={editIdentity} />
      {rows.field(
        'tagline',
        { icon: 'text', title: 'Tagline (naam ke neeche)', detail: settings.tagline },
        { help: 'Desi • BBQ • Fast Food' },
      )}
      {rows.field('ntn', { icon: 'tax', title: 'NTN / Tax number', detail: settings.ntn }, { help: '1234567-8' })}
      {rows.field(
        'social',
        { icon: 'social', title: 'Facebook / Instagram', detail: settings.social },
        { help: '@myrestaurant' },
      )}
      {rows.fields({ icon: 'wifi', title: 'Guest WiFi', detail: wifi }, [
        { key: 'wifiName', label: 'WiFi ka naam' },
        { key: 'wifiPass', label: 'WiFi password' },
      ])}
      {rows.toggle('designPrint', {
        icon: 'design',
        title: 'Design wali print',
        detail: 'Logo, bara KOT, QR aur barcode ke sath (band = sirf text)',
      })}
      <SettingsControl>
        <Stack row gap={8}>
          <Button
            label="Sample bill"
            icon="sales_list"
            size="small"
            onPress={() =>
              showBillPrintChooser(
                shop,
                sample(restaurantOrders, { status: 'paid', payMethod: 'Cash', taxPct: settings.taxPct }),
              )
            }
          />
          <Button
            label="Sample KOT"
            icon="kitchen"
            size="small"
            onPress={() => showKotPrintChooser(shop, [sample(kitchenTickets, { place: 'T-05' })])}
          />
        </Stack>
      </SettingsControl>
    </SettingsSection>
  )
}

/**
 * Makes a document for a trial print under the fixed id 'sample'; nothing here writes it to the
 * shop. It serves orders and kitchen tickets alike, so the caller adds what its own family needs,
 * such as payment details for a bill or the place for a ticket.
 */
function sample<V>(family: DocFamily<V>, values: Partial<V>): Doc<V> {
  // The two lines are filled in differently on purpose of the trial: one has a note, the other
  // does not, so the slip shows both forms.
  const lines = [
    { id: '1', n: 'Chicken Karahi', s: 'Half', p: 1400, note: 'Kam mirch' },
    { id: '2', n: 'Garlic Naan', p: 120, q: 4, st: 'Tandoor' },
  ]
  // values comes last, so a caller can replace any of the defaults, the lines included.
  return family.make({ no: 101, tableName: 'T-05', by: 'Admin', createdAt: Date.now(), lines, ...values }, 'sample')
}

/**
 * Nine widths in steps of 5: step 0 gives 50 mm, step 6 gives 80 mm and step 8 gives 90 mm.
 */
const paperWidths = Array.from({ length: 9 }, (_, step) => ({ value: 50 + 5 * step, label: `${50 + 5 * step} mm` }))

/**
 * Mixes two stores: paper width, automatic printing and the footer are restaurant settings and go
 * through rows, while the printers and the PC switch are read with printerChoices and written with
 * savePrinterChoices.
 */
function PrinterSection({ rows }: Rows) {
  const shop = useShopController()
  // The choice is kept as text, with '1' for on. The switch below turns its boolean back into that
  // form when it saves.
  const viaPc = useShop(() => printerChoices(shop).viaPc === '1')
  // The title serves twice, on the row and as the heading of the dialog it opens. kind decides
  // which pair of stored fields choosePrinter resets.
  const printerRow = (kind: PrintKind, title: string, detail: string) => (
    <SettingsRow icon="printer" title={title} detail={detail} onOpen={() => choosePrinter(shop, kind, title)} />
  )
  return (
    <SettingsSection title="Printer">
      {rows.choice(
        'paperMm',
        { icon: 'roll', title: 'Paper width', value: `${rows.settings.paperMm} mm` },
        paperWidths,
      )}
      {rows.toggle('autoPrintKot', {
        icon: 'kitchen',
        title: 'KOT auto print',
        detail: 'Order bhejte hi kitchen slip print',
      })}
      {rows.toggle('autoPrintBill', {
        icon: 'sales_list',
        title: 'Bill auto print',
        detail: 'Payment par bill khud print ho',
      })}
      {rows.field('billFooter', { icon: 'note', title: 'Bill footer', detail: rows.settings.billFooter })}
      {printerRow('kot', 'KOT printer (kitchen)', 'KOT seedha is printer par')}
      {printerRow('bill', 'Bill printer (cashier)', 'Bill / receipt is printer par')}
      <SettingsControl>
        <Switch
          label="PC printer se print"
          detail="Slip pehle Main device ko jati hai. Woh print na kare to isi device se print hoti hai."
          on={viaPc}
          onChange={(on) => savePrinterChoices(shop, { viaPc: on ? '1' : '' })}
        />
      </SettingsControl>
      <SettingsRow
        icon="printer"
        title="Test print"
        onOpen={() => showTextSlip(shop, 'Test print', testPrintText(shop))}
      />
    </SettingsSection>
  )
}

/** A browser names no printers, so its own dialog is the only choice. */
async function choosePrinter(shop: ShopController, kind: PrintKind, title: string): Promise<void> {
  // Gives the key of the chosen option, or nothing when the dialog is closed without a choice.
  const chosen = await chooseOption({
    title,
    subtitle: 'Browser mein printer ka naam nahi milta - print par browser ka print box khule ga.',
    options: [{ key: 'system', label: 'System print dialog', icon: 'check' }],
  })
  // Choosing the system dialog means naming no printer, so both fields of the kind are emptied:
  // for kot these are kot and kotName. Closing the dialog leaves the stored choice as it was.
  if (chosen) await savePrinterChoices(shop, { [kind]: '', [`${kind}Name`]: '' })
}

/**
 * Takes only the settings out of rows, since nothing here is saved through them. For the PIN the
 * row says whether one is set and does not show it.
 */
function SecuritySection({ rows: { settings } }: Rows) {
  const shop = useShopController()
  // Serves for the first key as well as for a new one. The question comes only when a key exists,
  // because replacing it makes the printed table cards stop working; a first key has no cards to
  // spoil and is made at once.
  const renew = async () => {
    const text = 'Purane sab table QR cards kaam karna band kar dein ge. Naye print karne hon ge.'
    if (
      settings.qrKey &&
      !(await confirm({ title: 'Nayi QR key?', text, no: 'Cancel', yes: 'Nayi key', danger: true }))
    )
      return
    // The new key is not taken from the answer. The row reads settings.qrKey and tableMenuLink, so
    // it shows the new link once the settings have changed.
    accepted(await restaurantCalls(shop).renewQrKey())
  }
  return (
    <SettingsSection title="Security & QR">
      <SettingsRow
        icon="lock"
        title="Admin PIN"
        detail={settings.adminPin ? 'Set hai' : 'Set nahi (delete / discount par PIN mangay ga)'}
        onOpen={() => changeAdminPin(shop)}
      />
      <SettingsRow
        icon="qr"
        title="QR key"
        detail={settings.qrKey ? tableMenuLink(shop) : 'QR key nahi bani'}
        value={settings.qrKey ? 'Badlein' : 'Banayein'}
        onOpen={renew}
      />
      <SettingsRow
        icon="staff"
        title="Users & Roles"
        detail="Cashier, kitchen aur rider ke PIN"
        onOpen={() => openEntry(sections.users)}
      />
    </SettingsSection>
  )
}
