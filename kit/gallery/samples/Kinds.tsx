/*
 * Draws one card for each business kind, in that kind's own colours. themeVariables puts the theme
 * on the wrapper of each card as CSS variables; everything inside inherits them, so var(--kind)
 * and the gradients mean something else in each card, whatever kind the gallery around it has. The
 * caption prints the kind and its main colour.
 */
import { businessTypes, kinds } from '#core/kinds.ts'
import { Button } from '../../buttons/Button.tsx'
import { FeatureIcon } from '../../icons/FeatureIcon.tsx'
import { Grid } from '../../layout/Grid.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { Card } from '../../surfaces/Card.tsx'
import { themeFor } from '../../theme/KindTheme.ts'
import { themeVariables } from '../../theme/themeVariables.ts'
import { Text } from '../../typography/Text.tsx'

export const title = 'Kinds'
export const group = 'Theme'

/** The colours of all kinds side by side; the one place where they meet. */
export function Sample() {
  // Each wrapper sets the light scheme for itself, also when the gallery is dark. The variables
  // have to sit on the wrapper, outside Card, or the card itself would take its colours from the
  // gallery.
  return (
    <Grid columns={[1, 5]} gap={16}>
      {businessTypes.map((kind) => (
        <div key={kind} data-scheme="light" style={themeVariables(themeFor(kind))}>
          <Card space="none">
            <div style={{ padding: 18, background: 'var(--kind-gradient)' }}>
              <Button kind="header-primary" size="small" label={kinds[kind].shortName} />
            </div>
            <div style={{ padding: 14 }}>
              <Stack row gap={8}>
                <FeatureIcon name={themeFor(kind).icon} colour="var(--kind)" size={36} />
                <Button kind="accent" size="small" label="Save" />
                <div
                  style={{
                    flex: 1,
                    padding: 8,
                    borderRadius: 11,
                    background: 'var(--receipt-gradient)',
                    color: '#fff',
                  }}
                >
                  3,700
                </div>
              </Stack>
              <Text size="label">
                {kind} {themeFor(kind).main}
              </Text>
            </div>
          </Card>
        </div>
      ))}
    </Grid>
  )
}
