import type { Doubt } from '#kit/overlays/doubted.tsx'

/**
 * A bill takes more than there is; the rows say of what. Some of it may be there, but `expired`. A shop that keeps no stock
 * meets this on every bill.
 */
export const stockShort = (rows: readonly string[], expired = false): Doubt | false =>
  rows.length > 0 && {
    title: expired ? 'Expired / stock kam' : 'Stock kam hai',
    text: [
      rows
        .slice(0, 5)
        .map((row) => `• ${row}`)
        .join('\n'),
      ...(expired ? ['Expired batch nahi becha jaye ga.'] : []),
      'Phir bhi bill banayein? (stock minus mein chala jaye ga)',
    ].join('\n\n'),
    yes: 'Haan, bill banayein',
    isUsual: !expired,
  }
