import { useState } from 'react'
import { matchesDigest } from '#core/account/digest.ts'
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { OwnerReset } from '#editions/shared/staff/OwnerReset.tsx'
import { askOwnersPassword } from '#editions/shared/staff/signOutAsOwner.ts'
import { ownerId, staffReader } from '#editions/shared/staff/staff.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Keypad } from '#kit/buttons/Keypad.tsx'
import { PinField } from '#kit/fields/PinField.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { keepInSight } from '#kit/keyboard/useListCursor.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { AwningPage } from '#shell/start/AwningPage.tsx'
import { restaurantCalls } from '../calls.ts'
import { restaurantHead } from '../settings/settings.ts'
import { SyncChips } from '../shell/SyncChips.tsx'
import { wrongPin } from './access.ts'
import { adminDigests, restaurantStaff, type StaffUser, staffRoles, staffUsers } from './staffUser.ts'

/** Staff press their name and type their PIN, on the keys of the screen or of a keyboard. */
export function StaffLoginScreen() {
  const shop = useShopController()
  useDocs(staffUsers)
  const read = staffReader(shop)
  const owner = { ...restaurantStaff.owner(read), name: shop.profile?.ownerName || 'Owner / Admin' }
  const users = [owner, ...restaurantStaff.users(read)]
  const [chosenId, choose] = useState('')
  const chosen = users.find(({ id }) => id === chosenId)
  const isNarrow = useNarrowerThan(760)
  return (
    <AwningPage title="Dinaro" subtitle={`${restaurantHead(shop).shopName} • Staff Login`} width={isNarrow ? 420 : 780}>
      <Panes shares={[3, 2]} stackBelow={600} gap={20}>
        <Stack gap={12}>
          <div>
            <TwoLineText title="Kaun kaam kar raha hai?" sub="Apna naam chunein aur PIN likhein" />
          </div>
          <Grid columns={[3, 3]} gap={8}>
            {users.map((user) => (
              <Card key={user.id} flat space="small" selected={user === chosen} onOpen={() => choose(user.id)}>
                <Stack gap={4} align="center">
                  <Avatar name={user.name} tone={staffRoles[user.role].tone} />
                  <Text size="small" align="center">
                    {user.name}
                  </Text>
                  <Pill tone={staffRoles[user.role].tone}>{staffRoles[user.role].label}</Pill>
                </Stack>
              </Card>
            ))}
          </Grid>
          <SyncChips />
          <OwnerReset word="PIN" />
        </Stack>
        <PinPanel key={chosenId} user={chosen} />
      </Panes>
    </AwningPage>
  )
}

function PinPanel({ user }: { user?: StaffUser }) {
  const shop = useShopController()
  const [pin, setPin] = useState('')
  const [problem, setProblem] = useState('')
  const submit = async () => {
    if (!user) return
    const refused = await logInWithPin(shop, user, pin)
    setProblem(refused ?? '')
    setPin('')
  }
  return (
    <Stack gap={8}>
      <PinField
        label={user ? `${user.name} – PIN` : 'Naam chunein'}
        autoFocus={!!user}
        disabled={!user}
        error={problem}
        value={pin}
        onChange={setPin}
        onSubmit={submit}
      />
      <Keypad text={pin} onChange={(text) => setPin(text.slice(0, 6))} disabled={!user} />
      {/* On a phone the keys stand below the names. */}
      <Button
        ref={user && keepInSight}
        label="Login"
        kind="primary"
        size="main"
        wide
        disabled={!user}
        onPress={submit}
      />
    </Stack>
  )
}

/** Answers why it failed. An owner without a PIN comes in with the account's password, and is asked for a PIN then. */
export async function logInWithPin(shop: ShopController, user: StaffUser, pin: string): Promise<string | undefined> {
  const isOwner = user.id === ownerId
  if (!isOwner && !user.pin) return 'Is user ka PIN nahi. Admin se PIN lagwayein.'
  const digests = isOwner ? adminDigests(shop) : [user.pin]
  if (digests.length === 0) {
    const isHe = await askOwnersPassword(shop, 'Admin PIN abhi nahi hai. Tallivo account ka password likhein.')
    return isHe ? refusalOf(await restaurantCalls(shop).logIn(ownerId)) : undefined
  }
  const matches = await Promise.all(digests.map((digest) => matchesDigest(pin, digest)))
  if (!matches.includes(true)) return wrongPin
  // A partner who presses the owner's name works as himself, and is out with his own login.
  const given = digests[matches.indexOf(true)]
  const { id } = restaurantStaff.users(staffReader(shop)).find(({ pin }) => pin === given) ?? user
  return refusalOf(await restaurantCalls(shop).logIn(id))
}
