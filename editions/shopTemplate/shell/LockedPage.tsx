import { Page } from '#kit/frame/Page.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'

/** Stands in for an owner's page over which the staff lock has engaged. What was typed there waits for the PIN. */
export function LockedPage({ title }: { title: string }) {
  return (
    <Page title={title}>
      <EmptyState icon="lock" title="Staff lock laga hai" text="Ye page maalik ke PIN se khulta hai." />
    </Page>
  )
}
