/*
 * Shows the button in its kinds, states and sizes. The same list of kinds is drawn three times, as
 * pressable, disabled and busy, so that a kind added to it appears in all three rows. Single
 * buttons with icons, sizes and shapes follow, and the two header kinds stand apart on the
 * gradient of the business kind.
 */
import { Button, type ButtonKind } from '../../buttons/Button.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { Card } from '../../surfaces/Card.tsx'

export const title = 'Button'
export const group = 'Buttons'

/**
 * The kind serves as the React key within a row, so each may stand here once. The two header kinds
 * are left out, since they are shown on the gradient below.
 */
const kinds: [ButtonKind, string][] = [
  ['primary', 'Save'],
  ['plain', 'Print'],
  ['accent', 'Quotation'],
  ['send', 'Bhejein'],
  ['danger', 'Delete'],
  ['danger-solid', 'Clear'],
  ['quiet', 'Cancel'],
  ['link', 'Sab bills'],
]
/**
 * A promise that never settles. The button "Runs for ever" returns it from onPress, so its action
 * has no end; the other handlers return nothing.
 */
const never = new Promise(() => {})

export function Sample() {
  return (
    <Card>
      <Stack>
        <Stack row wrap>
          {kinds.map(([kind, label]) => (
            <Button key={kind} kind={kind} label={label} onPress={() => {}} />
          ))}
        </Stack>
        <Stack row wrap>
          {kinds.map(([kind, label]) => (
            <Button key={kind} kind={kind} label={label} disabled />
          ))}
        </Stack>
        <Stack row wrap>
          {kinds.map(([kind, label]) => (
            <Button key={kind} kind={kind} label={label} busy />
          ))}
        </Stack>
        <Stack row wrap>
          <Button kind="primary" icon="add" label="Naya Bill" size="small" />
          <Button kind="primary" icon="add" label="Naya Bill" />
          <Button kind="primary" label="Confirm Sale" size="main" />
          <Button kind="primary" label="CheckOut" size="checkout" />
          <Button icon="edit" label="Edit" size="small" />
          <Button icon="delete" kind="danger" label="Delete" size="small" iconOnly />
          <Button icon="call" label="Call" iconOnly />
          <Button icon="whatsapp" kind="send" label="WhatsApp" iconOnly />
          <Button icon="printer" label="Print" shrinks pill />
          <Button icon="refresh" label="Runs for ever" onPress={() => never} />
        </Stack>
        <div style={{ padding: 12, borderRadius: 14, background: 'var(--kind-gradient)' }}>
          <Stack row>
            <Button kind="header-primary" icon="add" label="Nayi Sale" />
            <Button kind="header-ghost" icon="excel" label="Excel" />
          </Stack>
        </div>
      </Stack>
    </Card>
  )
}
