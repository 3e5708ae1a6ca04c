import { amountText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop } from '#core/shop/useShop.ts'
import { QrCode } from '#documents/codes/Code.tsx'
import { money } from '#kit/formats/money.ts'
import { stemOf } from '../../papers/handOut.ts'
import { agencyAddressLine, agencyDisplayName, agencyPhoneLine } from '../../papers/letterhead.ts'
import { AgencyLogo } from '../../papers/PrintPage.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { Contact, flyerSheet, joined, Kaaba, Skyline, StarPattern } from '../flyers/flyerParts.tsx'
import css from './packagePapers.module.css'
import { isOnSale, offeredRates, packagePerPilgrimPrice, packageStatus, type UmrahPackage } from './umrahPackage.ts'

export function packageShareText(shop: ShopController, offer: UmrahPackage): string {
  const line = (label: string, text: string) => text && `${label}${text}`
  const price = packagePerPilgrimPrice(offer)
  const paragraphs = [
    [`🕋 *${offer.name}*`, lengthAndAirline(offer)],
    [line('🏨 Makkah: ', offer.makkah_hotel), line('🏨 Madinah: ', offer.madinah_hotel), line('✅ ', offer.details)],
    [
      price > 0 ? `💰 *${money(price)}* per pilgrim` : '',
      ...offeredRates(offer).map(({ label, amount }) => `• ${label}: ${money(amount)}`),
    ],
    [`*${agencyDisplayName(shop)}*`, line('📞 ', agencyPhoneLine(shop)), line('📍 ', agencyAddressLine(shop))],
  ]
  return joined(
    '\n\n',
    paragraphs.map((lines) => joined('\n', lines)),
  )
}

const daysText = ({ days }: UmrahPackage) => (days > 0 ? `${days} Days` : '')
const lengthAndAirline = (offer: UmrahPackage) => joined(' • ', [daysText(offer), offer.airline])

export const printPackageFlyer = (shop: ShopController, offer: UmrahPackage): Promise<void> =>
  showTourShareSheet(shop, {
    ...flyerSheet,
    title: `Flyer — ${offer.name}`,
    stem: `Flyer_${stemOf(offer.name)}`,
    text: packageShareText(shop, offer),
    page: <PackageFlyer offer={offer} />,
  })

function PackageFlyer({ offer }: { offer: UmrahPackage }) {
  const [agency, phone] = [useShop(agencyDisplayName), useShop(agencyPhoneLine)]
  const hotels = Object.entries({ Makkah: offer.makkah_hotel, Madinah: offer.madinah_hotel }).filter(([, name]) => name)
  const [rates, price] = [offeredRates(offer), packagePerPilgrimPrice(offer)]
  if (rates.length === 0 && price > 0) rates.push({ label: 'Per Pilgrim', amount: price })
  return (
    <div className={css.paper}>
      <div className={css.hero}>
        <StarPattern />
        <span className={css.emblem}>{useShop(shopLogo) ? <AgencyLogo side={76} /> : <Kaaba size={60} />}</span>
        <strong dir="auto">{offer.name}</strong>
        <span className={css.length}>{lengthAndAirline(offer)}</span>
        <Skyline />
      </div>
      <div className={css.offer}>
        <div className={css.hotels}>
          {hotels.map(([city, name]) => (
            <span key={city}>
              {city} Hotel<b dir="auto">{name}</b>
            </span>
          ))}
        </div>
        <div>
          {rates.map(({ label, amount }) => (
            <div key={label} className={css.rate}>
              {label}
              <b>{money(amount)}</b>
            </div>
          ))}
        </div>
        {offer.details && <p dir="auto">{offer.details}</p>}
      </div>
      <div className={css.contact} data-keep="">
        <div>
          <strong>{agency}</strong>
          <Contact icon="call" text={phone} />
          <Contact icon="map" text={useShop(agencyAddressLine)} />
        </div>
        <span className={css.code}>
          <QrCode text={`${offer.name} | ${agency} ${phone}`.slice(0, longestCodeText)} size={100} />
        </span>
      </div>
      <p className={css.terms}>Rates are per person and subject to availability of seats and rooms.</p>
    </div>
  )
}

/** A longer text makes a code too fine for a phone to read at this size. */
const longestCodeText = 200

export const printPackagesCatalog = (shop: ShopController, packages: readonly UmrahPackage[]): Promise<void> =>
  showTourShareSheet(shop, {
    ...flyerSheet,
    title: `Packages Catalog (${packages.length})`,
    stem: 'packages_catalog',
    page: <Catalogue packages={packages} />,
  })

function Catalogue({ packages }: { packages: readonly UmrahPackage[] }) {
  return (
    <div className={css.paper}>
      <div className={css.masthead}>
        <StarPattern />
        {useShop(shopLogo) && (
          <span className={css.code}>
            <AgencyLogo side={56} />
          </span>
        )}
        <div>
          <strong>{useShop(agencyDisplayName)}</strong>
          <span>Umrah Packages &amp; Rates</span>
        </div>
      </div>
      <div className={css.entries}>
        {packages.map((offer) => (
          <CatalogueEntry key={offer.uid} offer={offer} />
        ))}
      </div>
      <div className={css.foot} data-keep="">
        <Contact icon="call" text={useShop(agencyPhoneLine)} />
        <Contact icon="map" text={useShop(agencyAddressLine)} />
      </div>
    </div>
  )
}

const CatalogueEntry = ({ offer }: { offer: UmrahPackage }) => (
  <div className={css.entry} data-keep="">
    <div>
      <strong>
        <bdi>{offer.name}</bdi>
        {offer.days > 0 && `  •  ${daysText(offer)}`}
        {!isOnSale(offer) && `  •  ${packageStatus(offer)}`}
      </strong>
      <span>{`Makkah: ${offer.makkah_hotel || '—'}   |   Madinah: ${offer.madinah_hotel || '—'}`}</span>
      {offer.details && <bdi className={css.details}>{offer.details}</bdi>}
      <div className={css.rates}>
        {offeredRates(offer).map(({ label, amount }) => (
          <span key={label}>
            {label}: <b>{amountText(Math.round(amount))}</b>
          </span>
        ))}
      </div>
    </div>
    {packagePerPilgrimPrice(offer) > 0 && (
      <span className={css.price}>
        Per pilgrim<b>{money(packagePerPilgrimPrice(offer))}</b>
      </span>
    )}
  </div>
)
