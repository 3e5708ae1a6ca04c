import { useMemo } from 'react'
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { reportPeriods } from '#editions/shared/reports/PeriodBar.tsx'
import { settingsOf, updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import { type WalletTx, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { ProfitText } from '../forms/rows.tsx'
import { mobileCalls } from '../phoneShop.ts'
import { loadSettings } from '../settings/mobileSettings.ts'
import { loadEntries } from './loads.ts'

/** The commission in percent, until the shop enters its own. */
const usualPercents: Record<string, number> = { Jazz: 2.5, Zong: 2.5, Telenor: 2.5, Ufone: 2.5, Onic: 2.5, SIM: 0 }
const networks = Object.keys(usualPercents)

const loadPercents = (shop: ShopController) => ({ ...usualPercents, ...settingsOf(shop, loadSettings).loadPct })
const percentText = (percent: number) => (percent ? percent.toFixed(Number.isInteger(percent) ? 0 : 2) : '')

/** The airtime and SIMs that the shop has sold. They make no bills. */
export function MobileLoadsScreen() {
  const shop = useShopController()
  const entries = useDocs(walletTxs)
  const rows = useMemo(() => loadEntries(entries).toSorted((a, b) => b.createdAt - a.createdAt), [entries])
  const remove = (load: WalletTx) => deleteLoad(shop, load)
  return (
    <ListPage
      title="Load / SIM"
      rows={rows}
      loadingOlder={!entries.loaded}
      rowKey={(load) => load.uid}
      onOpen={remove}
      onMore={remove}
      period={{ dateOf: (load) => load.createdAt, choices: reportPeriods, chipsOnly: true }}
      figures={(found) => <LoadTotals loads={found} />}
      row={(load) => (
        <>
          <TwoLineText
            title={dotted(load.accountName, money(load.amount))}
            sub={dotted(load.phone, dateTimeText(load.createdAt))}
          />
          <ProfitText amount={load.profit} />
        </>
      )}
      actions={() => [{ label: 'Commission %', icon: 'percent', run: () => editPercents(shop) }]}
      add={{ label: 'Naya load', icon: 'add', run: () => addLoad(shop) }}
      empty={{ icon: 'sim', title: 'Is period mein koi load nahi' }}
    />
  )
}

function LoadTotals({ loads }: { loads: readonly WalletTx[] }) {
  const amountOf = (some: readonly WalletTx[]) => money(sumOf(some, (load) => load.amount))
  const profitOf = (some: readonly WalletTx[]) => money(sumOf(some, (load) => load.profit))
  return (
    <>
      <Grid columns={[3, 3]} gap={8}>
        <StatTile label="Entries" value={loads.length} />
        <StatTile label="Load (cash aaya)" value={amountOf(loads)} />
        <StatTile label="Munafa" value={profitOf(loads)} valueTone="success" />
      </Grid>
      <Stack row wrap gap={8}>
        {[...Map.groupBy(loads, (load) => load.accountName)].map(([network, own]) => (
          <Pill key={network}>{`${network}: ${amountOf(own)} • +${profitOf(own)}`}</Pill>
        ))}
      </Stack>
    </>
  )
}

async function addLoad(shop: ShopController): Promise<void> {
  const uid = walletTxs.newId()
  const percents = loadPercents(shop)
  const choices = networks.map((value) => ({
    value,
    label: percents[value] ? `${value} ${percentText(percents[value])}%` : value,
  }))
  const start = { network: networks[0], phone: '', amount: '', typedProfit: undefined as string | undefined }
  const profitField = ({ network, amount, typedProfit }: typeof start) =>
    typedProfit ?? numberFieldText(roundMoney((numberIn(amount) * percents[network]) / 100))
  const saved = await openForm({
    title: 'Naya load',
    icon: 'sim',
    values: start,
    fields: ({ values, set }) => (
      <>
        <Chips label="Network" choices={choices} value={values.network} onChange={(network) => set({ network })} />
        <TextField
          label="Mobile number"
          keys="tel"
          isPrivate
          value={values.phone}
          onChange={(phone) => set({ phone })}
        />
        <Panes stackBelow={0}>
          <NumberField label="Raqam" autoFocus value={values.amount} onChange={(amount) => set({ amount })} />
          <NumberField
            label="Munafa / commission"
            value={profitField(values)}
            onChange={(typedProfit) => set({ typedProfit })}
          />
        </Panes>
      </>
    ),
    save: async (values) => {
      const [amount, profit] = [values.amount, profitField(values)].map(numberIn)
      const load = { accountName: values.network, amount, profit, phone: values.phone.trim() }
      return refusalOf(await mobileCalls(shop).addLoad(uid, load))
    },
  })
  if (saved) notice(`Load ${money(numberIn(saved.amount))} save • munafa ${money(numberIn(profitField(saved)))}`)
}

async function deleteLoad(shop: ShopController, load: WalletTx): Promise<void> {
  const { uid, accountName, amount, profit } = load
  const text = `${accountName} ${money(amount)} (munafa ${money(profit)}) delete ho jayegi.`
  if (!(await confirmDelete({ title: 'Load entry delete?', text }))) return
  accepted(await mobileCalls(shop).deleteLoad(uid))
}

function editPercents(shop: ShopController) {
  const percents = loadPercents(shop)
  return openForm({
    title: 'Commission %',
    values: Object.fromEntries(networks.map((network) => [network, percentText(percents[network])])),
    fields: ({ values, set }) => (
      <Grid columns={[2, 2]}>
        {networks.map((network) => (
          <NumberField
            key={network}
            label={network}
            suffix="%"
            value={values[network]}
            onChange={(text) => set({ [network]: text })}
          />
        ))}
      </Grid>
    ),
    save: async (values) => {
      const typed = Object.fromEntries(networks.map((network) => [network, numberIn(values[network])]))
      const loadPct = withNewer<Record<string, number>>(typed, percents, loadPercents(shop))
      return refusalOf(await updateSettings(shop, loadSettings, { kind: 'meta', loadPct }))
    },
  })
}
