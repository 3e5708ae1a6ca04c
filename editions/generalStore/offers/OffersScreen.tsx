import { useMemo } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { isRunning, type Offer, offers } from '#core/sales/offers/offer.ts'
import { type OfferUse, offerUsage } from '#core/sales/offers/offerUsage.ts'
import { saleExtras } from '#core/sales/saleExtras.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { OfferEditor, offerKinds } from './OfferEditor.tsx'

const editOffer = (offer?: Offer) => openPage(<OfferEditor offer={offer} />)

/** The shop's offers, whether they run, and what they have given away. */
export function OffersScreen() {
  const all = useDocs(offers)
  const bills = useDocs(saleExtras)
  const sales = useShop((shop) => shop.sales)
  const usage = useMemo(() => {
    const titles = all.rows.map(({ title }) => title)
    // an exchange has put what stayed on a new bill
    const kept = bills.rows.filter(({ uid }) => !sales.byUid(uid.slice(saleExtras.prefix.length))?.isReturned)
    return bills.loaded ? offerUsage(kept, titles) : undefined
  }, [all, bills, sales])
  return (
    <ListPage
      title="Sale / Offers"
      rows={all.rows}
      rowKey={(offer) => offer.uid}
      onOpen={editOffer}
      rowHeight={80}
      row={(offer) => <OfferRow offer={offer} use={usage && (usage.get(offer.title) ?? { bills: 0, discount: 0 })} />}
      add={{ label: 'Naya offer', icon: 'add', run: () => editOffer() }}
      empty={{
        icon: 'discount',
        title: 'Abhi koi offer nahi',
        text: 'Offer banayein, discount checkout khud nikalega.',
      }}
    />
  )
}

function valueText({ kind, percent, buyQty, freeQty, fixedPrice }: Offer): string {
  if (kind === 'bxgy') return `${buyQty} lein, ${freeQty} free`
  return kind === 'fixed' ? `Har piece ${money(fixedPrice)}` : `${quantityText(percent)}% off`
}

/** `use` is missing while the bills are loading. */
function OfferRow({ offer, use }: { offer: Offer; use: OfferUse | undefined }) {
  const running = isRunning(offer, Date.now())
  const { icon } = offerKinds.find(({ value }) => value === offer.kind) ?? offerKinds[0]
  const scope = offer.articles.join(', ') || offer.category || 'Sab items'
  const end = offer.endMs > 0 ? ` • ${dateText(offer.endMs)} tak` : ''
  return (
    <>
      <IconBadge icon={icon} tone={running ? 'success' : 'neutral'} round />
      <Stack gap={0} grow>
        <TwoLineText title={offer.title} sub={`${valueText(offer)} • ${scope}${end}`} wrapsSub />
        <Text size="small" tone={running ? 'success' : 'muted'}>
          {running ? 'Chalu' : 'Band'} • {use ? `${use.bills} bill • ${money(use.discount)} discount` : '…'}
        </Text>
      </Stack>
    </>
  )
}
