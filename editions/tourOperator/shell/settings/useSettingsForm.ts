import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { trimmed } from '#core/formats/texts.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { notice } from '#kit/overlays/notice.ts'
import { agencyCalls } from '../../access/agency.ts'

/**
 * Text settings that are edited on the page and stored together. A field follows `stored` until the user types in it: what only
 * stands there, such as the name from the sign-up, does not become the agency's own.
 */
export function useSettingsForm<Key extends string>(stored: Record<Key, string>) {
  const shop = useShopController()
  const [typed, setTyped] = useState<Partial<Record<Key, string>>>({})
  const values: Record<Key, string> = { ...stored, ...typed }
  return {
    values,
    field: (key: Key) => ({
      value: values[key],
      isChanged: values[key] !== stored[key],
      onChange: (text: string) => setTyped((before) => ({ ...before, [key]: text })),
    }),
    async save(done: string): Promise<void> {
      if (Object.keys(typed).length > 0) accepted(await agencyCalls(shop).saveSettings(trimmed(typed)))
      setTyped({})
      notice(done)
    },
  }
}
