import { expect, test, vi } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { askItemPaid, askItemReceived, paidAlready } from '#editions/ticketAgency/expenses/itemMoney.ts'
import { advanceOf } from '#editions/ticketAgency/ledger/account.ts'
import { cashByMode } from '#editions/ticketAgency/ledger/periodFigures.ts'
import { findDuplicatePayment } from '#editions/ticketAgency/payments/findDuplicatePayment.ts'
import { saveTicket } from '#editions/ticketAgency/tickets/saveTicket.ts'
import { editDraft } from '#editions/ticketAgency/tickets/ticketDraft.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { agent, supplier, testAgency } from './testAgency.ts'

vi.mock('#kit/overlays/chooseOption.tsx')
vi.mock('#kit/overlays/notice.ts')

/** A ticket of 10,000 in the form, and what its buyer paid into his account before. */
test.each([
  ['whole advance', 10_000, 'advance', { cash: 10_000, advance: 0, owes: 0 }],
  ['part of the price', 4_000, 'advance', { cash: 10_000, advance: 0, owes: 0 }],
  ['more than the price', 12_000, 'advance', { cash: 12_000, advance: 2_000, owes: 0 }],
  ['advance that is kept for another ticket', 10_000, 'cash', { cash: 20_000, advance: 10_000, owes: 0 }],
  ['nothing', 0, undefined, { cash: 10_000, advance: 0, owes: 0 }],
])('a new ticket counts no money twice: %s', async (_, paid, answer, after) => {
  const agency = await testAgency()
  const { calls, payment, ledger, shop, ticket } = agency
  if (paid > 0) accepted(await calls.addPayment('pay_1', payment({ amount: paid })))
  vi.mocked(chooseOption).mockReset().mockResolvedValueOnce(answer)
  const draft = { ...editDraft(ticket(), ledger().records.profile), payType: 'full' as const, rcv: '' }
  expect(await saveTicket(shop, { uid: 'tix_1', takeIn: () => {} }, draft)).toBeUndefined()
  expect(chooseOption).toHaveBeenCalledTimes(paid > 0 ? 1 : 0)
  const account = ledger().accountOf(agent)
  expect({
    cash: cashByMode(ledger()).get('Cash'),
    advance: advanceOf(account),
    owes: account.receivable.total,
  }).toEqual(after)
})

test.each([
  ['the price that the form proposes', {}],
  ['what was typed', { rcv: '10000' }],
  ['what came by bank', { mode: 'Bank' as const }],
])('an Enter too many on a ticket does not take %s from the advance', async (_, typed) => {
  const { calls, payment, ledger, shop, ticket } = await testAgency()
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  vi.mocked(chooseOption).mockReset()
  const draft = { ...editDraft(ticket(), ledger().records.profile), payType: 'full' as const, rcv: '', ...typed }
  await saveTicket(shop, { uid: 'tix_1', takeIn: () => {} }, draft)
  expect(chooseOption).toHaveBeenCalledWith(expect.objectContaining({ asksForChoice: true }))
})

test('what a buyer paid for his ticket in "Payments" is not received once more when the ticket is edited', async () => {
  const { calls, payment, ledger, shop, issue } = await testAgency()
  const edit = await issue('tix_1')
  const draft = () => editDraft(edit, ledger().records.profile)
  const save = (rcv: string) => saveTicket(shop, { uid: edit.uid, edit, takeIn: () => {} }, { ...draft(), rcv })
  vi.mocked(chooseOption).mockReset().mockResolvedValueOnce(undefined).mockResolvedValueOnce('advance')
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  expect([await save('10000'), await save('10000')]).toEqual(['Received', undefined])
  expect(cashByMode(ledger()).get('Cash')).toBe(10_000)
})

test.each([
  ['more comes in', '3000', undefined, 3_000],
  ['all of it is typed', '5000', 'advance', 3_000],
  ['all of it came in new', '5000', 'cash', 5_000],
])('of a visa for 5,000 the buyer has paid 2,000 in "Payments": %s', async (_, typed, answer, received) => {
  const { calls, payment, ledger } = await testAgency()
  const visa = { date: Date.now(), supplier, soldTo: agent, item: 'Visa', detail: '', ref: '', mode: 'Cash' } as const
  const values = { ...visa, buy: 3_000, sale: 5_000, paid: 0, received: 0 }
  vi.mocked(chooseOption).mockReset().mockResolvedValue(answer)
  accepted(await calls.addPayment('pay_1', payment({ amount: 2_000 })))
  expect(await askItemReceived(ledger(), { ...values, received: Number(typed) }, undefined)).toBe(received)
  accepted(await calls.addBuy('buy_1', values))
  const stored = ledger().records.buys.get('buy_1')
  expect(await askItemReceived(ledger(), { ...values, received: Number(typed) }, stored)).toBe(received)
  expect(chooseOption).toHaveBeenCalledTimes(answer ? 2 : 0)
  for (const [question] of vi.mocked(chooseOption).mock.calls) expect(question).toMatchObject({ asksForChoice: true })
})

test.each([
  ['paid in "Payments"', '1000', undefined, 1_000],
  ['paid in "Payments"', '3000', 'advance', 1_000],
  ['paid in "Payments"', '3000', 'cash', 3_000],
  ['from before the program', '3000', 'advance', 1_000],
])('for a visa of 3,000 its supplier has an advance of 2,000, %s: of %s typed as paid, %s', async (...row) => {
  const [from, typed, answer, paid] = row
  const { calls, payment, ledger, source } = await testAgency()
  const advance = payment({ dir: 'out', party: supplier, amount: 2_000 })
  accepted(
    await (from.startsWith('paid')
      ? calls.addPayment('pay_1', advance)
      : calls.editParty(supplier, { opening: 2_000 })),
  )
  vi.mocked(chooseOption).mockReset().mockResolvedValue(answer)
  const visa = { date: source.time, supplier, soldTo: '', item: 'Visa', detail: '', ref: '', mode: 'Cash' } as const
  const values = { ...visa, buy: 3_000, sale: 5_000, paid: Number(typed), received: 0 }
  expect(await askItemPaid(ledger(), values, undefined)).toBe(paid)
  expect(chooseOption).toHaveBeenCalledTimes(answer ? 1 : 0)
})

test.each([
  ['today', 0, 'now', undefined],
  ['of last week, which had it', 7, 'then', undefined],
  ['of last week, which did not', 7, 'now', 'Received'],
])('money that is typed into a ticket of another day is asked about: one %s', async (_, days, paid, wentBackTo) => {
  const { ledger, shop, issue } = await testAgency()
  const edit = await issue('tix_1', { date: Date.now() - days * dayLength })
  vi.mocked(chooseOption).mockReset().mockResolvedValue(paid)
  const draft = { ...editDraft(edit, ledger().records.profile), rcv: '10000' }
  expect(await saveTicket(shop, { uid: edit.uid, edit, takeIn: () => {} }, draft)).toBe(wentBackTo)
  expect(chooseOption).toHaveBeenCalledTimes(days > 0 ? 1 : 0)
})

test('what the supplier of a visa got in "Payments" is paid in its list, and not paid once more when it is edited', async () => {
  const { calls, payment, ledger, source } = await testAgency()
  const visa = { date: source.time, supplier, soldTo: '', item: 'Visa', detail: '', ref: '', mode: 'Cash' } as const
  const values = { ...visa, buy: 3_000, sale: 5_000, paid: 1_000, received: 0 }
  accepted(await calls.addBuy('buy_1', values))
  const stored = () => ledger().records.buys.get('buy_1')!
  const allows = (paid: number, buy = 3_000) => !paidAlready(ledger(), { ...values, buy, paid }, stored())
  expect([ledger().itemPaid(stored()), allows(3_000)]).toEqual([1_000, true])
  accepted(await calls.addPayment('pay_1', payment({ dir: 'out', party: supplier, amount: 2_000 })))
  expect([ledger().itemPaid(stored()), allows(1_000), allows(3_000), allows(1_500, 3_500)]).toEqual([
    3_000,
    true,
    false,
    true,
  ])
})

test.each([10_000, 0])(
  'who was paid his refund in "Payments" before it is entered, and had paid %d with the ticket, owes what is paid back again',
  async (received) => {
    const { calls, payment, ledger, issue } = await testAgency()
    accepted(await calls.editParty(agent, { alsoSupplier: false }))
    const ticket = await issue('tix_1', { received })
    if (received === 0) accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
    expect(ledger().owedBeforeRefund(ticket)).toBe(0)
    accepted(await calls.addPayment('pay_2', payment({ dir: 'out', amount: 8_000 })))
    expect(ledger().owedBeforeRefund(ticket)).toBe(8_000)
  },
)

test.each([
  ['costs less', { sell: '9000' }, 'Ticket update ho gaya • Rs 1,000 Al-Noor ke khate mein jama'],
  ['is somebody else’s', { soldTo: supplier }, 'Ticket update ho gaya • Rs 10,000 Al-Noor ke khate mein jama'],
  ['has another note', { remarks: 'Window' }, 'Ticket update ho gaya'],
])('whose money is free once a ticket that is paid in "Payments" %s reads so', async (_, change, told) => {
  const { calls, payment, ledger, shop, issue } = await testAgency()
  const edit = await issue('tix_1')
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  const draft = { ...editDraft(edit, ledger().records.profile), ...change }
  await saveTicket(shop, { uid: edit.uid, edit, takeIn: () => {} }, draft)
  expect(notice).toHaveBeenLastCalledWith(told)
})

test('a payment is asked about when its money was taken that day already, by another payment or with an entry', async () => {
  const { calls, payment, ledger, issue, refund, source } = await testAgency()
  const ticket = await issue('tix_1', { received: 10_000 })
  accepted(await refund(ticket, { rfCust: 8_000, rfPaid: 8_000 }))
  const item = { date: source.time, soldTo: agent, detail: '', ref: '', mode: 'Cash', buy: 3_000, sale: 5_000 } as const
  accepted(await calls.addBuy('buy_1', { ...item, item: 'Visa', supplier, paid: 0, received: 4_000 }))
  accepted(await calls.addBuy('buy_2', { ...item, item: 'Car', supplier: agent, paid: 2_000, received: 0 }))
  accepted(await calls.addPayment('pay_1', payment({ amount: 700, ref: 'TRX-1' })))
  const twinOf = (values: Parameters<typeof payment>[0], uid = 'pay_2') =>
    findDuplicatePayment(ledger().accountOf(agent), uid, payment(values))?.ref
  expect([twinOf({ amount: 10_000 }), twinOf({ amount: 700 })]).toEqual(['K7QX2M', 'TRX-1'])
  const gone = [8_000, 2_000].map((amount) => twinOf({ amount, dir: 'out' }))
  expect([twinOf({ amount: 4_000 }), ...gone]).toEqual(['Visa', 'K7QX2M', 'Car'])
  const others = [
    { amount: 10_000, dir: 'out' as const },
    { amount: 10_000, date: source.time + dayLength },
    { amount: 9_000 },
  ]
  expect([...others.map((values) => twinOf(values)), twinOf({ amount: 700 }, 'pay_1')]).toEqual(
    Array(4).fill(undefined),
  )
})
