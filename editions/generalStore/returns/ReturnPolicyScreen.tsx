import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import { sameName } from '#core/formats/texts.ts'
import { policyLines, type ReturnPolicy, returnPolicies, returnPolicyUid } from '#core/sales/returns/returnPolicy.ts'
import { returnPolicyOf } from '#core/shop/shopOptions.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup, Chips } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { AddField } from '#kit/fields/AddField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'

interface Values extends ReturnPolicy {
  /** typed, and not added yet */
  newCategory: string
}

function withNewCategory({ categories, newCategory }: Values): string[] {
  const isNew = newCategory.trim() && !categories.some((known) => sameName(known, newCategory))
  return isNew ? [...categories, newCategory.trim()] : categories
}

/** The shop's rules for goods that come back, and its garment categories. */
export function ReturnPolicyScreen() {
  const shop = useShopController()
  const { close } = usePage()
  const [opened] = useState<Values>(() => ({ ...returnPolicyOf(shop), newCategory: '' }))
  const [values, setValues] = useState(opened)
  const form: FormState<Values> = { values, set: (change) => setValues((old) => ({ ...old, ...change })) }

  async function save(): Promise<undefined> {
    const { returnDays, noReturnOnSale, cashRefund, needTag, extraLine } = values
    const policy = { returnDays, noReturnOnSale, cashRefund, needTag, extraLine, categories: withNewCategory(values) }
    accepted(await shop.db.upsertDoc(returnPolicies.write(changedValues(opened, policy), returnPolicyUid)))
    close()
    notice('Policy save ho gayi')
  }
  return (
    <FormPage title="Return Policy" isChanged={values !== opened} saveLabel="Policy save karein" save={save}>
      <Panes stackBelow={860} gap={14}>
        <Stack>
          <Rules {...form} />
        </Stack>
        <Stack>
          <SectionCard title="Bill par yeh chhapega" icon="sales_list">
            {policyLines(values).map((line, place) => (
              <Text key={place}>- {line}</Text>
            ))}
          </SectionCard>
          <Categories {...form} />
        </Stack>
      </Panes>
    </FormPage>
  )
}

function Rules({ values, set }: FormState<Values>) {
  const days = [...new Set([3, 7, 15, 30, values.returnDays, 0])]
  return (
    <SectionCard title="Exchange kitne din tak?">
      <Stack>
        <Chips
          label="Exchange ke din"
          choices={days.map((value) => ({ value, label: value > 0 ? `${value} din` : 'Koi hadd nahi' }))}
          value={values.returnDays}
          onChange={(returnDays) => set({ returnDays })}
        />
        <Switch
          label="Sale / offer wale maal par exchange nahi"
          on={values.noReturnOnSale}
          onChange={(noReturnOnSale) => set({ noReturnOnSale })}
        />
        <Switch
          label="Cash refund"
          detail="Band ho to paison ki jagah Credit Note milta hai"
          on={values.cashRefund}
          onChange={(cashRefund) => set({ cashRefund })}
        />
        <Switch label="Tag aur bill zaroori" on={values.needTag} onChange={(needTag) => set({ needTag })} />
        <TextField label="Apni line (optional)" value={values.extraLine} onChange={(extraLine) => set({ extraLine })} />
      </Stack>
    </SectionCard>
  )
}

function Categories({ values, set }: FormState<Values>) {
  const { categories } = values
  return (
    <SectionCard title="Categories" subtitle="Article aur offer banate waqt yehi samne aati hain">
      <Stack>
        <ChipGroup label="Categories">
          {categories.map((name) => (
            <Chip
              key={name}
              label={name}
              icon={categories.length > 1 ? 'close' : undefined}
              hint="Hatayein"
              disabled={categories.length === 1}
              onPress={() => set({ categories: categories.filter((other) => other !== name) })}
            />
          ))}
        </ChipGroup>
        <AddField
          label="Nayi category"
          value={values.newCategory}
          onChange={(newCategory) => set({ newCategory })}
          onAdd={() => set({ categories: withNewCategory(values), newCategory: '' })}
        />
      </Stack>
    </SectionCard>
  )
}
