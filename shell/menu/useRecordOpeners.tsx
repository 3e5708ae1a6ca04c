/*
 * Turns the record screens of the edition into functions that open them on a page, where the key
 * passed to the function becomes the props of the loaded screen.
 */
import type { ComponentType } from 'react'
import { openPage } from '../../kit/frame/openPage.ts'
import { useEdition } from '../Edition.ts'
import { LoadedScreen } from './LoadedScreen.tsx'
import type { RecordOpeners } from './RecordScreens.ts'

/** `openers.sale?.({ id })` */
export function useRecordOpeners(): RecordOpeners {
  // An edition without records gives an empty object.
  const { records = {} } = useEdition()
  const openers = Object.entries(records).map(([record, screen]) => {
    const load = screen as () => Promise<ComponentType<object>>
    return [record, (key: object) => void openPage(<LoadedScreen load={load} props={key} />)]
  })
  return Object.fromEntries(openers)
}
