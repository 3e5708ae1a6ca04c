/*
 * Draws the khata of one customer by feeding the shared KhataPage with balance, rows, buttons and
 * actions, and adds the use of the limit, the ages of the dues and the details. The chosen site is
 * kept in CustomerKhata and narrows the rows, the statement, a new sale and a payment, while the
 * balance at the top stays that of the whole customer. Reminder and statement wait for untilLoaded
 * before they are written. Rows, ages and the oldest due are held back until books.loaded, so no
 * half-counted ages appear.
 */
import { useState } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { openWhatsAppChat, sendPaper } from '#editions/shared/papers/paper.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { money } from '#kit/formats/money.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { untilLoaded } from '../BooksStore.ts'
import { openBill } from '../bills/BillView.tsx'
import { openNewSale } from '../counter/openNewSale.tsx'
import { partyKindOf } from '../items/rates.ts'
import { useTrade } from '../useBooks.ts'
import { agingNow } from './aging.ts'
import { askToDeletePayment } from './askToDeletePayment.ts'
import { customerBalance, customerSites, paidForNoSite } from './balances.ts'
import type { CustomerPages } from './CustomerPages.ts'
import { callActions, deleteAction, KhataPage, PartyGone } from './KhataPage.tsx'
import { customerKhata, oldestDueBucket } from './khata.ts'
import { customerStatement, forNoSite, khataReminderText } from './khataPapers.ts'
import type { TradeCustomer } from './party.ts'
import { editCustomer } from './partyForms.tsx'
import { recordPartyPayment } from './recordPartyPayment.tsx'

/**
 * Takes the record and not its id: the lookup has been done above, so the parts below need no case
 * for a missing customer.
 */
interface Props {
  pages: CustomerPages
  customer: TradeCustomer
}

/**
 * Looks the customer up anew on each render, so a deleted one gives PartyGone and not a khata
 * drawn from an old copy. The lookup has a component of its own because CustomerKhata needs a
 * customer before it runs its hooks.
 */
export function CustomerKhataScreen({ pages, id }: { pages: CustomerPages; id: string }) {
  const customer = useTrade().customers.get(id)
  return customer ? <CustomerKhata pages={pages} customer={customer} /> : <PartyGone name="Customer" />
}

function CustomerKhata({ pages, customer }: Props) {
  const books = useTrade()
  const { back } = usePage()
  const [chosen, choose] = useState('')
  const { uid, name, phone, limit } = customer
  const sites = customerSites(books, uid)
  // A choice counts only while the customer still has that site. If "A" was chosen and the sites
  // are now just "B", this falls back to '', which stands for all sites, without touching the
  // state.
  const site = sites.includes(chosen) ? chosen : ''
  const balance = customerBalance(books, uid)
  // The reminder is about the whole customer, whatever site is chosen. Without the wait it could
  // be written before older documents have been counted.
  const remind = async () => {
    await untilLoaded(books)
    openWhatsAppChat(phone, khataReminderText(books, customer))
  }
  // Without days the statement covers everything. Site and days narrow only the receipt; the text
  // sent with it is the same reminder as above, for the whole customer.
  const sendStatement = async (days?: DateRange) => {
    await untilLoaded(books)
    const receipt = customerStatement(books, customer, { site, days })
    await sendPaper(books.shop, { receipt, text: khataReminderText(books, customer) }, 'a4')
  }
  // The promise is returned and not awaited here, because deleteAction awaits it and checks its
  // result before going back.
  const remove = () => books.db.deleteCustomer(uid)
  // Deleting is refused by the size of the balance, so an advance of 500 blocks it just as a debt
  // of 500 does, and the whole balance counts even while one site is chosen. The payment must stay
  // the last of the buttons, since KhataPage gives the last one its own row and the focus.
  return (
    <KhataPage
      title={name}
      subtitle={dotted(
        partyKindOf(books.kind, customer.kind).customerLabel,
        phone,
        limit > 0 && `Limit ${money(limit)}`,
      )}
      actions={[
        ...callActions(phone),
        { label: 'Nayi sale', icon: 'add', run: () => openNewSale({ cust: uid, site }) },
        { label: 'Badlein', icon: 'edit', run: () => editCustomer(books, pages, customer) },
        ...(pages.actions?.(books, customer) ?? []),
        deleteAction({
          title: 'Customer delete?',
          name,
          refusal: isDue(Math.abs(balance)) && 'Pehle khata clear karein',
          remove,
          done: back,
        }),
      ]}
      states={['AAP NE LENE HAIN', 'AAP NE DENE HAIN', 'KHATA CLEAR']}
      balance={balance}
      figures={<LimitAndAges pages={pages} customer={customer} />}
      buttons={(days) => [
        { label: 'Yaad dihani', icon: 'whatsapp', kind: 'send', run: remind },
        { label: 'Statement', icon: 'a4', run: () => sendStatement(days) },
        {
          label: 'Wasooli',
          icon: 'money_in',
          kind: 'primary',
          run: () => recordPartyPayment(books, 'cust', uid, site),
        },
      ]}
      head={
        sites.length > 0 && (
          <Stack gap={4}>
            <Chips
              label={pages.words.sites}
              choices={['', ...sites].map((value) => ({
                value,
                label: value || `Sab ${pages.words.sites.toLowerCase()} (${sites.length})`,
              }))}
              value={site}
              onChange={choose}
              oneLine
            />
            {site && books.loaded && (
              <>
                <KeyValueRow
                  label={`${books.kind.words.site} "${site}" ka baqi`}
                  value={<Money amount={customerBalance(books, uid, site)} />}
                  tone="danger"
                />
                {paidForNoSite(books, uid) > 0 && (
                  <KeyValueRow label={forNoSite(books)} value={<Money amount={paidForNoSite(books, uid)} />} />
                )}
              </>
            )}
          </Stack>
        )
      }
      rows={books.loaded ? customerKhata(books, uid, site) : undefined}
      sides={['Bill', 'Wasool']}
      onOpen={({ id }) => {
        // A row carries only an id, which may belong to a payment or to a bill. A payment is
        // offered for deletion, a bill is opened, and an id found in neither does nothing.
        const payment = books.payments.get(id)
        if (payment) void askToDeletePayment(books, payment)
        else if (books.bills.get(id)) openBill(id)
      }}
      more={<Details pages={pages} customer={customer} />}
    />
  )
}

/** The text stops at 150 %. */
const mostLimitUse = 1.5

function LimitAndAges({ pages, customer }: Props) {
  const books = useTrade()
  const { uid, limit } = customer
  // The share is held between 0 and 1.5. With a limit of 10,000 a balance of 7,500 gives 0.75, so
  // "75%" in the warning tone; 16,000 gives 1.6, cut to 150% in danger; an advance gives 0. A
  // limit of 0 makes the division meaningless, but the bar below is then not drawn.
  const used = Math.min(Math.max(customerBalance(books, uid) / limit, 0), mostLimitUse)
  // The order must follow the amounts of agingNow, because the position alone ties a label and its
  // tone to an amount.
  const ages = [
    ['0-30 din', 'ink'],
    ['30-60 din', 'warning'],
    [pages.words.oldest, 'danger'],
  ] as const
  return (
    <>
      {limit > 0 && (
        <Stack gap={4}>
          <Text size="label">Limit {Math.round(used * 100)}%</Text>
          <ProgressBar label="Limit" part={used} tone={used >= 1 ? 'danger' : used > 0.7 ? 'warning' : 'success'} />
        </Stack>
      )}
      <Stack row justify="space-between" gap={4} wrap>
        {ages.map(([label, tone], at) => (
          <div key={label}>
            <Text size="name" tone={tone}>
              {books.loaded ? <Money amount={agingNow(books, customer)[at]} /> : '…'}
            </Text>
            <Text size="label">{label}</Text>
          </div>
        ))}
      </Stack>
    </>
  )
}

function Details({ pages, customer }: Props) {
  const books = useTrade()
  const { uid, limit, opening } = customer
  // A bucket of 0 days is a real answer, so the row below tests for undefined and not for a falsy
  // value. While the books load it is undefined too, and no age is claimed.
  const oldest = books.loaded ? oldestDueBucket(books, uid) : undefined
  return (
    <SectionCard title="Maloomat">
      <div>
        <FactRows
          facts={[
            ['Qisam', partyKindOf(books.kind, customer.kind).customerLabel],
            ['Phone', customer.phone],
            ['Shehar', customer.city],
            ['Pata', customer.address],
            ['Salesman', customer.salesman],
            [pages.words.sites, customer.sites.join(', ')],
            ['Limit', limit > 0 ? money(limit) : 'Koi nahi'],
            ['Pichla (shuru ka) baqi', opening ? money(opening) : ''],
            ['Sab se purana baqi', oldest !== undefined && `${oldest} din`, 'warning'],
            ['Note', customer.note],
          ]}
        />
        {pages.info(books, customer)}
      </div>
    </SectionCard>
  )
}
