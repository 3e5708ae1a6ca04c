/*
 * Builds a sheet of table cards, each with the shop's name, a QR code and the table's name, and
 * passes it to the print widget as one job.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { QrCode } from '#documents/codes/Code.tsx'
import { printChildren } from '#documents/print/printWidget.ts'
import css from './QrCard.module.css'

interface QrCard {
  /** the table's */
  name: string
  /**
   * Becomes the QR code and also the card's React key, so no two cards may share a link.
   */
  link: string
}

/** Prints a card for each table, which its guests scan to see the menu. */
export const printQrCards = (shop: ShopController, shopName: string, cards: readonly QrCard[]): Promise<unknown> =>
  printChildren(
    shop,
    <div>
      {cards.map(({ name, link }) => (
        <div key={link} className={css.card}>
          <div className={css.frame}>
            <span className={css.shop}>{shopName}</span>
            <span>Scan karein • Menu dekhein • Order karein</span>
            <div className={css.code}>
              <QrCode text={link} size="100%" />
            </div>
            <span className={css.table}>TABLE {name}</span>
          </div>
        </div>
      ))}
    </div>,
    'table_qr_cards',
  )
