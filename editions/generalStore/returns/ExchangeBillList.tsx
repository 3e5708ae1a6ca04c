import { useMemo } from 'react'
import { buyerNow } from '#core/khata/customerNamed.ts'
import type { Product } from '#core/products/product.ts'
import { productsByBarcode } from '#core/products/productSearch.ts'
import { isPastReturnDays } from '#core/sales/returns/returnPolicy.ts'
import type { Sale } from '#core/sales/sale.ts'
import { saleExtras, saleExtrasUid } from '#core/sales/saleExtras.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { returnPolicyOf, traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListLimits } from '#kit/shapes/useFoundRows.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { billEntries } from '../bills/menu.ts'
import { billSearch } from '../bills/SalesListScreen.tsx'
import { ExchangeScreen } from './ExchangeScreen.tsx'

/** The bills against which goods can come back. */
export function ExchangeBillList() {
  const shop = useShopController()
  const sales = useShop((shop) => shop.sales)
  const policy = useShop(returnPolicyOf)
  const { hasReturnPolicy } = useShop(traitsOf)
  const openPolicy = useMenu().opener(billEntries.returnPolicy)
  const bills = useMemo(() => (sales.loaded ? sales.rows.filter((sale) => !sale.isReturned) : undefined), [sales])
  const search = useMemo(() => searchWithEarlier(shop, sales.rows), [shop, sales])
  return (
    <ListPage
      title="Exchange / Return"
      actions={() =>
        hasReturnPolicy && openPolicy ? [{ label: 'Return policy', icon: 'adjust', run: openPolicy }] : []
      }
      rows={bills}
      version={bills}
      cap={50}
      rowKey={(sale) => sale.id}
      onOpen={(sale) => openPage(<ExchangeScreen saleId={sale.id} />)}
      search={search}
      row={(sale) => <BillRow sale={sale} isOld={isPastReturnDays(policy, sale.timestamp, Date.now())} />}
      empty={{ icon: 'return', title: 'Abhi koi bill nahi', text: 'Exchange pehle bane hue bill par hota hai.' }}
    >
      <InfoBox>
        Bill chunein, phir jo cheez wapas aa rahi hai woh chunein (aik ya sab). Naya maal bhi isi jagah add karein - app
        khud farq batayegi.{policy.returnDays > 0 && ` Policy: ${policy.returnDays} din.`}
      </InfoBox>
    </ListPage>
  )
}

/**
 * A bill is also found by those that exchanges have ended for it, as the customer may bring his first paper, and by the phones,
 * laptops and barcodes on it, as he may bring none.
 */
function searchWithEarlier(shop: ShopController, sales: readonly Sale[]): ListLimits<Sale>['search'] {
  const ended = new Map(sales.filter(({ isReturned }) => isReturned).map((sale) => [sale.billNumber, sale]))
  const earlierNumbers = ({ uid, timestamp }: Sale): string[] => {
    const from = ended.get(shop.docs.get(saleExtras, saleExtrasUid(uid))?.exFrom ?? '')
    return from && from.timestamp < timestamp ? [from.billNumber, ...earlierNumbers(from)] : []
  }
  const unitsOf = ({ uid }: Sale) => (uid ? shop.docs.of(imeiUnits).where('saleUid', uid) : [])
  const unitNumbers = (sale: Sale) => unitsOf(sale).flatMap(({ imei, imei2 }) => [imei, imei2])
  const search = billSearch(shop)
  return {
    ...search,
    hint: `${search.hint}, ya maal scan karein`,
    texts: (sale) => [...search.texts(sale), ...earlierNumbers(sale), ...unitNumbers(sale)],
    // a shorter code of the shop's own may be typed for a bill's number
    also: (code) =>
      code.length < 8 ? [] : productsByBarcode(shop, code).flatMap((product) => billsWith(shop, product)),
  }
}

/** The id of a deleted product may have gone to this one, so it counts only for a line that has no uid. */
const billsWith = (shop: ShopController, { id, uid }: Product): Sale[] =>
  shop.saleItems
    .where('productId', id)
    .flatMap((item) => (!item.productUid || item.productUid === uid ? (shop.sales.get(item.saleId) ?? []) : []))

function BillRow({ sale, isOld }: { sale: Sale; isOld: boolean }) {
  const customerName = useShop((shop) => buyerNow(shop, sale).customerName)
  return (
    <>
      <IconBadge icon="sales_list" tone={isOld ? 'warning' : 'kind'} size={36} round />
      <TwoLineText
        title={`${sale.billNumber} • ${customerName}`}
        sub={dateTimeText(sale.timestamp) + (isOld ? ' • policy se purana' : '')}
        wrapsSub
      />
      <Text size="lineTotal">
        <Money amount={sale.grandTotal} />
      </Text>
    </>
  )
}
