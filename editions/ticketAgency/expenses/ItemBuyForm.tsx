/*
 * Edits one item purchase, or enters a new one, on a page of its own. `startValues` fills the
 * fields from the purchase or from defaults, and `buyOf` turns what was typed into the values to
 * store, in each render and again for the starting values on save. The profit box and the saved
 * record therefore use the same reading of the fields. The buyer field steers the rest: without a
 * buyer the sale counts as cash and nothing can be entered as received.
 */
import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { binder } from '#editions/shared/airTickets/ticketFields.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { usePageForm } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { agencyCalls, useAgency } from '../agency.ts'
import { AgencyPartyField, ModeField } from '../shell/pageParts.tsx'
import { type BuyValues, buys, type ItemBuy } from './expense.ts'
import { showsBuyRate } from './expenseActions.tsx'

/**
 * `supplier` fills the field of a new purchase. When `edit` is given, the supplier stored there
 * wins.
 */
export interface ItemBuyFormProps {
  edit?: ItemBuy
  supplier?: string
}

/**
 * The defaults step in for undefined only, so an empty text stored in an edited purchase stays
 * empty. A date of 0 means that none was picked yet; `buyOf` replaces it with the current time.
 */
function startValues({ edit, supplier: given = '' }: ItemBuyFormProps) {
  const {
    date = 0,
    supplier = given,
    soldTo = '',
    item = '',
    detail = '',
    ref = '',
    mode = 'Cash',
  }: Partial<ItemBuy> = edit ?? {}
  // Amounts are held as field text while the form is open and become numbers in `buyOf`.
  const amount = (key: 'buy' | 'sale' | 'paid' | 'received') => numberFieldText(edit?.[key])
  return {
    date,
    supplier,
    soldTo,
    item,
    detail,
    ref,
    mode,
    buy: amount('buy'),
    sale: amount('sale'),
    paid: amount('paid'),
    received: amount('received'),
  }
}

/**
 * The spread comes first so that the cleaned values below replace the typed ones. Without a buyer
 * `received` becomes 0, whatever the field still holds: with 3000 typed and the buyer then
 * removed, 0 is stored, and `takenWithBuy` counts the full sale as taken.
 */
const buyOf = (typed: ReturnType<typeof startValues>): BuyValues => ({
  ...typed,
  date: typed.date || Date.now(),
  item: typed.item.trim(),
  detail: typed.detail.trim(),
  ref: typed.ref.trim(),
  buy: moneyIn(typed.buy),
  sale: moneyIn(typed.sale),
  paid: moneyIn(typed.paid),
  received: typed.soldTo ? moneyIn(typed.received) : 0,
})

export function ItemBuyForm(props: ItemBuyFormProps) {
  const { edit } = props
  const { shop, seesProfit } = useAgency()
  const page = usePage()
  // The id is made once, when the form opens, and kept through later renders. A second try at
  // saving thus sends the same id as the first and not a new one.
  const [uid] = useState(() => edit?.uid ?? buys.newId())
  const { start, values: typed, set } = usePageForm(() => startValues(props))
  const bind = binder(typed, set)
  useToday()
  // Worked out anew in each render, so an unpicked date is the time of the latest render. The date
  // field shows this value instead of the stored 0, and saving uses it too.
  const values = buyOf(typed)
  const { sale, buy } = values
  // Someone entering a new purchase has to give its cost, so the fields show for everyone then.
  // For an edit the stored sale rate decides, not the one being typed, so the cost fields don't
  // come and go during typing. While hidden they keep their starting text.
  const showsCost = !edit || showsBuyRate(shop, edit)

  // An edit sends just the differences. Both sides pass through `buyOf`, so trimming and number
  // reading can't by themselves look like a change. `accepted` stands before the page is closed:
  // if it throws, the page and the typed values remain.
  async function save() {
    const calls = agencyCalls(shop)
    accepted(await (edit ? calls.editBuy(uid, changedValues(buyOf(start), values)) : calls.addBuy(uid, values)))
    page.close()
    notice(say('Saved', 'Save ho gaya'))
    return undefined
  }

  // Offered only while a buyer is set. It empties the buyer, which hides the received field and
  // makes `buyOf` count 0 for it.
  const cashSale = typed.soldTo !== '' && (
    <Button
      size="small"
      enter="skip"
      label={say('Make cash sale', 'Cash sale banayein')}
      onPress={() => bind('soldTo').onChange('')}
    />
  )
  // `isChanged` compares the values object by identity, so it tells whether the object was
  // replaced, not whether some value differs. The profit box needs a sale above 0: a sale of 7000
  // against a buy of 8000 shows -1000 in the danger tone, while equal rates show 0 as success.
  return (
    <FormPage
      title={edit ? say('Edit item', 'Saman edit') : say('+ Buy (Item)', '+ Buy (Saman)')}
      subtitle={say(
        'Car rent, hotel, visa, vaccine card etc. — buy rate, sale rate and profit',
        'Car rent, hotel, visa, vaccine card waghera — buy rate, sale rate aur profit',
      )}
      isChanged={typed !== start}
      saveLabel="Save"
      save={save}
    >
      <Stack>
        <SectionCard title={say('Item / Service', 'Saman / Service')}>
          <Grid columns={[1, 3]}>
            <DateField label="Date" required {...bind('date')} value={values.date} />
            <AgencyPartyField
              label={say('Supplier (bought from)', 'Supplier (kis se liya)')}
              required
              autoFocus
              offers="suppliers"
              {...bind('supplier')}
            />
            <TextField
              label={say('Item / service', 'Item / kaam')}
              required
              hint="Car rent Peshawar - Islamabad"
              {...bind('item')}
            />
            <TextField label="Detail" hint="Hiace, 12 seats" {...bind('detail')} />
            <TextField label="Ref / Invoice #" hint="CR-88" {...bind('ref')} />
            <ModeField label="Payment mode" {...bind('mode')} />
          </Grid>
        </SectionCard>
        <SectionCard
          title="Rates"
          subtitle={say('Empty sale rate = for own use', 'Sale rate khaali = apne istemal ke liye')}
          actions={cashSale}
        >
          <Grid columns={[1, 3]}>
            {showsCost && (
              <NumberField label={say('Buy rate (to supplier)', 'Buy rate (supplier ko)')} required {...bind('buy')} />
            )}
            <NumberField label={say('Sale rate (from customer)', 'Sale rate (customer se)')} {...bind('sale')} />
            {showsCost && (
              <NumberField label={say('Paid to supplier now', 'Supplier ko abhi diya')} {...bind('paid')} />
            )}
            <AgencyPartyField
              label={say('Sold to (optional)', 'Kis ko becha (optional)')}
              placeholder={say('Empty = cash sale', 'Khaali = cash sale')}
              offers="buyersFirst"
              {...bind('soldTo')}
            />
            {typed.soldTo !== '' && (
              <NumberField label={say('Received from customer now', 'Customer se abhi mila')} {...bind('received')} />
            )}
          </Grid>
        </SectionCard>
        {seesProfit && sale > 0 && (
          <InfoBox tone={sale < buy ? 'danger' : 'success'} icon="profit">
            <b>{say('Items profit:', 'Saman profit:')}</b>{' '}
            {`${money(sale - buy)}  (sale ${money(sale)} - buy ${money(buy)})`}
          </InfoBox>
        )}
      </Stack>
    </FormPage>
  )
}
