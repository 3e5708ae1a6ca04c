import { dotted } from '#core/formats/texts.ts'
import type { GoodsPages } from '#editions/shopTemplate/items/GoodsPages.ts'
import { displayName } from '#editions/shopTemplate/items/item.ts'
import { baseRateFor } from '#editions/shopTemplate/items/rates.ts'
import { priceText } from '#kit/formats/money.ts'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { ClaimStatus } from './claims/ClaimStatus.tsx'
import { isPendingClaim, returnReasons, warrantyNote } from './claims/claim.ts'
import { type AutoPartsStore, autoParts } from './kind.ts'
import { fitsSummary, type Part, primaryPartNo } from './parts/part.ts'
import {
  AlternatesCard,
  FitmentCard,
  fitmentFields,
  numberFields,
  originFields,
  RateRise,
  type ShownPart,
} from './parts/partCards.tsx'

const tools = () => import('./parts/catalogueTools.ts')
const importParts = (books: AutoPartsStore) => async () => (await tools()).importParts(books)
const printLabels = (books: AutoPartsStore, parts: readonly Part[]) => async () =>
  (await tools()).printPartLabels(books, parts)

/** Parts, purchases and claims on the template's pages. */
export const goodsPages: GoodsPages = {
  list: {
    about: (part: Part) => dotted(part.brand, part.origin),
    column: {
      label: 'Part no. / Gari',
      cell: (part: Part) => <TwoLineText title={primaryPartNo(part) || '—'} sub={fitsSummary(part)} />,
    },
    rates: ({ settings: { rate3, mode } }: AutoPartsStore) => [
      ...(rate3 ? ['mechanic'] : []),
      ...(mode === 'retail' ? [] : ['dealer']),
    ],
    tile: (part: Part) => dotted(primaryPartNo(part), part.brand, fitsSummary(part), priceText(part.retail)),
    exported: {
      texts: {
        'Part name': displayName,
        'Part no.': primaryPartNo,
        Brand: (part: Part) => part.brand,
        Gari: fitsSummary,
        Rack: (part: Part) => part.rack,
      },
      rates: {
        Mechanic: (part: Part) => baseRateFor(autoParts, part, 'mechanic'),
        Dealer: (part: Part) => baseRateFor(autoParts, part, 'dealer'),
      },
    },
    deadDays: ({ settings }: AutoPartsStore) => settings.deadDays,
    actions: (books: AutoPartsStore, parts: readonly Part[]) => [
      { label: 'Excel se import', icon: 'upload', run: importParts(books) },
      { label: 'Labels print', icon: 'barcode', run: printLabels(books, parts) },
    ],
  },
  detail: {
    title: displayName,
    mark: (part: Part) => primaryPartNo(part) && ` • ${primaryPartNo(part)}`,
    cards: (shown: ShownPart) => (
      <>
        <FitmentCard {...shown} />
        <AlternatesCard {...shown} />
      </>
    ),
    actions: (books: AutoPartsStore, part: Part) => [
      { label: 'Label', icon: 'barcode', run: printLabels(books, [part]) },
    ],
  },
  form: {
    category: 'engine',
    wholeNumbers: ['warranty'],
    numbers: numberFields,
    details: originFields,
    card: fitmentFields,
  },
  purchase: {
    RateHint: RateRise,
    explainedLine: -1,
    actions: (books: AutoPartsStore) => [{ label: 'Excel se parts import', icon: 'upload', run: importParts(books) }],
  },
  claims: {
    reasons: returnReasons,
    isPending: isPendingClaim,
    Status: ClaimStatus,
    lineNote: (part: Part, bill) => warrantyNote(part.warranty, bill.date),
  },
}
