/*
 * Draws the staff login and keeps the typed name and password in its own state. The password field
 * and the button both lead to `submit`, which hands the two to `logIn` through `useAttempt`; that
 * hook supplies the problem for the banner and the busy state for the button. Signing out of the
 * shop's account goes past all this and calls `signOut` with the shop.
 */
import { useRef, useState } from 'react'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { focusField } from '#kit/keyboard/focus.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { AwningPage } from '#shell/start/AwningPage.tsx'
import { OwnerReset } from './OwnerReset.tsx'
import { ProblemBanner, useAttempt } from './useAttempt.tsx'

interface Props {
  /** the kind's name, over the card */
  title: string
  shopName: string
  /** under the shop's name: its address */
  detail?: string
  /** what a user is known by: "Username", "Email" */
  name: { label: string; hint?: string }
  /**
   * Stands small and muted under the login button, before the owner's way back.
   */
  help: string
  /** answers why the login failed, or nothing */
  logIn: (name: string, password: string) => Promise<string | undefined>
  /** out of the shop's account: see `signOutAsOwner` */
  signOut: (shop: ShopController) => Promise<void>
}

/** The staff login by name and password. */
export function LoginScreen({ title, shopName, detail, name: nameField, help, logIn, signOut }: Props) {
  const shop = useShopController()
  // `submit` clears neither the name nor the password, so after a refused login both are still in
  // their fields to be corrected.
  const [name, setName] = useState('')
  const [password, setPassword] = useState('')
  const { problem, busy, attempt } = useAttempt()
  const passwordField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)

  async function submit() {
    // The focus must wait for the attempt to end. What the attempt gives back is not looked at
    // here, because a refusal reaches the user through `problem`. If the login has already taken
    // this screen away, React has set the ref to null, and `focusField` is given that.
    await attempt(() => logIn(name, password))
    focusField(passwordField.current)
  }

  // `useShop` is called twice within the markup below. These are hooks like any other, so that
  // part must not be moved under a condition or behind an early return.
  return (
    <AwningPage title={title} subtitle="Staff Login">
      <Stack gap={16}>
        <Stack row align="center">
          <ShopLogo logo={useShop(shopLogo)} kind={useShop(kindOf)} size={48} />
          <TwoLineText title={shopName} sub={detail} wrapsSub />
        </Stack>
        <TextField {...nameField} icon="user" autoFocus isPrivate value={name} onChange={setName} />
        <TextField
          ref={passwordField}
          label="Password"
          hint="••••••"
          icon="lock"
          hidden
          value={password}
          onChange={setPassword}
          onSubmit={submit}
        />
        <ProblemBanner problem={problem} />
        <Button kind="primary" size="main" wide busy={busy} label={busy ? 'Please wait…' : 'Login'} onPress={submit} />
        <Text size="small" tone="muted">
          {help}
        </Text>
        <OwnerReset />
        <Button
          kind="quiet"
          enter="skip"
          label={say('Sign out of the shop account', 'Shop account se sign out')}
          onPress={() => signOut(shop)}
        />
      </Stack>
    </AwningPage>
  )
}
