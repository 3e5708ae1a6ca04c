import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { useAgency } from '../../access/agency.ts'
import { useFeature } from '../../access/useFeatures.ts'
import { PasswordCard, TwoStepCard } from './securityCards.tsx'

/** Staff who may not see the agency's settings still look after their own password and one-time code. */
export function OwnLoginPage() {
  const { user, settings } = useAgency()
  const offersTwoStep = useFeature('t_2fa') || settings.tfa_global
  if (!user) return null
  return (
    <Page title="Settings & 2FA" subtitle={user.name}>
      <Panes stackBelow={860} gap={14}>
        <PasswordCard user={user} />
        {(offersTwoStep || user.tfa_on) && <TwoStepCard user={user} />}
      </Panes>
    </Page>
  )
}
