import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { createDoc } from '#core/database/documents/familyDocs.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { bringBackParty } from '#editions/shopTemplate/parties/bringBackParty.ts'
import { addRecord, changeRecord, neededRecord } from '#editions/shopTemplate/records.ts'
import { takeFromBill } from '#editions/shopTemplate/returns/returnWrites.ts'
import { bills, linesOf, type PharmacyBill, takenFrom } from '../counter/bill.ts'
import { pharmacy } from '../kind.ts'
import { medicines } from '../medicines/medicine.ts'
import { customers, distributors } from '../parties/party.ts'
import { batchKey, countedExpiry, pieceCost, storedBatches } from '../stock/batches.ts'
import { stockMoves } from '../stock/stockMove.ts'
import { cameBack, type PharmacyReturn, type ReturnLine, refundsOf, returns, returnTotal } from './return.ts'

type NewReturn = Pick<PharmacyReturn, 'kind' | 'party' | 'lines' | 'reason'> & Partial<PharmacyReturn>

function storeReturn(tx: Tx, goods: NewReturn, uid?: string): PharmacyReturn {
  const usual = { date: tx.now, bill: '', refund: 'cash', settled: false, note: '', createdAt: tx.now }
  const stored = { ...usual, ...goods, value: roundMoney(returnTotal(goods)) }
  const saved = createDoc(tx, returns, stored, uid)
  bringBackParty(tx, pharmacy, saved.kind, saved.party)
  return saved
}

interface CustomerReturn extends Pick<PharmacyReturn, 'bill' | 'refund' | 'reason'> {
  /** for each line of the bill, in its unit */
  quantities: readonly number[]
}

/** The pieces go back into the batches they were sold from. The same uid twice makes one return. */
export function takeBack(tx: Tx, uid: string, { quantities, ...terms }: CustomerReturn): PharmacyReturn {
  const saved = liveDoc(tx, returns, uid)
  if (saved) return saved
  const bill = neededRecord(tx, bills, terms.bill, 'Bill')
  if (bill.cancelled) refuse('Ye bill cancel ho chuka hai')
  const refund = bill.cust || terms.refund !== 'khata' ? terms.refund : 'cash'
  if (refund === 'khata') neededRecord(tx, customers, bill.cust, bill.custName || 'Customer')
  const earlier = docsWhere(tx, returns, 'bill', bill.uid)
  const back = linesByBatch(bill, quantities, earlier)
  if (back.length === 0) refuse('Wapas ki tadaad likhein')
  const goods = back.map(({ med, base, price }) => ({ item: med, qty: base, f: 1, price }))
  const refunds = refundsOf(bill, goods, cameBack(earlier))
  const lines = back.map(({ price: _, ...line }, at) => ({ ...line, value: refunds[at] }))
  takeFromBill(tx, pharmacy, bill, returnTotal({ lines }))
  return storeReturn(tx, { ...terms, kind: 'cust', party: bill.cust, refund, lines }, uid)
}

/**
 * The pieces by batch, each with its price on the bill. The batch taken last is refilled first, and none gets back more
 * than the bill took from it.
 */
function linesByBatch(bill: PharmacyBill, quantities: readonly number[], earlier: readonly PharmacyReturn[]) {
  const sold = linesOf(bill)
  const room = new Map<string, number>()
  // Pieces without a number are of many batches, which differ by their expiry.
  const placeOf = (med: string, batch: string, exp: number) => `${med}/${batchKey(batch)}/${exp}`
  const addRoom = (place: string, pieces: number) => room.set(place, (room.get(place) ?? 0) + pieces)
  for (const line of sold) for (const { b, e, q } of takenFrom(line)) addRoom(placeOf(line.med, b, e), q)
  for (const { lines } of earlier)
    for (const { med, batch, exp, base } of lines) addRoom(placeOf(med, batch, exp), -base)
  return sold.flatMap((line, at) => {
    const { med, name } = line
    const others = sold.filter((other) => other !== line && other.med === med)
    const back: (Omit<ReturnLine, 'value'> & { price: number })[] = []
    let toPlace = Math.round((quantities[at] ?? 0) * line.f)
    for (const { b, e, q } of [line, ...others].flatMap((one) => takenFrom(one).toReversed())) {
      const place = placeOf(med, b, e)
      const base = Math.min(q, toPlace, room.get(place)!)
      if (base <= 0) continue
      addRoom(place, -base)
      toPlace -= base
      back.push({ med, name, batch: b, exp: e, base, price: line.price / line.f })
    }
    if (toPlace > 0) refuse(`${name}: bill se zyada wapas nahi ho sakta`)
    return back
  })
}

interface PickedBatch {
  med: string
  batch: string
}

/** A batch as it is now, and the line that sends so many of its pieces back at cost: all of them unless given. */
function claimLine(tx: Tx, { med, batch: text, base: wanted }: PickedBatch & { base?: number }) {
  const medicine = neededRecord(tx, medicines, med, 'Dawai')
  const batches = storedBatches(tx, med).flatMap((one) => [one, ...(one.parts ?? [])])
  const batch = batches.find(({ key }) => key === batchKey(text)) ?? refuseBeyondStock(medicine.name)
  const base = wanted ?? batch.stock
  const cost = pieceCost(batch, medicine)
  const value = roundMoney(base * cost)
  return {
    batch,
    cost,
    line: { med, name: medicine.name, batch: batch.text, exp: countedExpiry(batch), base, value },
  }
}

const refuseBeyondStock = (name: string): never => refuse(`${name}: is batch mein itna stock nahi`)

interface Claim extends Pick<PharmacyReturn, 'party' | 'reason' | 'note'> {
  lines: readonly (PickedBatch & { base: number })[]
}

/** Sends goods back to a distributor. The same uid twice makes one claim. */
export function addClaim(tx: Tx, uid: string, claim: Claim): PharmacyReturn {
  const saved = liveDoc(tx, returns, uid)
  if (saved) return saved
  neededRecord(tx, distributors, claim.party, 'Distributor')
  if (claim.lines.length === 0 || claim.lines.some(({ base }) => !(base > 0))) refuse('Wapas ki tadaad likhein')
  for (const group of Map.groupBy(claim.lines, ({ med, batch }) => `${med}/${batchKey(batch)}`).values()) {
    const { batch, line } = claimLine(tx, group[0])
    if (sumOf(group, ({ base }) => base) > batch.stock) refuseBeyondStock(line.name)
  }
  const lines = claim.lines.map((picked) => claimLine(tx, picked).line)
  return storeReturn(tx, { ...claim, kind: 'dist', lines }, uid)
}

/** Empties these batches: one claim for each distributor, and a write-off of what came from none. */
export function makeExpiryReturns(tx: Tx, picked: readonly PickedBatch[]): void {
  const inStock = picked.map((one) => claimLine(tx, one)).filter(({ batch }) => batch.stock > 0)
  if (inStock.length === 0) refuse('In batches ka stock pehle hi nikal chuka hai')
  const medicine = neededRecord(tx, medicines, inStock[0].line.med, 'Dawai')
  const value = sumOf(inStock, ({ line }) => line.value)
  onlyOnce(tx, medicine, `${medicine.name}: expired maal wapas`, value)
  // Whoever knows of this goes on from another record.
  upsertDoc(tx, medicines.write({}, medicine.uid))
  for (const [party, group] of Map.groupBy(inStock, ({ batch }) => batch.dist)) {
    if (party) storeReturn(tx, { kind: 'dist', party, reason: 'expiry', lines: group.map(({ line }) => line) })
    else for (const { line, cost } of group) writeOff(tx, line, cost)
  }
}

function writeOff(tx: Tx, { med, batch, exp, base }: ReturnLine, tp: number): void {
  const move = { med, batch, exp, qty: -base, tp, reason: 'expired', note: 'Expiry' }
  addRecord(tx, stockMoves, tx.newDocId(stockMoves.prefix), move)
}

export function setClaimSettled(tx: Tx, uid: string, settled: boolean): void {
  changeRecord(tx, returns, uid, { settled }, 'Claim')
}
