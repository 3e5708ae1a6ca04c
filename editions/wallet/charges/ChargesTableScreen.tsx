/*
 * Edits the charges table as a draft laid over the stored one. The cards, slabs and number fields
 * hold no plan of their own: each edit goes up through onChange as a whole new plan, which
 * replaces that kind's plan in the draft and comes back down as props. Saving writes the draft's
 * fields and then empties it, so the stored table shows again. The sample amount is priced with
 * the draft, so a change can be judged before it is saved.
 */
import { useState } from 'react'
import { refusalOf } from '#core/database/refusal.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import {
  type ChargePlan,
  type ChargesTable,
  chargesFor,
  chargesTables,
  defaultChargePlan,
  describeChargePlan,
  nextSlab,
} from '#editions/shared/wallet/chargesTable.ts'
import { labelWalletTxType, type MoneyKind, moneyKinds, walletTxIcon } from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import type { TextFieldProps } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { moneyIn, numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { currentTheme } from '#kit/theme/currentTheme.ts'
import { Text } from '#kit/typography/Text.tsx'
import { chargesTable } from '../book/shopWallet.ts'

/**
 * The mode decides which number fields a card shows; cost and commission stay in every mode, also
 * when the customer pays nothing.
 */
const modes: { value: ChargePlan['mode']; label: string }[] = [
  { value: 'none', label: 'Free' },
  { value: 'slab', label: 'Slab' },
  { value: 'per1000', label: 'Per 1000' },
  { value: 'fixed', label: 'Fixed' },
]

/**
 * "as const" keeps the keys literal, so that table[key] is known to be a switch's value; with
 * plain strings it would not type-check.
 */
const switches = [
  ['cnicRequired', 'CNIC zaroori', 'Sale, buy, transfer aur bill mein customer ka CNIC'],
  ['lockClosedDays', 'Band din lock', 'Closing ke baad us din ki entries edit / delete nahi hongi'],
  ['warnLowBalance', 'Balance minus hone par poochein', 'Account ya galle mein paise kam hon to save se pehle warning'],
  ['tidRequired', 'TID zaroori', 'Sale, buy, transfer aur bill TID ke baghair save nahi honge'],
  [
    'customerBankDetails',
    'Customer ka bank / account',
    'Form mein customer ka wallet ya bank, account number aur title',
  ],
] as const

/** The shop's price list and the switches of its forms. Nothing is stored before Save. */
export function ChargesTableScreen() {
  const shop = useShopController()
  const stored = useShop(chargesTable)
  // Holds only the fields touched here. The others keep coming from the stored table and are not
  // sent when saving.
  const [changes, setChanges] = useState<Partial<ChargesTable>>({})
  const [sample, setSample] = useState('5000')
  const table = { ...stored, ...changes }
  // Looks at which fields were touched, not at their values: a switch turned on and off again
  // still counts as a change.
  const isChanged = Object.keys(changes).length > 0
  // Builds on the state before it, so two changes made before the next render are both kept.
  const change = (more: Partial<ChargesTable>) => setChanges((before) => ({ ...before, ...more }))

  async function save() {
    const refused = refusalOf(await shop.db.upsertDoc(chargesTables.write({ ...changes, kind: 'meta' })))
    // A refused write returns here with the draft untouched, so nothing typed is lost and it can
    // be saved again.
    if (refused) return refused
    setChanges({})
    notice('Charges table save ho gaya')
  }
  // Puts the default plan of each money kind into the draft, over any edits of those plans. The
  // switches stay as they are, and the defaults still have to be saved.
  async function reset() {
    const text = 'Sab types ke charges shuru wale table par aa jayenge.'
    if (await confirm({ title: 'Default charges?', text, yes: 'Haan' }))
      change(Object.fromEntries(moneyKinds.map((kind) => [kind, defaultChargePlan(kind)])))
  }
  return (
    <FormPage
      title="Charges Table"
      subtitle="Har nayi entry ke charges yahan se khud lagte hain"
      actions={[{ label: 'Default charges', icon: 'restore', run: reset }]}
      isChanged={isChanged}
      canSave={isChanged}
      saveLabel={isChanged ? 'Save karein' : 'Saved'}
      save={save}
    >
      <Stack>
        <Grid columns={[1, 3]}>
          <NumberField label="Misaal ki raqam" value={sample} onChange={setSample} />
        </Grid>
        <Grid columns={[1, 3]}>
          {moneyKinds.map((kind) => (
            <PlanCard
              key={kind}
              kind={kind}
              plan={table[kind]}
              sample={moneyIn(sample)}
              onChange={(plan) => change({ [kind]: plan })}
            />
          ))}
          <SectionCard title="Qaide" icon="settings">
            {switches.map(([key, label, detail]) => (
              <Switch
                key={key}
                label={label}
                detail={detail}
                on={table[key]}
                onChange={(on) => change({ [key]: on })}
              />
            ))}
          </SectionCard>
        </Grid>
      </Stack>
    </FormPage>
  )
}

interface PlanProps {
  plan: ChargePlan
  onChange: (plan: ChargePlan) => void
}

/**
 * A change of mode copies the rest of the plan, so the slabs and fees of the mode that was left
 * are still there when it is chosen again.
 */
function PlanCard({ kind, sample, plan, onChange }: PlanProps & { kind: MoneyKind; sample: number }) {
  // Leaves out the mode and the slabs, which are not single numbers and have controls of their
  // own.
  const field = (key: Exclude<keyof ChargePlan, 'mode' | 'slabs'>, label: string) => (
    <PlanNumber label={label} value={plan[key]} onChange={(value) => onChange({ ...plan, [key]: value })} />
  )
  return (
    <SectionCard
      title={labelWalletTxType(kind)}
      icon={walletTxIcon(kind)}
      subtitle={describeChargePlan(plan, currentTheme().currency.trim())}
    >
      <Stack gap={8}>
        <Text size="heading" tone="success">{`${money(sample)} = ${money(chargesFor(plan, sample))}`}</Text>
        <Segmented
          wide
          label="Charges ka tareeqa"
          choices={modes}
          value={plan.mode}
          onChange={(mode) => onChange({ ...plan, mode })}
        />
        {plan.mode === 'slab' && <Slabs plan={plan} onChange={onChange} />}
        {plan.mode === 'slab' && field('abovePer1000', 'Aakhri slab se upar: har Rs 1000 par')}
        {plan.mode === 'fixed' && field('fixed', 'Har transaction ki fee')}
        <Grid columns={[2, 2]} gap={8}>
          {plan.mode === 'per1000' && field('per1000', 'Har Rs 1000 par')}
          {plan.mode === 'per1000' && field('min', 'Kam az kam')}
          {field('costPer1000', 'Aap ki laagat (har 1000)')}
          {field('commissionPct', 'Company commission %')}
        </Grid>
      </Stack>
    </SectionCard>
  )
}

function Slabs({ plan, onChange }: PlanProps) {
  const { slabs } = plan
  // The slabs may belong to the stored table, so they are never changed in place: with, toSpliced
  // and the spread all give a new array.
  const set = (slabs: ChargePlan['slabs']) => onChange({ ...plan, slabs })
  // Slabs have no id, so the index is the key. After a row is deleted, the next one takes over its
  // fields together with the text typed there; PlanNumber shows that text only if it still means
  // the new row's number.
  return (
    <>
      {slabs.map(([upTo, fee], index) => (
        <Grid key={index} columns={[2, 2]} gap={8}>
          <PlanNumber
            label="Raqam tak"
            hideLabel={index > 0}
            value={upTo}
            onChange={(upTo) => set(slabs.with(index, [upTo, fee]))}
          />
          <PlanNumber
            label="Charges"
            hideLabel={index > 0}
            value={fee}
            onChange={(fee) => set(slabs.with(index, [upTo, fee]))}
            suffix={<FieldButton icon="delete" label="Hatayein" onPress={() => set(slabs.toSpliced(index, 1))} />}
          />
        </Grid>
      ))}
      <Button
        size="small"
        icon="add"
        enter="skip"
        label="Slab add karein"
        onPress={() => set([...slabs, nextSlab(slabs)])}
      />
    </>
  )
}

interface NumberProps extends Pick<TextFieldProps, 'label' | 'hideLabel' | 'suffix'> {
  value: number
  onChange: (value: number) => void
}

/** Keeps a text such as "2." while it is being typed, and follows the plan when that changes in another way. */
function PlanNumber({ value, onChange, ...field }: NumberProps) {
  // The last text typed in this field. After "2." the plan holds 2 and the text still reads as 2,
  // so the point stays; if the default charges then make it 20, the two differ and 20 is shown.
  const [typed, setTyped] = useState('')
  return (
    <NumberField
      {...field}
      size="small"
      prefix={field.label.includes('%') ? undefined : currentTheme().currency.trim()}
      value={numberIn(typed) === value ? typed : numberFieldText(value)}
      onChange={(text) => {
        // The text has to be kept along with the number it gives: without it the field would fall
        // back to the formatted number at each key and the point would vanish.
        setTyped(text)
        onChange(numberIn(text))
      }}
    />
  )
}
