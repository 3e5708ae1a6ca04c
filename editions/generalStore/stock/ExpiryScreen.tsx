/*
 * Lists the products that carry an expiry date, split into expired, soon to expire and all, and
 * lets stock that has gone bad be written off. A hook pairs each product with its days left, and
 * the screen picks one of the three resulting lists by a key held in its state. The figure tiles
 * and the chips both set that key, so they stay in step. Opening a row leads to a menu that either
 * edits the product or, after a confirmation, writes its stock off in the database.
 */
import { useMemo, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import type { Product } from '#core/products/product.ts'
import { daysToExpiry } from '#core/products/stock/daysToExpiry.ts'
import { stockValue } from '#core/products/stock/stockFigures.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { showUdhaarSettings } from '../khata/udhaarForms.tsx'
import { openProductForm } from '../products/ProductScreen.tsx'

interface Dated {
  product: Product
  /**
   * Days left from the start of today: negative once expired, 0 on the last day.
   */
  days: number
}

/** The products that have an expiry date, the earliest first. */
function useDated(within: number) {
  const products = useShop((shop) => shop.products)
  const today = useToday()
  // The date subtraction and the sort run over all products, so they are repeated only when the
  // products, the day or the warning period change.
  return useMemo(() => {
    // Products without a date must go before the sort, since subtracting an undefined day count
    // gives NaN and no usable order. The sort works in place, but on the new array made by map, so
    // the shop's own rows keep their order.
    const all = products.rows
      .map((product) => ({ product, days: daysToExpiry(product, today.start) }))
      .filter((entry): entry is Dated => entry.days !== undefined)
      .sort((a, b) => a.days - b.days)
    // The filters keep the sorted order. With a period of 30, a product at -2 is expired, those at
    // 0 and 30 are soon, and one at 31 appears only in the full list.
    return {
      all,
      expired: all.filter(({ days }) => days < 0),
      soon: all.filter(({ days }) => days >= 0 && days <= within),
    }
  }, [products, today, within])
}

/** What has expired or soon will. */
export function ExpiryScreen() {
  const shop = useShopController()
  const { expiryDays } = useShop(settingsOf)
  const lists = useDated(expiryDays)
  const { expired, soon, all } = lists
  // The starting list is chosen on the first render only; later changes to the products leave the
  // user's view where it is. The type ties the state to the keys of the lists, so that
  // lists[shown] always finds one.
  const [shown, show] = useState<keyof typeof lists>(expired.length > 0 ? 'expired' : 'soon')
  const openMenu = ({ product }: Dated) => expiryRowMenu(shop, product)
  // The constant values must match the keys of the lists, because the chosen chip is used directly
  // to look one up.
  const choices = [
    { value: 'expired', label: 'Expired' },
    { value: 'soon', label: 'Jald expire' },
    { value: 'all', label: 'Sab' },
  ] as const
  return (
    <ListPage
      title="Expiry"
      rows={lists[shown]}
      rowKey={({ product }) => product.id}
      onOpen={openMenu}
      onMore={openMenu}
      actions={() => [{ label: 'Settings', icon: 'adjust', run: () => showUdhaarSettings(shop) }]}
      figures={() => (
        <Grid columns={[3, 3]}>
          <StatTile label="Expire ho chuke" value={expired.length} valueTone="danger" onOpen={() => show('expired')} />
          <StatTile
            label={`${expiryDays} din mein`}
            value={soon.length}
            valueTone="warning"
            onOpen={() => show('soon')}
          />
          <StatTile
            label="Zaya maal"
            value={
              <Money
                amount={
                  stockValue(
                    expired.map(({ product }) => product),
                    shop.tallies,
                  ).purchase
                }
              />
            }
            valueTone="danger"
          />
        </Grid>
      )}
      row={(entry) => <ExpiryRow {...entry} />}
      empty={
        all.length > 0
          ? { icon: 'warranty', title: 'Is list mein kuch nahi' }
          : {
              icon: 'warranty',
              title: 'Kisi product par expiry nahi',
              text: 'Product form mein expiry ki tareekh likhein.',
            }
      }
    >
      <Chips label="Expiry" form="solid" choices={choices} value={shown} onChange={show} />
    </ListPage>
  )
}

function ExpiryRow({ product, days }: Dated) {
  // The sign is flipped for past dates: -3 reads "3 din pehle expire", 0 reads "aaj expire" and 5
  // reads "5 din baqi".
  const state = days < 0 ? `${-days} din pehle expire` : days === 0 ? 'aaj expire' : `${days} din baqi`
  return (
    <>
      <IconBadge icon={days < 0 ? 'failed' : 'clock'} tone={days < 0 ? 'danger' : 'warning'} />
      <TwoLineText title={product.name} sub={`${product.expiryDate} • ${state}`} wrapsSub />
      <Text size="small">Stock {quantityText(product.stockQuantity, product.unit)}</Text>
    </>
  )
}

/**
 * Works on the product as it was when the row was opened. The same stockQuantity decides whether
 * removal is offered, appears in the question and goes to the database, so the user confirms
 * exactly the figure that is passed on.
 */
async function expiryRowMenu(shop: ShopController, { id, name, stockQuantity, unit }: Product): Promise<void> {
  const remove = { key: 'remove', label: 'Stock hatayein', icon: 'delete', danger: true } as const
  const chosen = await chooseOption<'edit' | 'remove'>({
    title: name,
    options: [{ key: 'edit', label: 'Edit', icon: 'edit' }, ...(stockQuantity > 0 ? [remove] : [])],
  })
  if (chosen === 'edit') await openProductForm({ id })
  // Leaves after an edit as well as when nothing was chosen, so only an explicit removal reaches
  // the question below.
  if (chosen !== 'remove') return
  const text = `${name} ka ${quantityText(stockQuantity, unit)} stock zaya (0) kar diya jayega.`
  if (await confirm({ title: 'Stock hatayein?', text, yes: 'Hatayein', danger: true })) {
    accepted(await shop.db.writeOffExpired(id, stockQuantity))
  }
}
