import { useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { dotted, sameName } from '#core/formats/texts.ts'
import { halfRupee, showsAsZero } from '#core/formats/tolerances.ts'
import { Button } from '../buttons/Button.tsx'
import { TextField } from '../fields/TextField.tsx'
import { matchesSearch } from '../formats/matchesSearch.ts'
import { Avatar } from '../pictures/Avatar.tsx'
import { Text } from '../typography/Text.tsx'
import { TwoLineText } from '../typography/TwoLineText.tsx'
import css from './pickParty.module.css'
import { pickRecord } from './pickRecord.tsx'

/** A customer, supplier or agent as the picker shows him. */
export interface Party {
  id: string
  name: string
  phone?: string
  /** his kind or code; searched too */
  detail?: string
  /** the heading over the parties that share it; hand them in by group */
  group?: string
  /** what he owes; without it the row ends with his name */
  balance?: number
}

export interface PartyChoice {
  title: string
  hint?: string
  parties: readonly Party[]
  none?: string
  /** lists every match instead of the first few, and says under them how many there are */
  countText?: (count: number) => string
  /** stores a new party by the typed name; without it only known ones can be chosen */
  create?: (name: string, phone: string) => Promise<Party>
}

/** Lets the user find a party by name or phone, or add one; undefined if cancelled. */
export async function pickParty({ create, parties, countText, ...choice }: PartyChoice): Promise<Party | undefined> {
  const party = await pickRecord<Party>({
    hint: 'Customer ka naam ya phone',
    none: 'Koi nahi mila',
    ...choice,
    records: parties,
    opensKhata: create !== undefined,
    limit: countText && parties.length,
    recordKey: (party) => party.id,
    texts: searchedTexts,
    heading: (party) => party.group,
    row: (party) => (
      <>
        <Avatar name={party.name} />
        <TwoLineText title={party.name} sub={dotted(party.detail, party.phone)} wrapsSub />
        {party.balance !== undefined && <Balance amount={party.balance} />}
      </>
    ),
    more: (text, close) =>
      create && text && !parties.some((party) => sameName(party.name, text)) ? (
        <NewParty name={text} create={async (phone) => close(await create(text, phone))} />
      ) : (
        countText && (
          <Text size="small" tone="muted" align="center">
            {countText(countMatches(parties, text))}
          </Text>
        )
      ),
  })
  return party ?? undefined
}

const searchedTexts = (party: Party) => [party.name, party.phone, [party.detail]]

function countMatches(parties: readonly Party[], text: string): number {
  const matches = matchesSearch(text)
  return parties.filter((party) => matches(...searchedTexts(party))).length
}

function Balance({ amount }: { amount: number }) {
  const settled = showsAsZero(amount)
  return (
    <Text size="lineTotal" tone={amount > halfRupee ? 'danger' : 'success'}>
      {settled ? '0' : amountText(amount)}
    </Text>
  )
}

/** Nobody is called by a number: a barcode scanned into the search, with its Enter, must not become a customer. */
const hasLetter = (text: string) => /\p{L}/u.test(text)

function NewParty({ name, create }: { name: string; create: (phone: string) => Promise<void> }) {
  const [phone, setPhone] = useState('')
  return (
    <div className={css.new}>
      <TextField
        label="Phone (optional)"
        hideLabel
        hint="Phone (optional)"
        keys="tel"
        value={phone}
        onChange={setPhone}
      />
      <Button
        label={`Naya: ${name}`}
        icon="add"
        kind="primary"
        enter={hasLetter(name) ? 'save' : 'skip'}
        onPress={() => create(phone.trim())}
      />
    </div>
  )
}
