import { useCallback } from 'react'
import { Button } from '#kit/buttons/Button.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { SearchList } from '#kit/pickers/SearchList.tsx'
import type { PharmacyStore } from '../kind.ts'
import { MedicineRow } from './MedicineTile.tsx'
import type { Medicine } from './medicine.ts'
import { openMedicineEditor } from './medicineEditor.tsx'
import { medicineByCode, medicineTexts, searchMedicines } from './medicineSearch.ts'

interface Props {
  books: PharmacyStore
  hint: string
  onPick: (medicine: Medicine) => void
  /** offers to scan a medicine, and to add one that is not in the list */
  isForPurchase?: boolean
}

/** A search field with the first matches under it. */
export function MedicineFinder({ books, hint, onPick, isForPurchase }: Props) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the medicines matter
  const find = useCallback((text: string) => (text ? searchMedicines(books, text, 8) : []), [books.medicines])
  const pick = (medicine: Medicine | undefined) => medicine && onPick(medicine)
  async function scan(): Promise<void> {
    const code = await cameraScan()
    const medicine = code ? medicineByCode(books, code) : undefined
    if (code && !medicine) notice('Is barcode ki dawai nahi mili', true)
    pick(medicine)
  }
  const add = async (name: string) =>
    pick(await openMedicineEditor(books, undefined, { searched: name, inPurchase: true }))
  return (
    <SearchList
      hint={hint}
      find={find}
      texts={medicineTexts}
      foundKey={({ uid }) => uid}
      row={(medicine) => <MedicineRow books={books} medicine={medicine} />}
      onPick={onPick}
      none={(text) => text && 'Ye dawai list mein nahi'}
      suffix={isForPurchase && <FieldButton icon="barcode" label="Scan" mouseOnly onPress={scan} />}
      inPage={isForPurchase}
    >
      {(text) => isForPurchase && <Button size="small" icon="add" label="Nayi dawai" onPress={() => add(text)} />}
    </SearchList>
  )
}

export const pickMedicine = (books: PharmacyStore, title: string): Promise<Medicine | undefined> =>
  openSheet<Medicine>({
    title,
    width: 520,
    content: (close) => <MedicineFinder books={books} hint="Dawai dhoondein" onPick={close} />,
  })
