/*
 * Shows the agency's features as tiles under the headings of the catalogue, and stores the
 * complete set of switches at each press. A press goes from the tile to `save`, which shows the
 * wanted set at once, sends it, and then lets the stored settings take over again. Users who are
 * not Admin see the same tiles with disabled switches and without the two common buttons.
 */
import { Fragment, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { agencyCalls } from '../access/agency.ts'
import { type AgencyFeature, agencyFeatureCatalogue, agencyFeatures } from '../access/featureCatalogue.ts'
import { isFeatureOnIn } from '../access/features.ts'
import { agencySettings } from '../access/settings.ts'
import { useAccess } from '../access/useAccess.ts'

const adminHelp =
  'Jo feature chahiye ON karein, jo nahi chahiye OFF. Switch dabate hi save ho jata hai. OFF karne se data delete nahi hota — sirf menu, Dashboard aur Quick Actions se chhup jata hai.'

/** Every feature with its switch. A change is saved at once. */
export function FeaturesSwitchboard() {
  const shop = useShopController()
  const { isAdmin } = useAccess()
  const stored = useSettings(agencySettings).features
  // What is being saved. The switches show it meanwhile, and a second press builds on it.
  const [saving, setSaving] = useState<Record<string, boolean>>()
  // The set being saved replaces the stored one as a whole and is not merged with it. That works
  // because `save` puts every feature into it.
  const isOn = (key: string) => isFeatureOnIn(saving ?? stored, key)
  // Counted through `isOn`, so the totals move with the switches while a save is still running.
  const onCount = agencyFeatures.filter(({ key }) => isOn(key)).length
  const columns = useNarrowerThan(1200) ? 2 : 3

  // `wanted` is asked once for each feature. "Sab ON" answers true throughout, "Default" answers
  // as if nothing were stored, and a single switch answers with its new state for its own key and
  // with the shown state for the rest.
  async function save(wanted: (key: string) => boolean): Promise<void> {
    const features = Object.fromEntries(agencyFeatures.map(({ key }) => [key, wanted(key)]))
    // Set before the wait, so a second press made meanwhile starts from this set and does not undo
    // the first.
    setSaving(features)
    try {
      accepted(await agencyCalls(shop).saveSettings({ features }))
    } finally {
      // Runs after a failure too, so the switches then fall back to what is stored. The comparison
      // is by identity: if A is pressed and then B before A is done, the end of A finds B's set
      // and leaves it, and the end of B clears it.
      setSaving((latest) => (latest === features ? undefined : latest))
    }
  }

  return (
    <SectionCard title="Features On / Off" icon="categories">
      <Stack gap={8}>
        {isAdmin && (
          <Stack row wrap gap={8}>
            <Button size="small" icon="check" label="Sab ON" onPress={() => save(() => true)} />
            <Button size="small" icon="undo" label="Default" onPress={() => save((key) => isFeatureOnIn({}, key))} />
            <Pill tone={saving ? 'warning' : 'success'}>{saving ? 'Saving…' : 'Auto-save ✓'}</Pill>
          </Stack>
        )}
        <InfoBox action={<Pill tone="info">{`ON: ${onCount} • OFF: ${agencyFeatures.length - onCount}`}</Pill>}>
          {isAdmin ? adminHelp : 'Features sirf Admin badal sakta hai.'}
        </InfoBox>
        {Object.entries(agencyFeatureCatalogue).map(([group, features]) => (
          <Fragment key={group}>
            <SectionTitle caption>{group}</SectionTitle>
            <Grid columns={[1, columns]} gap={8}>
              {features.map((feature) => (
                <FeatureTile
                  key={feature.key}
                  feature={feature}
                  on={isOn(feature.key)}
                  disabled={!isAdmin}
                  onChange={(on) => save((key) => (key === feature.key ? on : isOn(key)))}
                />
              ))}
            </Grid>
          </Fragment>
        ))}
      </Stack>
    </SectionCard>
  )
}

interface TileProps {
  feature: AgencyFeature
  on: boolean
  disabled: boolean
  onChange: (on: boolean) => void
}

/**
 * `control` gathers the state, the lock and the handler, which go to the switch unchanged.
 */
function FeatureTile({ feature: { icon, label, description, alwaysOn }, ...control }: TileProps) {
  const texts = (
    <Stack row gap={8}>
      <IconBadge icon={icon} tone={control.on ? 'kind' : 'neutral'} size={32} />
      <TwoLineText title={label} sub={description} />
      {alwaysOn && <Pill icon="lock">Hamesha</Pill>}
    </Stack>
  )
  // A feature that is always on gets its texts and a lock pill but no switch, so it has no handler
  // to call. Its colour still follows `on`.
  return (
    <Card flat space="small" tone={control.on ? 'kind' : undefined}>
      {alwaysOn ? texts : <Switch label={texts} {...control} />}
    </Card>
  )
}
