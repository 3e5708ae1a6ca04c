import { useCallback, useEffect, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { digitsOf } from '#core/formats/texts.ts'
import type { LanHubRecord } from '#core/sync/lanClient.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { stacks } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { pairByAddress, pairWithHub, type WifiLogin } from '../pairWithHub.ts'
import type { WifiClient } from '../WifiClient.ts'
import { IconRow } from './IconRow.tsx'
import { useWifi } from './useWifi.ts'

/** Searches the Wi-Fi for Main devices and joins one by its PIN. `wifiLogin` lets that sign the device in as well. */
export function WifiJoinScreen({ wifiLogin }: { wifiLogin?: WifiLogin }) {
  const wifi = useWifi()
  const { found, searching, search } = useSearch(wifi)
  return (
    <Page title={say('Join a Main device', 'Main device se jurein')}>
      <Stack>
        <Card>
          <IconRow
            icon="wifi"
            tone="primary"
            title={
              searching
                ? say('Searching the WiFi for a Main device...', 'WiFi par Main device dhoond rahe hain...')
                : say('Main devices found', 'Mile hue Main devices')
            }
            lines={[
              say(
                'Both devices have to be on the same WiFi, with the app open on the Main device.',
                'Dono devices ek hi WiFi par hon, aur Main device par app khuli ho.',
              ),
            ]}
            end={
              <Button
                icon="refresh"
                iconOnly
                label={say('Search again', 'Dobara dhoondo')}
                busy={searching}
                onPress={search}
              />
            }
          />
        </Card>
        {found.map((hub) => (
          <Card key={hub.hubId} onOpen={() => joinFound(wifi, hub, wifiLogin)}>
            <IconRow
              icon="main_device"
              tone={wifi.isOfOtherAccount(hub) ? 'warning' : 'success'}
              title={hub.name}
              lines={[
                hub.email ? `${hub.host} • ${hub.email}` : hub.host,
                wifi.isOfOtherAccount(hub) && say('⚠ Another account', '⚠ Doosra account'),
              ]}
              end={<Glyph name="chevron" />}
            />
          </Card>
        ))}
        {!searching && found.length === 0 && (
          <EmptyState
            icon="wifi_off"
            title={say('No Main device found', 'Koi Main device nahi mila')}
            text={say(
              'Open WiFi Sync on the Main device, and join by the address that it shows.',
              'Main device par WiFi Sync kholein aur wahan likhe address se jurein.',
            )}
          />
        )}
        <Stack row justify="center">
          <Button
            icon="keyboard"
            label={say('Join by address', 'Address likh kar jurein')}
            onPress={() => joinByAddress(wifi, wifiLogin)}
          />
        </Stack>
      </Stack>
    </Page>
  )
}

/** Searches once when the screen opens. */
function useSearch(wifi: WifiClient) {
  const [found, setFound] = useState<LanHubRecord[]>([])
  const [searching, setSearching] = useState(true)
  const search = useCallback(() => {
    setSearching(true)
    void wifi
      .discover()
      .then(setFound)
      .finally(() => setSearching(false))
  }, [wifi])
  useEffect(search, [search])
  return { found, searching, search }
}

async function joinFound(wifi: WifiClient, hub: LanHubRecord, wifiLogin?: WifiLogin): Promise<void> {
  const joined = await openForm({
    title: say(`Join ${hub.name}`, `${hub.name} se jurein`),
    subtitle: say('Type the PIN that the Main device shows.', 'Main device ki screen par likha PIN dalein.'),
    width: 420,
    saveLabel: say('Join', 'Jurein'),
    values: { pin: '' },
    fields: ({ values, set }) => <PinField value={values.pin} onChange={(pin) => set({ pin })} />,
    save: ({ pin }) => (pin ? pairWithHub(wifi, hub, pin, wifiLogin) : noPin()),
  })
  if (joined) await finish()
}

async function joinByAddress(wifi: WifiClient, wifiLogin?: WifiLogin): Promise<void> {
  const joined = await openForm({
    title: say('Join by address', 'Address se jurein'),
    subtitle: say(
      "Address and PIN are on the Main device's WiFi Sync screen.",
      'Address aur PIN Main device ki WiFi Sync screen par hain.',
    ),
    width: 420,
    saveLabel: say('Join', 'Jurein'),
    values: { address: '', pin: '' },
    fields: ({ values, set }) => (
      <>
        <TextField
          label="Address"
          hint="192.168.1.10"
          isPrivate
          value={values.address}
          onChange={(address) => set({ address })}
        />
        <PinField value={values.pin} onChange={(pin) => set({ pin })} />
      </>
    ),
    save({ address, pin }) {
      if (!address.trim()) return say('Type the address of the Main device.', 'Main device ka address likhein.')
      return pin ? pairByAddress(wifi, address, pin, wifiLogin) : noPin()
    },
  })
  if (joined) await finish()
}

/** An empty PIN would count as a wrong one at the Main device. */
const noPin = () => say('Type the PIN.', 'PIN likhein.')

/** Takes the PIN also as it is shown, with a blank in the middle. */
function PinField({ value, onChange }: { value: string; onChange: (pin: string) => void }) {
  const change = (text: string) => onChange(digitsOf(text).slice(0, 6))
  return <TextField label="PIN" size="main" icon="lock" keys="numeric" isPrivate value={value} onChange={change} />
}

async function finish(): Promise<void> {
  for (const stack of stacks.innermostFirst()) await stack.closeAll()
  notice(say('Joined the Main device - the data is coming', 'Main device se jur gaya - data aa raha hai'))
}
