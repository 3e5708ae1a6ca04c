import { say } from '#core/formats/say.ts'
import { EmptyState } from '../surfaces/EmptyState.tsx'
import { Page } from './Page.tsx'

/** Stands in for a page whose figures would be wrong until all records are read. */
export const LoadingPage = ({ title }: { title: string }) => (
  <Page title={title}>
    <EmptyState icon="clock" title={say('Getting the figures ready…', 'Hisaab tayyar ho raha hai…')} />
  </Page>
)
