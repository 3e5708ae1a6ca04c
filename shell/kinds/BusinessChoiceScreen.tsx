/*
 * Lets an account without a kind of business pick one and writes it into the shop's profile. A
 * press on a card only sets local state; nothing is stored until the main button calls `saveKind`.
 * The screen does not move on by itself: `BusinessHomeRouter` reads the shop's kind and shows the
 * home once there is one. While the sync is not up to date, a warning offers to sync before
 * choosing.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import type { BusinessType } from '#core/kinds.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { confirmSignOut } from '../settings/confirmSignOut.tsx'
import { AwningPage } from '../start/AwningPage.tsx'
import { BusinessTypePicker, KindPromise } from './BusinessTypePicker.tsx'

/** Asks for the kind of business when the account has none yet. */
export function BusinessChoiceScreen() {
  const shop = useShopController()
  // Undefined until a card is pressed, which keeps the main button disabled.
  const [kind, setKind] = useState<BusinessType>()
  // the server could not be reached, and the account may already have a kind there
  const isUncertain = useShop(({ sync }) => !sync.isSynced)
  return (
    <AwningPage title="Apna karobar chunein" subtitle="Tallivo • Sirf aik dafa" width={760}>
      <Stack gap={16}>
        <Text>
          Naya update: har karobar ka apna dashboard. Ye sirf aik dafa poocha jayega aur baad mein tabdeel nahi hoga.
        </Text>
        {isUncertain && (
          <InfoBox
            tone="warning"
            icon="warning"
            action={<Button size="small" label="Dobara check karein" onPress={() => syncNow(shop)} />}
          >
            Server se rabta nahi hua. Agar is account ka karobar pehle chuna ja chuka hai to pehle dobara check karein.
          </InfoBox>
        )}
        <BusinessTypePicker selected={kind} onSelect={setKind} />
        <KindPromise kind={kind} />
        <Button
          kind="primary"
          size="main"
          wide
          icon="forward"
          label="Shuru karein"
          disabled={!kind}
          onPress={() => kind && saveKind(shop, kind)}
        />
        <Button kind="quiet" wide label="Doosre account se login karein" onPress={() => confirmSignOut(shop)} />
      </Stack>
    </AwningPage>
  )
}

/**
 * Stores the whole profile with the kind in it. After a failure the user stays on the screen with
 * the card still chosen and can press again.
 */
async function saveKind(shop: ShopController, kind: BusinessType): Promise<void> {
  const { profile, account, prefs } = shop
  // An account may have no profile yet. Then one is started from the preferences, with the owner
  // and city left empty. A profile that exists keeps its fields, and only `businessType` is
  // replaced below.
  const known = profile ?? {
    shopName: prefs.text('business_name'),
    ownerName: '',
    mobile: prefs.text('business_phone'),
    city: '',
    email: account.email,
    createdAt: Date.now(),
  }
  // A rejected save, or an error thrown in `accepted`, becomes 'failed' here, so the button's
  // handler needs no catch of its own.
  const saved = await shop.db
    .saveProfile({ ...known, businessType: kind })
    .then(accepted)
    .catch(() => 'failed')
  if (saved === 'failed') notice('Save nahi ho saka. Dobara koshish karein.', true)
}
