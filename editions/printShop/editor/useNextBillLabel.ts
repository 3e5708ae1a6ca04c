import { useEffect, useState } from 'react'
import { useNumberPlace } from '#core/shop/useNumberPlace.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'

/** The number that the next order gets; "…" until the database has answered. */
export function useNextBillLabel(khata: PrintKhata): string {
  const [no, setNo] = useState<number>()
  useNumberPlace()
  useEffect(() => void khata.db.nextOrderNo().then(setNo), [khata])
  return no ? khata.label({ no }) : '…'
}
