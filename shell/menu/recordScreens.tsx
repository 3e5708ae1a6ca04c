import type { ComponentType } from 'react'
import { openPage } from '#kit/frame/openPage.ts'
import { useEdition } from '../Edition.ts'
import { LoadedScreen } from './LoadedScreen.tsx'

interface Keys {
  sale: { id: number }
  product: { id: number }
  customer: { id: number }
  supplier: { id: number }
}

/** Screens of one record, by its key. Search results, the home's rows and other areas lead there. */
export type RecordScreens = { [Record in keyof Keys]: () => Promise<ComponentType<Keys[Record]>> }

/** Open a record's screen; those that the kind does not have are missing. */
export type RecordOpeners = { [Record in keyof Keys]?: (key: Keys[Record]) => void }

/** `openers.sale?.({ id })` */
export function useRecordOpeners(): RecordOpeners {
  const { records = {} } = useEdition()
  const openers = Object.entries(records).map(([record, screen]) => {
    const load = screen as () => Promise<ComponentType<object>>
    return [record, (key: object) => void openPage(<LoadedScreen load={load} props={key} />)]
  })
  return Object.fromEntries(openers)
}
