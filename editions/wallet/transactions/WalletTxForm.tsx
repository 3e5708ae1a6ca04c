import { useRef } from 'react'
import { flushSync } from 'react-dom'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import {
  cashId,
  isMoneyKind,
  isSendingKind,
  labelWalletTxType,
  shortWalletTxLabel,
  type WalletTx,
  walletTxIcon,
  walletTxs,
} from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { focusField, hasKeyboard } from '#kit/keyboard/focus.ts'
import { nextInTurn } from '#kit/keyboard/nextInTurn.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { doubted } from '#kit/overlays/doubted.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, type PageForm, usePageForm } from '#kit/shapes/usePageForm.ts'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { currentTheme } from '#kit/theme/currentTheme.ts'
import { Text } from '#kit/typography/Text.tsx'
import { AccountChips } from '../accounts/accountViews.tsx'
import { WalletAccountForm } from '../accounts/WalletAccountForm.tsx'
import { chargesTable, walletBook, wholeWalletBook } from '../book/shopWallet.ts'
import { counterKinds, isIdentified, type WalletTxValues } from '../book/walletTxProblem.ts'
import { CustomerAccountField, FrequentCustomersStrip, pickWalletCustomer } from '../customers/pickers.tsx'
import { filledText, openReceiptFill } from '../receiptFill/openReceiptFill.tsx'
import { printWalletSlip, txNow } from '../slips/walletPapers.ts'
import { walletTxShortcuts } from './menu.ts'
import { checkWalletTx, lowBalance, storeWalletTx, usedTid } from './storeWalletTx.ts'
import { cashDue, openCharges, TxSummary } from './TxSummary.tsx'
import {
  asksBankDetails,
  draftOf,
  draftValues,
  emptyDraft,
  type TxDraft,
  withCustomer,
  withKind,
  withPhone,
  withReceipt,
} from './txDraft.ts'

const doneTexts: Record<string, string> = {
  sale: 'Paise bhej diye!',
  buy: 'Cash nikal diya!',
  transfer: 'Bank transfer ho gaya!',
  bill: 'Bill jama ho gaya!',
  load: 'Load ho gaya!',
}

const kindChoices = counterKinds.map((value) => ({
  value,
  label: shortWalletTxLabel(value),
  icon: walletTxIcon(value),
}))

const keyed = (text: string, keys: string) => (keys && hasKeyboard() ? `${text} • ${keys}` : text)

interface Props {
  kind?: string
  edited?: WalletTx
}

/** What is typed, the transaction that it makes, and what can be done with both. */
function useWalletTxForm({ kind = 'sale', edited }: Props) {
  const shop = useShopController()
  const book = useShop(walletBook)
  const table = useShop(chargesTable)
  const page = usePage()
  const form = usePageForm(() => (edited ? draftOf(edited) : emptyDraft(kind, '')))
  const uid = useRef('')
  const amountField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const offered = book.accounts.filter(({ active }) => active)
  // An edited transaction keeps its account, even a deleted one, until the user picks another.
  const withAccount = (draft: TxDraft) =>
    edited || book.accountById(draft.accountId) ? draft : { ...draft, accountId: offered[0]?.uid ?? '' }
  const draft = withAccount(form.values)
  const values = draftValues(draft, book, table, edited)
  const change = (next: Partial<TxDraft>) => {
    form.set(next)
    focusField(amountField.current)
  }

  async function save(then: 'close' | 'next' | 'print') {
    const known = form.latest().isUdhaar ? await wholeWalletBook(shop) : walletBook(shop)
    const values = draftValues(withAccount(form.latest()), known, table, edited)
    if (!edited && !values.accountId) return 'Pehle account chunein (ya Accounts mein naya banayein).'
    checkWalletTx(shop, values, edited)
    const twin = await usedTid(shop, values.tid, edited)
    if (await doubted(twin, lowBalance(shop, [values.accountId, cashId], values, edited))) return
    uid.current ||= walletTxs.newId()
    // not waited for: on a slow computer the next one may be saved before this one is stored
    if (then === 'next') return void storeBehind(values)
    const stored = await storeWalletTx(shop, uid.current, values, edited)
    page.close()
    tellSaved(shop, stored, { isNew: !edited, prints: then === 'print' })
  }

  /** Empties the form first, for the next transaction. One that is refused comes back into it. */
  async function storeBehind(values: WalletTxValues) {
    const [typed, key] = [form.latest(), uid.current]
    uid.current = ''
    // drawn before the next key, which would go behind the old amount
    const fill = (draft: TxDraft) => {
      flushSync(() => form.set(draft))
      focusField(amountField.current)
    }
    fill(emptyDraft(values.type, values.accountId))
    try {
      tellSaved(shop, await storeWalletTx(shop, key, values), { isNew: true, prints: false })
    } catch (error) {
      uid.current = key
      fill(typed)
      throw error
    }
  }

  async function fillFromReceipt() {
    const read = await openReceiptFill(offered)
    if (!read) return
    change(withReceipt(form.latest(), read, walletBook(shop), table))
    inform(filledText(read))
  }
  async function pickCustomer() {
    const customer = await pickWalletCustomer(shop)
    if (customer) change(withCustomer(form.latest(), customer))
  }
  async function editCharges() {
    const typedCharges = await openCharges(values.charges)
    if (typedCharges !== undefined) form.set({ typedCharges })
  }
  return { form, draft, values, offered, amountField, change, save, fillFromReceipt, pickCustomer, editCharges }
}

/** The screen on which the agent records what a customer sends, takes out or pays. */
export function WalletTxForm({ kind, edited }: Props) {
  const { form, draft, values, offered, amountField, change, save, fillFromReceipt, pickCustomer, editCharges } =
    useWalletTxForm({ kind, edited })
  const [dueLabel, due] = cashDue(values)
  const ids = offered.map((account) => account.uid)
  const hasCustomer = isMoneyKind(draft.type)
  const keyOf = useShortcutLabels(walletTxShortcuts)
  const nextKeys = useShortcutLabels(formShortcuts)('form.next')
  useShortcuts(walletTxShortcuts, {
    'ep.kind': edited ? undefined : () => form.set(withKind(draft, nextInTurn(counterKinds, draft.type))),
    'ep.account': () => form.set({ accountId: nextInTurn(ids, draft.accountId) }),
    'ep.receipt': edited ? undefined : fillFromReceipt,
    'ep.customer': hasCustomer ? pickCustomer : undefined,
    'ep.charges': hasCustomer ? editCharges : undefined,
    'ep.udhaar': isSendingKind(draft.type) ? () => form.set({ isUdhaar: !draft.isUdhaar }) : undefined,
  })

  return (
    <FormPage
      title={labelWalletTxType(draft.type) + (edited ? ' (Edit)' : '')}
      actions={
        edited ? [] : [{ label: 'Receipt / SMS', icon: 'photo', keys: keyOf('ep.receipt'), run: fillFromReceipt }]
      }
      isChanged={edited ? form.changed.length > 0 : Boolean(draft.amount || draft.phone || draft.tid)}
      saveLabel={edited ? 'Update karein' : 'Save'}
      summary={
        <div>
          <Text size="label">{dueLabel}</Text>
          <Text size="lineTotal">{money(due)}</Text>
        </div>
      }
      save={() => save('close')}
      otherSaves={[
        ...(edited ? [] : [{ label: 'Save + Agla', icon: 'add', keys: nextKeys, save: () => save('next') }]),
        { label: 'Save + Print', icon: 'printer', keys: keyOf('ep.print'), save: () => save('print') },
      ]}
    >
      <Panes shares={[2, 1]} stackBelow={760} gap={14}>
        <Card>
          <Stack>
            {!edited && (
              <Chips
                label="Qisam"
                form="solid"
                oneLine
                choices={kindChoices}
                value={draft.type}
                onChange={(type) => change(withKind(draft, type))}
              />
            )}
            {offered.length === 0 && !edited ? (
              <NoAccountYet />
            ) : (
              <AccountChips
                label={keyed(isSendingKind(draft.type) ? 'Kis account se' : 'Kis account mein', keyOf('ep.account'))}
                value={draft.accountId}
                edited={edited}
                onChange={(accountId) => change({ accountId })}
              />
            )}
            <NumberField
              ref={amountField}
              label="Raqam"
              size="cash"
              prefix={currentTheme().currency.trim()}
              autoFocus={!edited && hasKeyboard()}
              {...bound(form, 'amount')}
            />
            <DetailFields form={form} />
            {hasCustomer && !edited && (
              <FrequentCustomersStrip
                suffix={keyOf('ep.customer')}
                onAll={pickCustomer}
                onPick={(customer) => change(withCustomer(draft, customer))}
              />
            )}
          </Stack>
        </Card>
        <TxSummary values={values} edited={edited} onCharges={editCharges}>
          {isSendingKind(draft.type) && <UdhaarFields form={form} />}
        </TxSummary>
      </Panes>
    </FormPage>
  )
}

/** The form as the screen of a menu entry. */
export const walletTxFormOf = (kind: string) => () => <WalletTxForm kind={kind} />

const NoAccountYet = () => (
  <InfoBox
    tone="warning"
    action={<Button size="small" label="Account add karein" onPress={() => void openPage(<WalletAccountForm />)} />}
  >
    Pehle apna wallet ya bank account add karein.
  </InfoBox>
)

function DetailFields({ form }: { form: PageForm<TxDraft> }) {
  const book = useShop(walletBook)
  const table = useShop(chargesTable)
  const { values: draft, set } = form
  const mustIdentify = isIdentified(draft.type)
  const tid = <TextField label="TID" isPrivate required={table.tidRequired && mustIdentify} {...bound(form, 'tid')} />
  return (
    <>
      {isMoneyKind(draft.type) ? (
        <Grid columns={[2, 2]}>
          <TextField
            label="Mobile"
            keys="tel"
            isPrivate
            value={draft.phone}
            onChange={(phone) => set(withPhone(form.latest(), phone, book))}
          />
          <TextField
            label="Customer ka naam"
            value={draft.customerName}
            onChange={(customerName) => set({ customerName, khata: '', isNameKnown: false })}
          />
          {tid}
          <TextField
            label="CNIC"
            keys="numeric"
            required={table.cnicRequired && mustIdentify}
            {...bound(form, 'cnic')}
          />
        </Grid>
      ) : (
        <Grid columns={[2, 2]}>
          <NumberField label="Laagat / fee" hint="0" {...bound(form, 'cost')} />
          {tid}
        </Grid>
      )}
      {asksBankDetails(table, draft) && <CustomerAccountField form={form} />}
      <TextField label="Note (optional)" {...bound(form, 'note')} />
    </>
  )
}

function UdhaarFields({ form }: { form: PageForm<TxDraft> }) {
  const { isUdhaar } = form.values
  const keys = useShortcutLabels(walletTxShortcuts)('ep.udhaar')
  return (
    <>
      <Switch
        label="Udhaar"
        detail={keyed('Customer poore paise abhi nahi de raha', keys)}
        on={isUdhaar}
        onChange={(isUdhaar) => form.set({ isUdhaar })}
      />
      {isUdhaar && (
        <NumberField label="Abhi kitne diye" hint="0" autoFocus={!form.start.isUdhaar} {...bound(form, 'paidNow')} />
      )}
    </>
  )
}

function tellSaved(shop: ShopController, tx: WalletTx, { isNew, prints }: { isNew: boolean; prints: boolean }): void {
  const label = labelWalletTxType(tx.type)
  notice(`${label} ${isNew ? 'save' : 'update'} ho gayi • Munafa ${money(tx.profit)}`)
  const { udhaar } = txNow(shop, tx)
  if (prints) void printWalletSlip(shop, tx)
  else if (isNew)
    showFeedbackAnimation({
      kind: isSendingKind(tx.type) ? 'moneySent' : 'paymentDone',
      title: udhaar > 0 ? `Udhaar ${money(udhaar)}` : `Munafa ${tx.profit < 0 ? '' : '+'}${money(tx.profit)}`,
      detail: money(tx.amount),
      note: doneTexts[tx.type] ?? `${label} save!`,
    })
}
