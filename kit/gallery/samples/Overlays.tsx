/*
 * Gives one button to each way of opening something over the app: dialogs, a form, a page,
 * notices, animations, the camera and the shortcuts page. A table pairs each label with a
 * function, and a press runs that function. The longer openers are defined above the table, and
 * the supplier form is reached both from its own button and from the floating action of the sample
 * page.
 */
import { Button } from '../../buttons/Button.tsx'
import { showFeedbackAnimation } from '../../feedback/showFeedbackAnimation.ts'
import { NumberField } from '../../fields/NumberField.tsx'
import { TextField } from '../../fields/TextField.tsx'
import { cameraScan } from '../../files/cameraScan.tsx'
import { openPage } from '../../frame/openPage.ts'
import { Page } from '../../frame/Page.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { askText } from '../../overlays/askText.tsx'
import { chooseOption } from '../../overlays/chooseOption.tsx'
import { confirm } from '../../overlays/confirm.tsx'
import { notice } from '../../overlays/notice.ts'
import { openForm } from '../../overlays/openForm.tsx'
import { openShortcutPage } from '../../shortcuts/ShortcutCustomiser.tsx'
import { Card } from '../../surfaces/Card.tsx'

export const title = 'AppFrame, Page and overlays'
export const group = 'Frame'

const clearCart = { title: 'Clear cart?', text: 'Cart ki saari items hat jayengi.', yes: 'Clear', danger: true }

/**
 * The options of the chooser. Detail and danger are set on single entries, so plain, detailed and
 * dangerous options can be compared in one dialog.
 */
const billActions = {
  title: 'A1B-00418',
  options: [
    { key: 'print', label: 'Print', icon: 'printer' },
    { key: 'wa', label: 'WhatsApp', icon: 'whatsapp', detail: '0300-0001234' },
    { key: 'delete', label: 'Delete', icon: 'delete', danger: true },
  ],
}

/**
 * Used as a button handler in two places, so it takes no arguments and returns what openForm
 * returns.
 */
function openSupplierForm() {
  return openForm({
    title: 'Naya Supplier',
    subtitle: 'Maal dene wale ka khata',
    icon: 'suppliers',
    values: { name: '', phone: '', due: '' },
    // The form holds the values; each field reads its own and passes back a patch with just the
    // key it edits.
    fields: ({ values, set }) => (
      <>
        <TextField label="Name" required value={values.name} onChange={(name) => set({ name })} />
        <TextField label="Phone" keys="tel" value={values.phone} onChange={(phone) => set({ phone })} />
        <NumberField label="Purana baqi" value={values.due} onChange={(due) => set({ due })} />
      </>
    ),
    // A returned text is the reason for not saving, and undefined means success. The name is
    // trimmed first, so one made of spaces gets the message as well.
    save: async ({ name }) => (name.trim() ? undefined : 'Name likhein'),
    saved: 'Supplier saved',
  })
}

/**
 * The element is built on each call. Every header action uses its icon key as its label and as the
 * notice it shows, so the notice tells which one was pressed.
 */
const openSamplePage = () =>
  openPage(
    <Page
      title="Customers"
      subtitle="23 customers • Rs 86,240 lena"
      actions={['excel', 'pdf', 'message'].map((icon) => ({ label: icon, icon, run: () => notice(icon) }))}
      floating={{ label: 'Naya Customer', icon: 'add', run: openSupplierForm }}
    >
      <Card>Haji Saleem</Card>
    </Page>,
  )

/**
 * Calls with arguments are wrapped in arrow functions, since otherwise they would run while the
 * module loads. The unknown return type lets plain and async openers share the table. Labels
 * double as React keys and have to be unique. The camera entry waits for the scan and shows its
 * result, or "Band" when that is null or undefined.
 */
const openers: [string, () => unknown][] = [
  ['confirm', () => confirm(clearCart)],
  ['askText', () => askText({ title: 'Rack ka naam' })],
  ['chooseOption', () => chooseOption(billActions)],
  ['openForm', openSupplierForm],
  ['openPage', openSamplePage],
  ['notice', () => notice('Logged in successfully!')],
  ['error notice', () => notice('Cheeni: only 3 kg in stock', true)],
  ['card', () => showFeedbackAnimation({ kind: 'paymentDone', title: 'Payment Done!', detail: 'Rs 10,105' })],
  ['toast', () => showFeedbackAnimation({ kind: 'saved', title: 'Customer saved' })],
  ['cameraScan', async () => notice((await cameraScan()) ?? 'Band', true)],
  ['shortcuts', openShortcutPage],
]

export function Sample() {
  return (
    <Stack row wrap>
      {openers.map(([label, open]) => (
        <Button key={label} label={label} onPress={() => void open()} />
      ))}
    </Stack>
  )
}
