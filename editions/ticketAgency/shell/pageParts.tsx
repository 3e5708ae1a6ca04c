/*
 * Supplies the agency's pages with figure tiles, a sheet of actions, fields for payment mode and
 * party, and a message sheet. Nothing here keeps state between calls: the fields take their value
 * and report changes through onChange, and the sheets hand back promises. Lists may hold false in
 * place of an item, so callers can write conditions inline, and present removes those before
 * anything is drawn.
 */
import { useMemo } from 'react'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { useShop } from '#core/shop/useShop.ts'
import type { Figure } from '#editions/shared/dashboard/DashboardPage.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { namedChoices } from '#kit/fields/namedChoices.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { PartyField } from '#kit/pickers/PartyField.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { paymentModes } from '../ledger/entries.ts'
import { type AgencyParty, isSupplier, parties, partyTypes } from '../parties/party.ts'

// What several of the agency's pages are made of.

const avatarTones = ['kind', 'orange', 'green', 'violet', 'red', 'cyan'] as const

/**
 * The remainder picks the tone, so 8 gives index 2, green, and 6 starts over at the first. The
 * number must be whole and not negative, or there is no tone at that index.
 */
export const avatarTone = (number: number) => avatarTones[number % avatarTones.length]

/**
 * The label is the key of its tile, so the labels within one set must differ.
 */
export function Figures({ tiles }: { tiles: readonly (Figure | false)[] }) {
  return (
    <Grid gap={10}>
      {present(...tiles).map((tile) => (
        <StatTile key={tile.label} {...tile} form="badge" />
      ))}
    </Grid>
  )
}

export type RecordAction = PageAction | false

/** The sheet of what can be done with one record. */
export async function chooseAction(title: string, offered: readonly RecordAction[]): Promise<void> {
  // The label doubles as the key that comes back from the sheet. If two actions shared a label,
  // the first would run for both, so labels must be unique within a list.
  const actions = present(...offered)
  const options = actions.map(({ label, icon, kind }) => ({ key: label, label, icon, danger: kind === 'danger' }))
  const chosen = await chooseOption({ title, options })
  // Closing the sheet without a choice matches no label, and nothing runs. Otherwise the promise
  // waits for the action, and a failure in it reaches the caller.
  await actions.find(({ label }) => label === chosen)?.run()
}

/**
 * The button shows only an icon, so the record's name in the label tells one row's button from the
 * next.
 */
export const MoreButton = ({ name, onPress }: { name: string; onPress: () => unknown }) => (
  <Button size="small" kind="quiet" icon="dots" iconOnly label={`Actions: ${name}`} onPress={onPress} />
)

interface ChoiceProps {
  label: string
  value: string
  onChange: (value: string) => void
}

export const ModeField = (props: ChoiceProps) => <Dropdown {...props} choices={namedChoices(paymentModes)} />

interface PartyProps extends ChoiceProps {
  /** only those who sell to the agency, or all with buyers or suppliers first */
  offers: 'suppliers' | 'buyersFirst' | 'suppliersFirst'
  required?: boolean
  placeholder?: string
  autoFocus?: boolean
}

export function AgencyPartyField({ offers, ...field }: PartyProps) {
  const all = useShop((shop) => shop.docs.of(parties))
  // Parties that pass isFirst lead and the rest follow, so nobody is listed twice. With
  // `suppliers` the rest shrinks to the party already chosen: if the field holds a customer, he
  // still appears after the suppliers, and his name can be shown.
  const offered = useMemo(() => {
    const isFirst = (party: AgencyParty) => (offers === 'buyersFirst' ? party.type !== 'supplier' : isSupplier(party))
    const others = all.rows.filter((party) => !isFirst(party) && (offers !== 'suppliers' || party.uid === field.value))
    // The trim removes the space left behind when a party has no code.
    return [...all.rows.filter(isFirst), ...others].map(({ uid, name, phone, type, code }) => ({
      id: uid,
      name,
      phone,
      detail: `${partyTypes[type].label} ${code}`.trim(),
    }))
  }, [all, offers, field.value])
  return (
    <PartyField
      {...field}
      parties={offered}
      hint={`${field.label} — ${say('name, code or phone', 'naam, code ya phone')}`}
      none={say('No party found', 'Koi party nahi mili')}
    />
  )
}

/** A message with one button. */
export const tell = ({ title, text }: { title: string; text: string }): Promise<void> =>
  openSheet({
    title,
    content: () => <Text>{text}</Text>,
    foot: (close) => <Button kind="primary" autoFocus label={say('OK', 'Theek hai')} onPress={() => close()} />,
  })
