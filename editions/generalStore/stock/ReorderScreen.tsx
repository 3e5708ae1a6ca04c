/*
 * Builds a reorder list grouped by supplier, in which the user can adjust or drop each suggested
 * quantity before ordering. The groups are flattened into heading rows and product rows for a
 * single list. The screen holds the user's changes by product id and lays them over the
 * suggestions, and both kinds of row read the merged result. A heading row can therefore turn its
 * group into a chat message or a purchase bill that matches what the product rows show.
 */
import { useMemo, useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import type { Product } from '#core/products/product.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Cell } from '#kit/data/ListRow.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { sendOrCopy } from '#kit/files/openOutside.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openPurchaseBill } from '../purchases/PurchaseBillScreen.tsx'
import { type ReorderGroup, reorderGroups, reorderText, suggestedQuantity } from './reorder.ts'

/** What the user changed of the suggestion for one product. */
interface Wish {
  /**
   * Both fields are optional because an absent one means the user has not touched it and the
   * suggestion still holds.
   */
  isLeftOut?: boolean
  /**
   * Kept as the typed text, so that a cleared or half-typed field is not replaced while the user
   * is editing; it becomes a number only when the order is put together.
   */
  quantity?: string
}

/** The groups stand in one list, each under a row of its own, so that thousands of products stay fast. */
interface Row {
  key: string
  group: ReorderGroup
  /**
   * Absent on the row that heads a group; the screen tells the two kinds of row apart by this
   * alone.
   */
  product?: Product
}

/** What has to be ordered, by supplier, with the order as a chat message. */
export function ReorderScreen() {
  const shop = useShopController()
  const products = useShop((shop) => shop.products)
  const suppliers = useShop((shop) => shop.suppliers)
  const bills = useDocs(purchaseBills)
  // No groups are worked out until the sales have loaded, and the list gets undefined instead of
  // an empty array, so that waiting is not mistaken for having nothing to order.
  const isLoaded = useShop((shop) => shop.sales.loaded)
  // Keyed by product id and kept apart from the rows, so the changes survive when the groups are
  // rebuilt.
  const [wishes, setWishes] = useState<Record<number, Wish>>({})
  // biome-ignore lint/correctness/useExhaustiveDependencies: the groups are read from these lists
  const rows = useMemo(
    () => (isLoaded ? reorderGroups(shop).flatMap(rowsOf) : []),
    [shop, isLoaded, products, suppliers, bills],
  )
  // Heading rows are not counted: two suppliers with 3 and 4 products make 9 rows but 7 items.
  const low = rows.filter((row) => row.product).length
  // The spread comes last so that the user's changes win. With a suggestion of 12 and "20" typed,
  // the quantity is "20" while isLeftOut stays false; a product without changes spreads undefined,
  // which adds nothing.
  const wishOf = (product: Product) => ({
    isLeftOut: false,
    quantity: String(suggestedQuantity(shop, product)),
    ...wishes[product.id],
  })
  return (
    <ListPage
      title="Mangwana hai"
      rows={isLoaded ? rows : undefined}
      version={isLoaded && rows}
      rowKey={(row) => row.key}
      row={({ group, product }) =>
        product ? (
          <ProductLine
            product={product}
            wish={wishOf(product)}
            onChange={(wish) => setWishes({ ...wishes, [product.id]: { ...wishes[product.id], ...wish } })}
          />
        ) : (
          <SupplierLine group={group} wishOf={wishOf} />
        )
      }
      empty={{ icon: 'suppliers', title: 'Sab maal poora hai', text: 'Jis item ka stock kam hoga woh yahan aayega.' }}
    >
      {low > 0 && (
        <InfoBox>
          {counted(low, 'item')} ka stock kam hai. Qty badal sakte hain, jo nahi mangwana us ka tick hata dein.
        </InfoBox>
      )}
    </ListPage>
  )
}

/**
 * The prefix keeps a supplier and a product with the same id apart: supplier 7 gets "supplier 7",
 * product 7 gets "7". A group without a supplier still gets a key, "supplier undefined".
 */
const rowsOf = (group: ReorderGroup): Row[] => [
  { key: `supplier ${group.supplier?.id}`, group },
  ...group.products.map((product) => ({ key: String(product.id), group, product })),
]

function SupplierLine({ group, wishOf }: { group: ReorderGroup; wishOf: (product: Product) => Required<Wish> }) {
  const shop = useShopController()
  const { supplier } = group
  // Returning an empty array drops a product from the order. Of three products with "5", "0" and
  // an unticked "8", only the first remains, with the number 5.
  const goods = group.products.flatMap((product) => {
    const wish = wishOf(product)
    const quantity = numberIn(wish.quantity)
    return wish.isLeftOut || quantity <= 0 ? [] : { product, quantity }
  })
  // The group may have no supplier, or one without a phone; the order text is handed over all the
  // same, along with the notice for the case where it is copied.
  const send = () =>
    sendOrCopy(
      supplier?.phone ?? '',
      reorderText(shop, supplier, goods),
      'Order copy ho gaya (supplier ka number nahi).',
    )
  // Shared by both buttons, so neither an order nor a purchase bill can be started from here once
  // every product is unticked or at zero.
  const button = { size: 'small', disabled: goods.length === 0 } as const
  return (
    <Stack row grow wrap gap={8} justify="space-between">
      <Stack row>
        <IconBadge icon="suppliers" tone="kind" size={36} />
        <Text as="h2" size="heading">
          {supplier?.name ?? 'Supplier maloom nahi'}
        </Text>
      </Stack>
      <Stack row gap={8}>
        <Button {...button} kind="send" icon="whatsapp" label="Order bhejein" onPress={send} />
        <Button
          {...button}
          icon="purchase"
          label="Maal aaya"
          onPress={() => void openPurchaseBill({ supplier, goods })}
        />
      </Stack>
    </Stack>
  )
}

/**
 * Holds no state of its own. Each control reports only the field it changes and the screen merges
 * it into the earlier changes, so unticking a product keeps its typed quantity for when it is
 * ticked again.
 */
function ProductLine(props: { product: Product; wish: Required<Wish>; onChange: (wish: Wish) => void }) {
  const { product, wish, onChange } = props
  const { name, stockQuantity, unit, lowStockAlert } = product
  return (
    <>
      <Checkbox label={name} hideLabel checked={!wish.isLeftOut} onChange={(on) => onChange({ isLeftOut: !on })} />
      <Stack gap={0} grow>
        <Text size="name" twoLines>
          {name}
        </Text>
        <Text size="label" tone={stockQuantity > 0 ? 'warning' : 'danger'}>
          Stock {quantityText(stockQuantity, unit)} (alert {quantityText(lowStockAlert)})
        </Text>
      </Stack>
      <Cell width={86}>
        <NumberField
          label={`Qty: ${name}`}
          hideLabel
          hint="Qty"
          size="small"
          disabled={wish.isLeftOut}
          value={wish.quantity}
          onChange={(quantity) => onChange({ quantity })}
        />
      </Cell>
    </>
  )
}
