import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { KeyValueRow } from '../../kit/surfaces/KeyValueRow.tsx'
import { Money } from '../../kit/surfaces/Money.tsx'
import { Text } from '../../kit/surfaces/Text.tsx'
import { GarmentsDay } from '../../store/garments/GarmentsDay.tsx'
import { Amount } from '../home/Amount.tsx'
import { useDayFigures } from '../home/useDayFigures.ts'
import { useMenu } from '../menu/useMenu.ts'
import css from './DaySummaryPanel.module.css'
import { Reminders } from './Reminders.tsx'

interface Props {
  hidden: boolean
}

/** How the day adds up, and what should not be forgotten. */
export function DaySummaryPanel({ hidden }: Props) {
  const kind = useShop(kindOf)
  const Day = kind === 'mobile' ? MobileDay : kind === 'garments' ? GarmentsDay : StoreDay
  return (
    <aside className={css.panel} aria-label="Aaj ka hisaab">
      <Day hidden={hidden} />
      <Reminders hidden={hidden} />
    </aside>
  )
}

function StoreDay({ hidden }: Props) {
  const { opener } = useMenu()
  const figures = useDayFigures()?.figures
  const outgoing = figures && figures.expenses + figures.supplierPaid
  const amount = (value: number | undefined) => <Amount amount={value} hidden={hidden} />
  return (
    <>
      <Text as="h2" size="heading">
        Galla hisaab • {figures?.bills ?? '…'} bill
      </Text>
      <KeyValueRow icon="sale" label="Sale" value={amount(figures?.sales)} />
      <KeyValueRow icon="profit" label="Munafa" tone="success" value={amount(figures?.profit)} />
      <KeyValueRow icon="due_list" label="Udhaar diya" tone="danger" value={amount(figures?.udhaarGiven)} />
      <KeyValueRow icon="cash_in" label="Wasooli" value={amount(figures?.wasooli)} />
      <KeyValueRow
        icon="expense"
        label="Kharcha + supplier"
        value={<Amount amount={outgoing} sign="−" hidden={hidden} />}
      />
      <KeyValueRow
        total
        icon="closing"
        label="Galla (aaj)"
        tone="primary"
        value={amount(figures?.expected)}
        onOpen={opener('dayClosing')}
      />
    </>
  )
}

function MobileDay({ hidden }: Props) {
  const day = useDayFigures()?.mobile
  const hasServices = useMenu().has('services')
  const rows: [icon: string, label: string, sale: number | undefined, profit: number | undefined][] = [
    ['phone', 'Mobiles', day?.mobilesSale, day?.mobilesProfit],
    ['accessories', 'Accessories', day?.accessoriesSale, day?.accessoriesProfit],
    ['repair', 'Repair', day?.repairSale, day?.repairProfit],
    ['sim', 'Load', day?.loadSale, day?.loadProfit],
  ]
  if (hasServices) rows.push(['service', 'Service', day?.servicesSale, day?.servicesProfit])
  return (
    <>
      <Text as="h2" size="heading">
        Aaj ka hisaab • Cash <Amount amount={day?.cashInHand} hidden={hidden} />
      </Text>
      {rows.map(([icon, label, sale, profit]) => (
        <KeyValueRow
          key={label}
          icon={icon}
          label={label}
          value={
            <>
              <Amount amount={sale} hidden={hidden} />{' '}
              {profit !== undefined && (
                <Text as="span" size="label" tone="success">
                  <Money amount={profit} sign="+" prefix="" hidden={hidden} />
                </Text>
              )}
            </>
          }
        />
      ))}
    </>
  )
}
