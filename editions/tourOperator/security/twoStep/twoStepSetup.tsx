/*
 * Holds what setting up two-step login needs: the secret as a QR code and as text, the field for
 * the 6-digit code, and the step that stores the secret. switchTwoStepOn does not check a code
 * itself, so its caller has to do that first with the same secret. Of the recovery code only a
 * digest is stored, which is why the dialog is the one chance to write it down.
 */
import { makeDigest } from '#core/account/digest.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { digitsOf } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { QrCode } from '#documents/codes/Code.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import { copyText } from '#kit/files/openOutside.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../access/agency.ts'
import type { AgencyUser } from '../../access/agencyUser.ts'
import { newRecoveryCode, recoveryText, totpKeyUri } from './totp.ts'

export const wrongCode = 'Code ghalat hai — dobara try karein.'

/** What the authenticator app scans, and the same as a text to type into it. */
export function SecretCode({ user, secret, label }: { user: AgencyUser; secret: string; label: string }) {
  return (
    <Stack align="center" gap={8}>
      <QrCode text={totpKeyUri(user.email || user.name, secret)} size={180} onScreen />
      <Text size="small" align="center">
        {label}: <code>{secret}</code>
      </Text>
    </Stack>
  )
}

export function CodeField({ onChange, ...field }: Pick<TextFieldProps, 'value' | 'onChange' | 'onSubmit' | 'size'>) {
  // An app shows "123 456", and so it is pasted.
  const change = (text: string) => onChange(digitsOf(text).slice(0, 6))
  // The caller's onChange was taken out of the spread props, so typed text reaches him only
  // through change, cut to six digits.
  return (
    <TextField
      {...field}
      label="6-digit code"
      hint="000000"
      keys="numeric"
      fills="one-time-code"
      isPrivate
      autoFocus
      onChange={change}
    />
  )
}

/** Stores a secret whose code the user at work has just given, and shows his recovery code. Answers why not, or nothing. */
export async function switchTwoStepOn(shop: ShopController, secret: string): Promise<string | undefined> {
  // The readable code lives only in this call and its dialog; it cannot be worked out again from
  // the digest.
  const code = newRecoveryCode()
  // Secret and digest go in one call, so two-step login is never switched on here without a
  // recovery code.
  const refused = refusalOf(await agencyCalls(shop).enableTwoStep(secret, await makeDigest(recoveryText(code))))
  // Awaited, because the caller notes the pass only after this function returns, and the setup
  // page has to stay until then. After a refusal no code is shown, as none was stored.
  if (!refused) await showRecoveryCodeDialog(code)
  return refused
}

const showRecoveryCodeDialog = (code: string) =>
  openSheet({
    title: '✅ 2FA ON ho gaya',
    width: 440,
    content: () => (
      <Stack>
        <Text>
          Yeh RECOVERY CODE likh kar mehfooz rakh lein. Agar phone gum ho jaye to isi se 2FA band karke dobara login kar
          sakte hain. Yeh dobara nahi dikhega.
        </Text>
        <Card flat>
          <Text size="title" align="center">
            <code>{code}</code>
          </Text>
        </Card>
      </Stack>
    ),
    foot: (close) => (
      <>
        <Button icon="copy" label="Copy" autoFocus onPress={() => copyText(code, 'Recovery code copy ho gaya.')} />
        <Button kind="primary" label="Likh liya" onPress={() => close()} />
      </>
    ),
  })
