import { useEffect, useRef } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { packOf } from '#core/products/packsAndExtras.ts'
import { isUsablePack } from '#core/products/productPack.ts'
import { useShop } from '#core/shop/useShop.ts'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { money, priceText } from '#kit/formats/money.ts'
import { focusField } from '#kit/keyboard/focus.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type DraftLine, lineAmount, withPack } from './purchaseDraft.ts'

interface Props {
  line: DraftLine
  isReturn: boolean
  /** a new value moves the cursor to the quantity */
  focus: object | undefined
  onChange: (line: DraftLine) => void
  onRemove: () => void
}

/** One product of the bill with its quantity and rates. */
export function PurchaseLineCard({ line, isReturn, focus, onChange, onRemove }: Props) {
  const product = useShop((shop) => shop.products.get(line.product.id)) ?? line.product
  const pack = useShop((shop) => packOf(shop, product))
  const quantityField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  useEffect(() => {
    if (focus) focusField(quantityField.current)
  }, [focus])
  const unit = line.pack?.name ?? product.unit
  const field = (key: 'quantity' | 'rate' | 'saleRate') => ({
    size: 'small' as const,
    value: line[key],
    onChange: (text: string) => onChange({ ...line, [key]: text }),
  })
  const stock = quantityText(product.stockQuantity, product.unit)
  return (
    <Card flat space="small">
      <Stack gap={8}>
        <Stack row>
          <TwoLineText
            title={product.name}
            sub={`Abhi stock ${stock} • purani khareed ${money(product.purchasePrice, { decimals: 2 })}`}
            wrapsSub
          />
          <Text size="lineTotal">
            <Money amount={lineAmount(line)} />
          </Text>
          <RemoveButton label="Hatayein" enter="skip" onPress={onRemove} />
        </Stack>
        {isUsablePack(pack) && (
          <Segmented
            label="Unit"
            choices={[
              { value: false, label: product.unit },
              { value: true, label: `${pack.name} (${quantityText(pack.size)})` },
            ]}
            value={!!line.pack}
            onChange={(inPacks) => onChange(withPack(line, inPacks ? pack : undefined))}
          />
        )}
        <Panes shares={[3, 2]} stackBelow={480}>
          <Panes stackBelow={0}>
            <NumberField label={`Qty (${unit})`} ref={quantityField} {...field('quantity')} />
            <NumberField label={`Rate / ${unit}`} {...field('rate')} />
          </Panes>
          {!isReturn && (
            <NumberField
              label={`Nayi sale rate ${line.pack ? `/ ${product.unit} ` : ''}(agar badli)`}
              hint={`Sale ${money(product.salePrice, { prefix: '' })}`}
              help={pack && line.saleRate ? `${pack.name} ${priceText(pack.rate)} ka hi rahega` : undefined}
              {...field('saleRate')}
            />
          )}
        </Panes>
      </Stack>
    </Card>
  )
}
