/*
 * Turns a typed text, a camera picture or a scanner's code into a line on the bill. Scanner codes
 * go to scanToCart and sellUnit through two separate listeners, while the camera and the Enter key
 * try the same two here in a fixed order. The query belongs to the parent: a successful sale
 * empties it through onChange, and a failed one leaves the text in the field, selected.
 */
import type { RefObject } from 'react'
import type { Product } from '#core/products/product.ts'
import { scanToCart } from '#core/sales/cart/cart.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { recordMeant } from '#kit/formats/matchesSearch.ts'
import type { ListCursor } from '#kit/keyboard/useListCursor.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { addToBill, shelfProducts, shelfTexts } from './shelf.ts'
import { useUnitSale } from './useUnitSale.ts'

interface Props {
  field: RefObject<(HTMLInputElement & HTMLTextAreaElement) | null>
  query: string
  onChange: (query: string) => void
  cursor: Pick<ListCursor, 'chosen' | 'isOn'>
}

/** Takes what is typed or scanned: a barcode, else the item that it names. */
export function CounterSearch({ field, query, onChange, cursor }: Props) {
  const shop = useShopController()
  const tellUnknown = (code: string) => notice(`Nahi mila: ${code}`, true)
  const sellUnit = useUnitSale()
  useScans((code) => scanToCart(shop, code) !== undefined, { alsoCovered: true, searchField: field })
  useScans(sellUnit, { searchField: field })

  const scan = async () => {
    const code = await cameraScan()
    // The order counts: sellUnit is tried after the cart has found nothing for the code, and the
    // notice comes when both fail. Without a code from the camera nothing happens.
    if (code && !scanToCart(shop, code) && !sellUnit(code)) tellUnknown(code)
  }
  const take = async (typed: string) => {
    const code = typed.trim()
    if (!code) return
    // a barcode may have been scanned after text that was left in the field
    const codes = [code, ...(code.match(/\d{6,}$/) ?? [])]
    // Stops at the first code that sells, so one Enter adds one item. "cheeni 12345678" is tried
    // whole, then as "12345678"; a tail of fewer than six digits is not tried alone.
    if (codes.some((one) => scanToCart(shop, one))) return onChange('')
    // search again, because the list on the screen may lag one letter behind
    const found = shelfProducts(shop, code)
    const texts = (one: Product) => shelfTexts(shop, one)
    const meant = recordMeant(found, code, texts, { showsMark: cursor.isOn })
    // The row chosen with the cursor goes before the best guess; its place is looked up in the
    // fresh result, not in the list on the screen.
    const product = cursor.chosen === undefined ? meant : found[cursor.chosen]
    if (product && (await addToBill(shop, product))) return onChange('')
    // With matches but no sale, no notice is given: the text stays for the user to narrow down or
    // choose from.
    if (found.length === 0) {
      if (sellUnit(code)) return onChange('')
      tellUnknown(code)
    }
    // select the text, so that the next scan replaces it
    field.current?.select()
  }
  return (
    <Stack row gap={8} align="stretch">
      <Stack grow>
        <SearchField
          ref={field}
          label="Item ya barcode"
          hint="Search / type barcode + Enter"
          value={query}
          onChange={onChange}
          onSubmit={take}
        />
      </Stack>
      <Button icon="barcode" iconOnly label="Scan to cart" enter="skip" onPress={scan} />
    </Stack>
  )
}
