/*
 * Fills the template's dashboard with what a hardware shop needs: deliveries, expenses and a set
 * of menu tiles. Deliveries are split into running ones and those that arrived today; the card
 * lists both, while the banner counts just the running ones. Tiles of optional features depend on
 * the shop's settings.
 */
import { dotted } from '#core/formats/texts.ts'
import { openNewSale } from '#editions/shopTemplate/counter/openNewSale.tsx'
import { DeliveriesCard } from '#editions/shopTemplate/dashboard/DeliveriesCard.tsx'
import { TradeDashboard } from '#editions/shopTemplate/dashboard/TradeDashboard.tsx'
import { hasArrived, isRunning } from '#editions/shopTemplate/deliveries/delivery.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { tradeBadges } from '#editions/shopTemplate/shell/tradeShell.tsx'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { useToday } from '#shell/home/useToday.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import type { hardware } from '../kind.ts'
import { entries } from '../menu.ts'
import { expensesIn } from '../reports/hardwareReports.ts'

export function HardwareDashboard() {
  const books = useBooks<typeof hardware>()
  const today = useToday()
  // Each of these switches guards one tile below; when it is off, the list holds the falsy setting
  // in place of the menu entry.
  const { rateBoard, shadeCards, godam, exp, closing } = books.settings
  const badges = tradeBadges(books)
  // Has no date limit, so an unfinished delivery of an earlier day stays in view and in the count.
  const running = books.deliveries.rows.filter(isRunning)
  // Counts within the running deliveries: steps 1, 2 and 2 give two on the way and one being
  // loaded. The banner's title counts them all, whatever their step.
  const atStep = (wanted: number) => running.filter(({ step }) => step === wanted).length
  // Compares with the start of the day, so arrived deliveries dated before today drop out of the
  // card.
  const arrivedToday = books.deliveries.rows.filter((delivery) => delivery.date >= today.start && hasArrived(delivery))
  return (
    <TradeDashboard
      receivable={{ label: 'Thekedar / Udhaar (lena)', short: 'Thekedar baqi', parties: 'customers' }}
      expenses={expensesIn(books)}
      list={
        <DeliveriesCard
          title="Aaj ki delivery"
          empty="Aaj koi delivery nahi"
          deliveries={[...running, ...arrivedToday]}
          whom={({ site, cust }) => site || customerName(books, cust)}
          detail={({ vehicle, driver, items }) => dotted(vehicle || driver, items)}
        />
      }
      action={{ label: 'Quotation', icon: 'quotation', run: () => openNewSale({ asQuotation: true }) }}
      deliveries={
        running.length > 0 && {
          icon: 'delivery',
          tone: 'info',
          title: `Aaj ${running.length} delivery site par jani hain`,
          text: `${atStep(2)} raste mein • ${atStep(1)} load ho raha`,
          // Leads to the same menu entry as the delivery tile.
          onOpen: () => openEntry(entries.del),
        }
      }
      tiles={[
        entries.sale,
        { ...entries.quo, label: 'Quotation', ...badges.quotations },
        shadeCards && entries.shade,
        { ...entries.calc, label: 'Calculator' },
        { ...entries.items, label: 'Stock / Maal', ...badges.short },
        entries.pur,
        { ...entries.cust, label: 'Thekedar Khata' },
        { ...entries.del, ...badges.deliveries },
        entries.ret,
        godam && entries.godam,
        rateBoard && entries.rate,
        exp && entries.exp,
        closing && entries.close,
        entries.rep,
        entries.set,
      ]}
      tool={entries.calc}
    />
  )
}
