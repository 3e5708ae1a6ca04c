/*
 * Supplies what the shared backup and export code needs from this edition: names, texts,
 * collections and the calls that store a restore. A backup is a file of raw records for the owner,
 * while the workbook is a readable copy for users who may see reports, cut down to their rights.
 * Both entry points check the right before any other work. fullDataSheets builds the workbook from
 * the ledger, with the parties' sheet made apart because it first has to work out ages.
 */
import { accepted } from '#core/database/refusal.ts'
import { present } from '#core/formats/present.ts'
import { isEnglish, say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { type EditionBackup, fullDataExport, saveBackupFile } from '#editions/shared/backup/editionBackup.tsx'
import { requireOwner } from '#editions/shared/staff/staff.ts'
import type { TableColumn } from '#kit/data/report.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { activities, activityText } from '../activity/activity.ts'
import { accessOf, agencyCalls, requirePermission } from '../agency.ts'
import { ticketAgencyData } from '../data.ts'
import { buyProfit } from '../expenses/expense.ts'
import { showsBuyRate } from '../expenses/expenseActions.tsx'
import { type AgencyLedger, ledgerOf } from '../ledger/AgencyLedger.ts'
import { agingBuckets, agingLabels } from '../ledger/account.ts'
import { partyTypes } from '../parties/party.ts'
import { agencyStaff, agencyUsers } from '../staff/agencyUser.ts'
import { buildTicketSheets, sheetOf } from '../tickets/ticketSheets.ts'

/**
 * Used only while the page speaks English. In Roman Urdu, agencyBackup gives just the wrongFile
 * text, so a text added here does not appear there.
 */
const englishTexts: EditionBackup['texts'] = {
  backupFailed: 'Backup failed',
  wrongFile: 'This is not a Airvane backup file',
  question: 'Restore backup?',
  otherShop: (name) =>
    `This backup is of another shop, "${name}"! Its records will mix with those of this one and cannot be separated again.`,
  warning: 'Backup records will be restored (same records are updated, new data is not deleted).',
  typeWord: 'Type RESTORE to confirm',
  restored: 'Restore complete',
  newer: (count) => `${count} records were changed or deleted after the backup, and stay as they are.`,
  keptLogins: 'Users and passwords stayed as they are now.',
  // Asking for the same file again works because records are stored in batches and, as the warning
  // says, those already present are updated.
  unfinished: (written, all) => `The restore stopped at ${written} of ${all} records. Restore the same file again.`,
}

/**
 * Made anew at each call, so that the texts fit the language of that moment; a constant would keep
 * the one in use when the module loaded.
 */
export const agencyBackup = (): EditionBackup => ({
  name: 'Airvane',
  stem: 'airvane',
  collections: ['zv_cfg', 'zv_tix', 'zv_log'],
  users: agencyUsers,
  texts: isEnglish() ? englishTexts : { wrongFile: 'Yeh Airvane backup file nahi hai' },
  // Runs for a batch of records, each time as an operation of its own, and gives back the count
  // from restoreDocs. finish then logs the total.
  store: (shop, docs) => agencyCalls(shop).restoreBackupDocs(docs),
  finish: async (shop, written) => void accepted(await agencyCalls(shop).logBackupRestored(written)),
})

/** Only for the MD: the file has every cost and the digests of all passwords. */
export async function writeAgencyBackup(shop: ShopController): Promise<void> {
  requireOwner(shop, agencyStaff)
  // Logged only when saveBackupFile reports success, so a backup that was not saved leaves no
  // entry saying that it was.
  if (await saveBackupFile(shop, agencyBackup()))
    accepted(await agencyCalls(shop).logOutput('settings', say('Backup file created', 'Backup file banayi')))
}

/**
 * Asks for the reports permission and not for the owner, since fullDataSheets leaves out what the
 * user may not see. That function is passed uncalled, so the sheets are built when fullDataExport
 * asks for them.
 */
export function exportAgencyWorkbook(shop: ShopController): Promise<boolean> {
  requirePermission(shop, 'reports')
  return fullDataExport(shop, {
    stem: say('Airvane_Full_Data', 'Airvane_Poora_Data'),
    title: say('Airvane - Full Data', 'Airvane - Poora Data'),
    failed: say('Excel failed', 'Excel nahi bani'),
    families: ticketAgencyData.families,
    sheets: fullDataSheets,
  })
}

function partiesSheet(ledger: AgencyLedger): WorksheetSpec {
  // Read once, so that all parties are aged against the same moment.
  const now = Date.now()
  // A party's age columns are those of the side on which it has more open.
  const rows = ledger.allAccounts().map((account) => {
    // With 40,000 receivable and 15,000 payable, the age columns split the 40,000. Equal totals,
    // also 0 and 0, take the receivable side.
    const { receivable, payable } = account
    return { ...account, ages: agingBuckets(receivable.total >= payable.total ? receivable : payable, now) }
  })
  // The age columns pair labels and buckets by position, so agingLabels and the result of
  // agingBuckets must keep the same order and length.
  return sheetOf('Parties', rows, [
    ['Code', ({ party }) => party.code],
    [say('Name', 'Naam'), ({ party }) => party.name],
    ['Type', ({ party }) => partyTypes[party.type].label],
    ['Phone', ({ party }) => party.phone],
    ['City', ({ party }) => party.city],
    [say('Terms (days)', 'Terms (din)'), ({ party }) => party.terms],
    ['Opening', ({ party }) => party.opening],
    [say('Receivable', 'Lena'), ({ receivable }) => receivable.total],
    [say('Payable', 'Dena'), ({ payable }) => payable.total],
    ['Net balance', ({ balance }) => balance],
    ...agingLabels.map((label, at): TableColumn<(typeof rows)[number]> => [label, ({ ages }) => ages[at]]),
    ['Note', ({ party }) => party.note],
  ])
}

/** Every record, as far as the user at work may see it. */
export function fullDataSheets(shop: ShopController): WorksheetSpec[] {
  const ledger = ledgerOf(shop)
  const { tickets, payments, buys, expenses } = ledger.records
  // Without seesProfit the buys sheet loses its Buy and Profit columns, heading and cell together,
  // so the rest stay aligned. Paid keeps its column but is blank for each buy whose rate the user
  // may not see, as a full payment would give the cost away.
  const { can, seesProfit } = accessOf(shop)
  // present drops the false left by a missing log permission, so the workbook then simply has no
  // Activity sheet.
  return present(
    ...buildTicketSheets(shop, tickets.rows),
    partiesSheet(ledger),
    sheetOf('Payments', payments.rows, [
      ['No.', (payment) => ledger.voucherNo(payment)],
      ['Date', ({ date }) => dateText(date)],
      ['Type', ({ dir }) => (dir === 'in' ? 'Received' : 'Paid')],
      ['Party', ({ party }) => ledger.partyName(party)],
      ['Amount', ({ amount }) => amount],
      ['Mode', ({ mode }) => mode],
      ['Ref', ({ ref }) => ref],
      ['Note', ({ note }) => note],
      ['By', ({ by }) => by],
    ]),
    sheetOf(say('Items (Buys)', 'Saman (Buys)'), buys.rows, [
      ['Date', ({ date }) => dateText(date)],
      ['Item', ({ item }) => item],
      ['Detail', ({ detail }) => detail],
      ['Supplier', ({ supplier }) => ledger.partyName(supplier)],
      ['Customer', ({ soldTo }) => (soldTo ? ledger.partyName(soldTo) : 'Cash')],
      seesProfit && ['Buy', ({ buy }) => buy],
      ['Sale', ({ sale }) => sale],
      seesProfit && ['Profit', buyProfit],
      ['Paid', (buy) => (showsBuyRate(shop, buy) ? ledger.itemPaid(buy) : '')],
      ['Mode', ({ mode }) => mode],
      ['Ref', ({ ref }) => ref],
    ]),
    sheetOf('Expenses', expenses.rows, [
      ['Date', ({ date }) => dateText(date)],
      ['Category', ({ category }) => category],
      ['Detail', ({ desc }) => desc],
      ['Paid from', ({ paidFrom }) => paidFrom],
      ['Amount', ({ amount }) => amount],
      ['Paid', ({ paid }) => (paid ? say('Yes', 'Haan') : say('No', 'Nahi'))],
    ]),
    can('log') &&
      sheetOf('Activity', shop.docs.of(activities).rows, [
        [say('Time', 'Waqt'), ({ at }) => dateTimeText(at)],
        ['User', ({ userName }) => userName],
        [say('Action', 'Kaam'), ({ action }) => action],
        ['Detail', (entry) => activityText(entry, seesProfit)],
        ['Device', ({ device }) => device],
      ]),
  )
}
