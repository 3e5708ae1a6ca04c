import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { purchaseLineOf, purchaseTotal } from '#core/purchases/purchaseBill.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { PaymentWay, paidFrom } from '../../closing/PaymentWay.tsx'
import type { garmentsData } from '../data.ts'
import { PiecesGrid, usePieces } from './PiecesGrid.tsx'

/** Takes pieces of an article into stock; with a supplier it is a purchase. */
export function ArticleStockInScreen({ article }: { article: string }) {
  const shop = useShopController()
  const suppliers = useShop((shop) => shop.suppliers)
  const { close } = usePage()
  const pieces = usePieces(article)
  // the uid is the purchase bill's, so that a repeated press stores only one
  const [entry, setEntry] = useState(() => ({
    uid: systemSource.newUid(),
    supplier: '',
    rate: '',
    onKhata: true,
    method: 'cash',
    note: '',
  }))
  const set = (change: Partial<typeof entry>) => setEntry((old) => ({ ...old, ...change }))
  const supplierName = entry.supplier.trim()
  const lines = pieces.lines.map(({ product, quantity }) =>
    purchaseLineOf(product, quantity, typedNumber(entry.rate) || product.purchasePrice),
  )
  const first = pieces.variants[0]?.product

  async function save() {
    if (lines.length === 0) return 'Kam az kam aik size ke pieces likhein.'
    if (supplierName) {
      const { uid, method, onKhata, note } = entry
      const paid = onKhata ? 0 : purchaseTotal(lines)
      const bill = { uid, lines, paid, method, supplierName, note: note.trim(), updateRates: true }
      accepted(await shop.db.savePurchaseBill(bill))
    } else {
      const byId = Object.fromEntries(pieces.lines.map(({ product, quantity }) => [product.id, quantity]))
      accepted(await shop.calls<typeof garmentsData>('garments').saveArticleStock(byId, entry.note))
    }
    close()
    notice(
      `${quantityText(pieces.total)} pcs stock mein add ho gaye${supplierName && ` • purchase bill ${supplierName}`}`,
    )
  }
  return (
    <FormPage
      title={`Stock in • ${article}`}
      isChanged={pieces.total > 0}
      saveLabel={`Stock add karein • ${quantityText(pieces.total)} pcs`}
      save={save}
    >
      <Panes shares={[3, 2]} stackBelow={820} gap={16}>
        <PiecesGrid pieces={pieces} intro="Har size / color ke naye pieces likhein. Chhota number = abhi ka stock." />
        <Stack>
          <Card>
            <Stack>
              <TextField
                label="Supplier (optional)"
                hint="Kis se khareeda? Naya naam khud ban jayega"
                opensKhata
                offers={suppliers.rows.map(({ name }) => name)}
                value={entry.supplier}
                onChange={(supplier) => set({ supplier })}
              />
              {supplierName && (
                <>
                  <NumberField
                    label="Khareed rate / piece"
                    hint={first && `Khali = purana rate ${money(first.purchasePrice)}`}
                    value={entry.rate}
                    onChange={(rate) => set({ rate })}
                  />
                  <Switch
                    label="Udhaar (khate mein)"
                    detail={entry.onKhata ? 'Supplier ke khate mein jud jayega' : paidFrom(entry.method)}
                    on={entry.onKhata}
                    onChange={(onKhata) => set({ onKhata })}
                  />
                  {!entry.onKhata && <PaymentWay value={entry.method} onChange={(method) => set({ method })} />}
                  <KeyValueRow label="Bill total" value={money(purchaseTotal(lines))} />
                </>
              )}
              <TextField label="Note (bill no.)" isPrivate value={entry.note} onChange={(note) => set({ note })} />
            </Stack>
          </Card>
        </Stack>
      </Panes>
    </FormPage>
  )
}
