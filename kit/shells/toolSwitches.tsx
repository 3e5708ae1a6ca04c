import { say } from '#core/formats/say.ts'
import { Page } from '../frame/Page.tsx'
import { EmptyState } from '../surfaces/EmptyState.tsx'

/** The tools of a kind that the server may switch off or rename, by `<kind>.<key>`. */
export interface ToolSwitches {
  isOn: (id: string) => boolean
  labelFor: (id: string, label: string) => string
  noteUse: (id: string) => void
}

/** Stands instead of a tool that is switched off for this shop. */
export function ToolOffPage() {
  return (
    <Page title="Tool band hai">
      <EmptyState
        icon="lock"
        title="Yeh tool abhi band hai"
        text={say(
          'This tool is not switched on for you. Please contact Help / Support.',
          'Aap ki shop ke liye yeh tool on nahi. Help / Support se rabta karein.',
        )}
      />
    </Page>
  )
}
