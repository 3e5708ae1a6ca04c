import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { fallsShort } from '#core/formats/tolerances.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { findRecord, recordsWhere, requireRecord } from '../../access/record.ts'
import { paymentAccount } from '../../posting/accounts.ts'
import {
  addActivity,
  type Batch,
  openBatch,
  openSave,
  type SaveAs,
  softDelete,
  stampRecord,
} from '../../posting/batch.ts'
import { type LineDetails, postLedgerLine, postReversal } from '../../posting/ledgerLine.ts'
import { isRepeated, type Payment, paymentTarget, receiptValues, requireAmount } from '../../posting/payment.ts'
import { postings } from '../../posting/postings.ts'
import { removeAutoPurchase, syncAutoPurchase } from '../payments/supplierPosting.ts'
import { groupMembers, pilgrims } from '../pilgrims/pilgrim.ts'
import { type Group, type GroupPayment, type GroupValues, groupBalance, groupPayments, groups } from './group.ts'

const postingOfPayment = (payment: GroupPayment) =>
  postings.groupMoney(paymentAccount(payment), payment.amount_received)

function takeGroupMoney(batch: Batch, { uid }: Group, payment: Payment, line: LineDetails): void {
  const values = { ...receiptValues(batch, payment), group_id: uid }
  const stored = stampRecord(batch, groupPayments, values, paymentTarget(groupPayments, payment))
  postLedgerLine(batch, postingOfPayment(stored), { ...line, grp: uid, mode: stored.mode })
}

export function syncGroupPurchase(batch: Batch, group: Group): void {
  const { no, name, buy_price } = group
  const purchase = { title: `Group: ${name}`, details: `Buy cost (auto from group #${no})`, cost: buy_price }
  syncAutoPurchase(batch, 'group', group, purchase)
}

/** Stores the group and keeps its supplier's purchase in step. Only a new group takes an advance. */
export function storeGroup(batch: Batch, values: Partial<GroupValues>, as: SaveAs, advance: number): Group {
  const isNew = typeof as !== 'string' || as === ''
  const group = stampRecord(batch, groups, values, as)
  const { no, name, buy_price, sale_price } = group
  if (!name.trim()) refuse('Group ka naam zaroori hai.')
  if (Math.min(buy_price, sale_price, advance) < 0) refuse('Raqam 0 se kam nahi ho sakti.')
  // a group without a price yet takes any advance
  if (isNew && sale_price > 0 && fallsShort(sale_price, advance)) refuse('Received amount sale se zyada hai.')
  if (isNew && advance > 0)
    takeGroupMoney(batch, group, { amount: advance }, { desc: `Group #${no} advance`, ref: 'Group booking' })
  syncGroupPurchase(batch, group)
  addActivity(batch, isNew ? 'group_add' : 'group_update', name)
  return group
}

/** Keys that are left out keep their stored values. */
export function saveGroup(tx: Tx, values: Partial<GroupValues>, as: SaveAs = '', advance = 0): string {
  const { batch, repeated } = openSave(tx, groups, as, 'groups', 'quick:c')
  return repeated ?? storeGroup(batch, values, as, advance).uid
}

/** The quick desk takes any amount. */
export function receiveGroupPayment(tx: Tx, id: string, payment: Payment, isQuick = false): void {
  const batch = openBatch(tx, 'groups:c', 'groups:e', 'ledger:c', 'quick:c')
  if (isRepeated(batch, groupPayments, payment)) return
  requireAmount(payment)
  const group = requireRecord(tx, groups, id)
  const pending = groupBalance(tx, group)
  if (!isQuick && fallsShort(pending, payment.amount))
    refuse(`Amount pending (${shopMoney(batch.tx, pending)}) se zyada hai.`)
  const ref = isQuick ? 'Quick receive' : payment.notes?.trim()
  takeGroupMoney(batch, group, payment, { desc: `Group #${group.no} payment received`, ref })
  addActivity(batch, 'group_pay', `${group.name} +${amountText(payment.amount)}`)
}

function withdrawPayment(batch: Batch, payment: GroupPayment, line: LineDetails): void {
  softDelete(batch, groupPayments, payment.uid)
  postReversal(batch, payment.uid, postingOfPayment(payment), line)
}

function deleteGroupPayment(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'groups:d')
  const payment = findRecord(tx, groupPayments, id)
  if (!payment) return
  withdrawPayment(batch, payment, { desc: `group payment #${payment.no} deleted`, grp: payment.group_id })
  addActivity(batch, 'group_pay_del', `payment ${payment.no} reversed`)
}

/** Its payments and its cost are reversed; its pilgrims stay, without a group. */
function deleteGroup(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'groups:d')
  const group = softDelete(batch, groups, id)
  if (!group) return
  for (const payment of recordsWhere(tx, groupPayments, 'group_id', id))
    withdrawPayment(batch, payment, { desc: `group #${group.no} deleted (payment #${payment.no})` })
  for (const { uid } of groupMembers(tx, id)) stampRecord(batch, pilgrims, { group_id: '' }, uid)
  removeAutoPurchase(batch, 'group', group)
  addActivity(batch, 'group_del', `${group.name} reversed`)
}

export const groupOperations = { writes: { saveGroup, receiveGroupPayment, deleteGroupPayment, deleteGroup } }
