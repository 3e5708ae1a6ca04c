/*
 * Shows the tools that the user has not hidden, and opens a sheet of switches to change that
 * choice. The section and the switches both read the list through useHiddenTools. The switches
 * write it to the shop's prefs under a key that contains the kind, so each kind has its own list.
 */
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { TileMenu } from '#kit/menus/TileMenu.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import type { MenuEntry } from '../menu/MenuEntry.ts'
import { useMenu } from '../menu/useMenu.ts'

/** The less used tools. The user chooses which of them are shown. */
export function MoreToolsSection({ tiles }: { tiles: readonly MenuEntry[] }) {
  const { commands } = useMenu()
  const hidden = useHiddenTools()
  const choose = () =>
    openSheet({
      title: 'Aur tools',
      subtitle: 'Jo tools is page par nahi chahiyein unhein band kar dein. Woh menu mein rehte hain.',
      // Only the tiles are handed over. The switches read the hidden list themselves, so they
      // don't depend on the list as it was when the sheet opened.
      content: () => <ToolSwitches tiles={tiles} />,
    })
  // The filter runs on the entries and not on the finished commands, because the stored labels are
  // the built-in ones.
  return (
    <>
      <SectionTitle trailing={<Button kind="link" size="small" icon="adjust" label="Apni marzi se" onPress={choose} />}>
        Aur tools
      </SectionTitle>
      <TileMenu
        commands={commands(tiles.filter(({ label }) => !hidden.includes(label)))}
        columns={steps}
        iconSize={46}
      />
    </>
  )
}

const steps = [
  [900, 8],
  [520, 6],
  [0, 4],
] as const

function ToolSwitches({ tiles }: { tiles: readonly MenuEntry[] }) {
  const { has } = useMenu()
  const shop = useShopController()
  const kind = useShop(kindOf)
  const hidden = useHiddenTools()
  const show = (label: string, on: boolean) => {
    // The label is taken out first, so it can't be stored twice. From A, B, switching A off gives
    // B, A, and switching it on gives B.
    const others = hidden.filter((other) => other !== label)
    void shop.prefs.set({ [`hidden_tools_${kind}`]: on ? others : [...others, label] })
  }
  // A tool that the menu does not offer gets no switch.
  return tiles.filter(has).map(({ id, icon, label }) => (
    <Switch
      key={id}
      label={
        <Stack row gap={12}>
          <FeatureIcon name={icon} size={34} />
          {label}
        </Stack>
      }
      on={!hidden.includes(label)}
      onChange={(on) => show(label, on)}
    />
  ))
}

/** Tools are stored by their built-in labels, since a shown label may include a count. Each change stores a new list. */
const useHiddenTools = () => useShop((shop) => shop.prefs.hiddenTools(kindOf(shop)))
