/*
 * Edits the server address in a small form with a connection test. The typed text lives in the
 * form's values, while AddressField keeps only the state of the test. Testing is optional and
 * stores nothing here; the address is stored after the form has closed, through setServerUrl.
 */
import { useState } from 'react'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { apiBaseUrl } from '#core/sync/client/apiBaseUrl.ts'
import { setServerUrl, testServerConnection } from '#core/sync/runs/sync.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Text } from '#kit/typography/Text.tsx'

/** Lets the user type the address of the internet server and test it before saving. */
export async function editServerAddress(shop: ShopController): Promise<void> {
  const stored = shop.prefs.serverUrl
  const saved = await openForm({
    title: 'Server address',
    width: 420,
    values: { address: stored },
    fields: ({ values, set }) => (
      <AddressField shop={shop} address={values.address} onChange={(address) => set({ address })} />
    ),
    // Nothing is stored from inside the form; the values come back from openForm and are handled
    // below.
    save: () => undefined,
  })
  const address = saved?.address.trim()
  // Undefined means that the form was left without saving. An empty text is a real answer, the
  // default address, and goes on to setServerUrl. An unchanged address stops here, so it starts no
  // new sync.
  if (address === undefined || address === stored) return
  await setServerUrl(shop, address)
  notice(say('Server address saved – sync has started', 'Server address saved – sync shuru'))
}

/** Without a scheme the address gets https, which a server on the shop's own network rarely has. */
const schemeHint = (address: string) =>
  address.includes('://')
    ? ''
    : say(
        ' For a server on your own network, write "http://" before the address.',
        ' Dukaan ke apne network ka server ho to address se pehle "http://" likhein.',
      )

interface FieldProps {
  shop: ShopController
  address: string
  onChange: (address: string) => void
}

function AddressField({ shop, address, onChange }: FieldProps) {
  const [busy, setBusy] = useState(false)
  // Undefined until a test has finished; a result without a problem is a success.
  const [outcome, setOutcome] = useState<{ address: string; problem?: string }>()
  const test = async () => {
    // Clears the last result first, so that it does not stand beside the busy state of the new
    // test.
    setOutcome(undefined)
    setBusy(true)
    const problem = await testServerConnection(shop, address)
    setBusy(false)
    // Keeps the address as it was when the test began. If the user types on while it runs, the two
    // differ and the result stays hidden. The hint is added to failures only.
    setOutcome({ address, problem: problem && problem + schemeHint(address) })
  }
  // a test result only holds for the address that was tested
  const shown = outcome?.address === address ? outcome : undefined
  return (
    <>
      <TextField
        label="API address"
        isPrivate
        keys="url"
        hint={apiBaseUrl('')}
        help={say('Empty = default address', 'Khali chhorein = default address')}
        busy={busy}
        value={address}
        onChange={onChange}
      />
      <Button icon="refresh" label={say('Test', 'Test karein')} enter="skip" disabled={busy} onPress={test} />
      <div role="status">
        {shown && <Text tone={shown.problem ? 'danger' : 'success'}>{shown.problem ?? 'OK'}</Text>}
      </div>
    </>
  )
}
