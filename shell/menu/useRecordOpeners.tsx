import type { ComponentType } from 'react'
import { openPage } from '../../kit/frame/openPage.ts'
import { LoadedScreen } from './LoadedScreen.tsx'
import type { RecordOpeners } from './RecordScreens.ts'
import { useShellParts } from './ShellParts.ts'

/** `openers.sale?.({ id })` */
export function useRecordOpeners(): RecordOpeners {
  const { records } = useShellParts()
  const openers = Object.entries(records).map(([record, screen]) => {
    const load = screen as () => Promise<ComponentType<object>>
    return [record, (key: object) => void openPage(<LoadedScreen load={load} props={key} />)]
  })
  return Object.fromEntries(openers)
}
