import { type ComponentProps, useMemo } from 'react'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { isCashOrBank } from '../posting/accounts.ts'
import { accountOptions } from './accountOptions.ts'
import { OptionPicker } from './PartyPicker.tsx'

type Props = Omit<ComponentProps<typeof OptionPicker>, 'options'> & { withoutCash?: boolean }

/** An account of the chart, a party or a supplier, by its account key. */
export function AccountPicker({ withoutCash, ...field }: Props) {
  const shop = useShopController()
  const version = useShop((shop) => shop.docs.masterVersion)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the options are read through the shop
  const options = useMemo(
    () =>
      accountOptions(shop)
        .filter(({ value }) => !(withoutCash && isCashOrBank(value)))
        .map(({ value, label }) => ({ id: value, name: label })),
    [shop, version, withoutCash],
  )
  return <OptionPicker hint="— Select account —" {...field} options={options} />
}
