/*
 * Shows a web page inside a frame, or a card with a start button while no page may load yet. The
 * address comes from the agency's settings, with a built-in one behind it for the google tool.
 * webAddress checks it both when it is saved and when it is read, so a text that it refuses counts
 * as no address. Each press on the start or reload button raises a counter, which first lets the
 * built-in page appear and afterwards loads the frame anew.
 */
import { useState } from 'react'
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { openOutside } from '#kit/files/openOutside.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { WebFrame } from '#kit/layout/WebFrame.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { agencyCalls } from '../access/agency.ts'
import { modules } from '../access/modules.ts'
import type { Route } from '../access/routes.ts'
import { agencySettings } from '../access/settings.ts'
import { useAccess } from '../access/useAccess.ts'

const webTools = {
  booking: { setting: 'booking_url', usual: '', about: 'Apne airline ya hotel portal ka address lagayein.' },
  google: { setting: 'google_url', usual: 'https://www.google.com/webhp?igu=1', about: 'Is ke liye internet chahiye.' },
} as const

type WebTool = (typeof webTools)[keyof typeof webTools]

/** The address in full; empty for a text that names no web page. */
function webAddress(typed: string): string {
  const text = typed.trim()
  const url = URL.parse(/^[a-z][a-z\d+-]*:(?!\d)/i.test(text) ? text : `https://${text}`)
  // URL.parse gives null for what it cannot read, an empty text included. White space needs a test
  // of its own, since the parser would encode or strip much of it instead of refusing.
  return url && /^https?:$/.test(url.protocol) && !/\s/.test(text) ? url.href : ''
}

const editAddress = (shop: ShopController, { setting }: WebTool, address: string) =>
  openForm({
    title: 'Web address',
    icon: 'web',
    values: { address },
    fields: ({ values, set }) => (
      <TextField
        label="Address"
        hint="https://…"
        isPrivate
        value={values.address}
        onChange={(address) => set({ address })}
      />
    ),
    // Blank text is saved as empty and so clears the setting. Other text that gives no address is
    // answered with a message, and nothing is saved.
    save: async (values) => {
      const address = webAddress(values.address)
      if (values.address.trim() && !address) return 'Sahi web address likhein.'
      return refusalOf(await agencyCalls(shop).saveSettings({ [setting]: address }))
    },
  })

/** A foreign web page inside the program. One that the agency has not chosen itself loads only when it is asked for. */
export function WebToolCard({ module }: Route) {
  const shop = useShopController()
  const { isAdmin } = useAccess()
  const tool = module === 'google' ? webTools.google : webTools.booking
  const { icon, label } = modules[module]
  const chosen = webAddress(useSettings(agencySettings)[tool.setting])
  const address = chosen || tool.usual
  const [loads, setLoads] = useState(0)
  const load = () => setLoads(loads + 1)
  // The form starts from the chosen address, not the built-in one, so that saving it unchanged
  // does not turn the built-in one into a choice.
  const edit = () => editAddress(shop, tool, chosen)
  const open = useNarrowerThan(700) ? 'Open' : 'Open in new tab'
  const actions: PageAction[] = [
    { label: 'Reload', icon: 'refresh', iconOnly: true, disabled: !address, run: load },
    { label: open, icon: 'outside', disabled: !address, run: () => openOutside(address) },
    ...(isAdmin ? [{ label: 'Address', icon: 'edit', run: edit }] : []),
  ]
  // new URL cannot throw here: an address that is not empty is either the built-in constant or a
  // result of webAddress.
  const subtitle = address && `${new URL(address).host} • page yahan na khule ya login mange to "${open}" dabayein`
  const start = address ? (
    <Button kind="primary" label="Yahin kholein" onPress={load} />
  ) : (
    isAdmin && <Button kind="primary" label="Address lagayein" onPress={edit} />
  )
  // A new key makes React drop the old frame and mount another, which is what reloads the page.
  return (
    <Page title={label} subtitle={subtitle} actions={actions} labelledActions>
      {chosen || (address && loads > 0) ? (
        <WebFrame key={loads} title={label} address={address} />
      ) : (
        <Card>
          <EmptyState icon={icon} title={label} text={tool.about} action={start} />
        </Card>
      )}
    </Page>
  )
}
