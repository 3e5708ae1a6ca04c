/*
 * Lets the user log in or create an account. SignInScreen owns the typed values and shows one of
 * two forms over them, so shared fields survive a switch. Each form checks its values first and
 * leads the user to the wrong field, then sends the request through enter, which marks it as
 * running and blocks switching meanwhile. Signing up asks for one more confirmation, because the
 * kind of business is final.
 */
import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { login, register } from '#core/account/signIn.ts'
import { sameName } from '#core/formats/texts.ts'
import { type BusinessType, kinds } from '#core/kinds.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import { useBackRequest } from '#kit/frame/backRequests.ts'
import { useIsActive } from '#kit/frame/Stage.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { focusField } from '#kit/keyboard/focus.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { BusinessTypePicker, KindPromise } from '../kinds/BusinessTypePicker.tsx'
import { ServerLink } from '../settings/ServerLink.tsx'
import { AwningPage } from '../start/AwningPage.tsx'
import { enterAccount, enterByWifi } from './enterAccount.ts'
import { resetPassword } from './resetPassword.ts'
import { Shelves } from './Shelves.tsx'
import css from './SignInScreen.module.css'
import { type Problem, type SignUpValues, signInProblem, signUpProblem } from './signInProblem.ts'

/**
 * The kind starts undefined, so nothing is chosen on the user's behalf.
 */
const empty: SignUpValues = {
  shopName: '',
  ownerName: '',
  mobile: '',
  city: '',
  email: '',
  password: '',
  kind: undefined,
}

interface FormProps {
  values: SignUpValues
  set: (change: Partial<SignUpValues>) => void
  /** switches between sign-in and sign-up; shared fields keep their text */
  onSwitch: () => unknown
  /**
   * Takes the place of enterAccount with the same type, and adds the mark that a request is
   * running.
   */
  enter: typeof enterAccount
}

/** The form's text fields, to lead the user back to the one that is wrong. */
type Inputs = { [name in keyof SignUpValues]?: (HTMLInputElement & HTMLTextAreaElement) | null }

/**
 * Makes the ref callback for one field. React calls it with the element when the field appears and
 * with null when it goes, so the map holds no element that has left the page.
 */
const keepIn = (inputs: RefObject<Inputs>, name: keyof SignUpValues) => (input: Inputs['email']) => {
  inputs.current[name] = input
}

function refuse({ text, field }: Problem, inputs: RefObject<Inputs>): void {
  notice(text, true)
  // City and kind register no input, so for them this passes null and only the notice guides the
  // user.
  focusField(inputs.current[field] ?? null)
}

/** A shop that moves to another server signs up there as what it already is. */
function withShopOnDevice({ profile, businessKind }: ShopController, typed: SignUpValues): SignUpValues {
  // The typed values win if no shop is on this device, or if another e-mail address was entered,
  // which means another account. With an empty or matching address the stored profile is used.
  if (!profile || (typed.email.trim() && !sameName(typed.email, profile.email))) return typed
  const { shopName, ownerName, mobile, city, email } = profile
  // The password is the one value kept from the form; the profile fills the others.
  return { ...typed, shopName, ownerName, mobile, city, email, kind: businessKind }
}

/** Sign-in and sign-up. Nothing typed here is suggested to the next user. */
export function SignInScreen() {
  const shop = useShopController()
  const [isNew, setIsNew] = useState(false)
  const [values, setValues] = useState(empty)
  // Merges into the latest values, so two changes in a row do not undo each other.
  const set = (change: Partial<SignUpValues>) => setValues((old) => ({ ...old, ...change }))
  // A ref, not state: onSwitch must see the new value at once, and no redraw is needed for it.
  const isEntering = useRef(false)
  const enter: typeof enterAccount = async (attempt) => {
    isEntering.current = true
    // finally clears the mark after a failure too; otherwise the user could not switch forms any
    // more.
    return enterAccount(attempt).finally(() => {
      isEntering.current = false
    })
  }
  // no switching while a request runs: its result belongs to this form
  const onSwitch = () => {
    if (isEntering.current) return
    // Prefills only on the way to sign-up. On the way back the values stay as they are.
    if (!isNew) setValues(withShopOnDevice(shop, values))
    setIsNew(!isNew)
  }
  // On the sign-up form, going back means returning to the login; on the login form this handler
  // is off.
  useBackRequest(onSwitch, { enabled: isNew })
  const mark = (icon: string) => (
    <span className={css.mark}>
      <Glyph name={icon} size={24} stroke={2} />
    </span>
  )
  if (isNew) {
    return (
      <AwningPage
        title="Naya Account Banayein"
        subtitle="Tallivo • Free account"
        width={560}
        leading={<Button kind="header-ghost" icon="back" iconOnly label="Wapas" enter="skip" onPress={onSwitch} />}
        mark={mark('user_add')}
        foot={<ServerLink />}
      >
        <SignUpForm {...{ values, set, onSwitch, enter }} />
      </AwningPage>
    )
  }
  return (
    <AwningPage
      title="Login Karein"
      subtitle="Tallivo • Apna account"
      mark={mark('tally')}
      ornament={<Shelves />}
      foot={<ServerLink />}
    >
      <LoginForm {...{ values, set, onSwitch, enter }} />
    </AwningPage>
  )
}

/** Password managers look for a form. Its button does the work, also when the browser presses it for Enter in a field. */
function Fields({ children }: { children: ReactNode }) {
  // preventDefault on submit keeps the browser from reloading the page with the form's data, since
  // the button's onPress sends it.
  return (
    <form
      className={css.fields}
      onSubmit={(event) => event.preventDefault()}
      // Enter goes on to the next field; held down, it must not send what is half typed
      onKeyDown={(event) => event.key === 'Enter' && event.repeat && event.preventDefault()}
    >
      {children}
    </form>
  )
}

function LoginForm({ values, set, onSwitch, enter }: FormProps) {
  const shop = useShopController()
  const inputs = useRef<Inputs>({})
  const isActive = useIsActive()
  // After a sign-out the form appears under its dialog, where no field can take the focus.
  useLayoutEffect(() => {
    // Runs again when isActive changes, so the e-mail field takes the focus as soon as nothing
    // lies over the form.
    if (isActive) inputs.current.email?.focus()
  }, [isActive])
  const submit = async () => {
    const problem = signInProblem(values)
    if (problem) return refuse(problem, inputs)
    // The address is trimmed, but the password goes out exactly as typed, since blanks may be part
    // of it. The request is passed as a function because enterAccount supplies its discard
    // argument.
    const isIn = await enter((discard) => login(shop, values.email.trim(), values.password, discard))
    if (isIn) notice('Logged in successfully!')
    else focusField(inputs.current.password ?? null)
  }
  return (
    <Fields>
      <OtherServerNote />
      <EmailField values={values} set={set} size="main" fills="username" ref={keepIn(inputs, 'email')} />
      <TextField
        label="Password"
        size="main"
        icon="lock"
        hint="••••••••"
        hidden
        fills="current-password"
        ref={keepIn(inputs, 'password')}
        value={values.password}
        onChange={(password) => set({ password })}
      />
      <div className={css.forgotten}>
        <Button
          kind="link"
          size="small"
          label="Password bhool gaye?"
          enter="skip"
          onPress={() => resetPassword(shop, values.email)}
        />
      </div>
      <Button kind="primary" size="main" wide label="Login Karein" submit onPress={submit} />
      <div className={css.other}>
        Naya karobar? <Button kind="link" label="Free account banayein" onPress={onSwitch} />
      </div>
      {shop.ports.lan.available && (
        <div className={css.wifi}>
          <Button wide icon="wifi" label="WiFi se login (Main device se jurein)" enter="skip" onPress={enterByWifi} />
        </div>
      )}
    </Fields>
  )
}

function SignUpForm({ values, set, onSwitch, enter }: FormProps) {
  const shop = useShopController()
  const inputs = useRef<Inputs>({})
  const submit = () => {
    const problem = signUpProblem(values)
    // signUp is reached only if signUpProblem found nothing, and signUp relies on that check for
    // the kind.
    return problem ? refuse(problem, inputs) : signUp(shop, values, enter)
  }
  return (
    <Fields>
      <TextField
        label="Dukaan / Business ka naam"
        icon="store"
        hint="Misal: Rehmat Super Store"
        fills="organization"
        isPrivate
        autoFocus
        ref={keepIn(inputs, 'shopName')}
        value={values.shopName}
        onChange={(shopName) => set({ shopName })}
      />
      <TextField
        label="Aapka naam"
        icon="user"
        hint="Misal: Rehmat Ali"
        fills="name"
        isPrivate
        ref={keepIn(inputs, 'ownerName')}
        value={values.ownerName}
        onChange={(ownerName) => set({ ownerName })}
      />
      <Panes stackBelow={320} gap={12}>
        <TextField
          label="Mobile number"
          icon="call"
          hint="0300-0001234"
          keys="tel"
          fills="tel"
          isPrivate
          ref={keepIn(inputs, 'mobile')}
          value={values.mobile}
          onChange={(mobile) => set({ mobile })}
        />
        <TextField
          label="Shehar"
          icon="map"
          hint="Multan"
          fills="address-level2"
          isPrivate
          value={values.city}
          onChange={(city) => set({ city })}
        />
      </Panes>
      <EmailField values={values} set={set} ref={keepIn(inputs, 'email')} />
      <TextField
        label="Password"
        icon="lock"
        hint="Kam az kam 6 huroof"
        hidden
        fills="new-password"
        ref={keepIn(inputs, 'password')}
        value={values.password}
        onChange={(password) => set({ password })}
      />
      <SectionTitle>Aap ka karobar</SectionTitle>
      <BusinessTypePicker selected={values.kind} onSelect={(kind) => set({ kind })} />
      <KindPromise kind={values.kind} />
      <Button kind="primary" size="main" wide label="Account Banayein" submit onPress={submit} />
      <div className={css.other}>
        Pehle se account hai? <Button kind="link" label="Login karein" onPress={onSwitch} />
      </div>
    </Fields>
  )
}

function EmailField({
  values,
  set,
  ...form
}: Pick<FormProps, 'values' | 'set'> & Pick<TextFieldProps, 'size' | 'fills' | 'ref'>) {
  // The spread stands after the defaults, so the login form can replace fills with "username".
  // Value and onChange come after it and cannot be replaced.
  return (
    <TextField
      label="Email address"
      icon="mail"
      hint="naam@example.com"
      keys="email"
      fills="email"
      isPrivate
      {...form}
      value={values.email}
      onChange={(email) => set({ email })}
    />
  )
}

/** After a change of server the user must sign in again, and may think that the shop's data is gone. */
function OtherServerNote() {
  const address = useShop(({ prefs }) => prefs.serverUrl)
  const hasData = useShop(({ profile }) => profile !== undefined)
  // Both are needed: a server address that was set by the user, and a shop that is already on this
  // device.
  if (!address || !hasData) return null
  return (
    <InfoBox icon="main_device">
      Aap ka data isi device par mehfooz hai. Server <b>{address}</b> par login karein ya account banayein; server
      badalne ke liye neeche dabayein.
    </InfoBox>
  )
}

async function signUp(shop: ShopController, values: SignUpValues, enter: typeof enterAccount): Promise<void> {
  // The cast rests on the check in submit; with an undefined kind the next line would throw.
  const kind = values.kind as BusinessType
  const name = kinds[kind].longName
  // Asked before the request, because the kind cannot be changed once the account exists.
  const isSure = await confirm({
    title: `Karobar: ${name}`,
    text: `Account banne ke baad karobar ki qisam tabdeel NAHI ho sakti. Is ID se login par hamesha "${name}" ka app khulega. Jari rakhein?`,
    yes: 'Haan, account banayein',
    no: 'Wapas',
  })
  if (!isSure) return
  // Names and list must keep the same order, as they are matched by position; " Multan " becomes
  // "Multan".
  const [shopName, ownerName, mobile, city, email] = [
    values.shopName,
    values.ownerName,
    values.mobile,
    values.city,
    values.email,
  ].map((text) => text.trim())
  const profile = { shopName, ownerName, mobile, city, email, businessType: kind, createdAt: Date.now() }
  const made = await enter((discard) => register(shop, email, values.password, profile, discard))
  // Without an account no success notice may follow; the form stays with what was typed.
  if (!made) return
  // Read after the registration, so that it describes the new account. A mail that could not be
  // sent is reported first, before it matters whether the address is verified.
  const { isVerified, lacksMail } = shop.account
  if (lacksMail) notice('Account ban gaya, lekin verification email nahi ja saki.', true)
  else notice(isVerified ? 'Account created!' : 'Account created! Verification email sent.')
}
