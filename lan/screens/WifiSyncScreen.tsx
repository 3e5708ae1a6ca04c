import { say } from '#core/formats/say.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import type { WifiClient } from '../WifiClient.ts'
import { IconRow } from './IconRow.tsx'
import { MainDevicePanel } from './MainDevicePanel.tsx'
import { StopButton, stopWifiSync } from './StopButton.tsx'
import { useWifi } from './useWifi.ts'
import { WifiJoinScreen } from './WifiJoinScreen.tsx'

const openJoinScreen = () => void openPage(<WifiJoinScreen />)

export function WifiSyncScreen() {
  const { role } = useWifi()
  return (
    <Page title="WiFi Sync" subtitle={say('Without internet, on the same WiFi', 'Bina internet, ek hi WiFi par')}>
      {role === 'off' && <Choices />}
      {role === 'hub' && <MainDevicePanel />}
      {role === 'client' && <JoinedPanel />}
    </Page>
  )
}

async function becomeMainDevice(wifi: WifiClient): Promise<void> {
  const problem = await wifi.becomeMainDevice()
  if (problem) notice(problem, true)
  else void syncNow(wifi.shop)
}

/** Where the old one is only off, the shop would be divided between the two. */
async function replaceMainDevice(wifi: WifiClient): Promise<void> {
  const question = {
    title: say('Will the old Main device never run again?', 'Purana Main device ab nahi chalega?'),
    text: say(
      "Go on only when it is broken. Then join the other devices with this device's PIN.",
      'Sirf tab aage barhein jab woh kharab ho gaya ho. Baqi devices ko phir is device ka PIN likh kar jorein.',
    ),
    yes: say('Make this the Main device', 'Is ko Main device banayein'),
    danger: true,
  }
  if (await confirm(question)) await becomeMainDevice(wifi)
}

function Choices() {
  const wifi = useWifi()
  const chevron = <Glyph name="chevron" />
  return (
    <Stack>
      {wifi.wasRemoved && (
        <InfoBox
          tone="warning"
          icon="wifi_off"
          action={<Button size="small" label={say('Stay apart', 'Alag rahein')} onPress={() => stopWifiSync(wifi)} />}
        >
          {say(
            'The Main device has removed this device. To join again it needs the PIN.',
            'Main device ne is device ko hata diya. Dobara jurne ke liye PIN lagega.',
          )}
        </InfoBox>
      )}
      <Grid columns={[1, 2]}>
        <Card onOpen={() => becomeMainDevice(wifi)}>
          <IconRow
            icon="main_device"
            tone="primary"
            title={say('Make this device the Main device', 'Is device ko Main device banayein')}
            lines={[
              say(
                'Choose the computer that is on all day. The others join it with a PIN.',
                'Woh computer chunein jo din bhar on rehta hai. Baqi devices is se PIN ke zariye jurte hain.',
              ),
            ]}
            end={chevron}
          />
        </Card>
        <Card onOpen={openJoinScreen}>
          <IconRow
            icon="join_device"
            tone="success"
            title={say('Join a Main device', 'Main device se jurein')}
            lines={[
              say(
                'There is a Main device already? Find it, and type the PIN that it shows.',
                'Dukaan mein Main device pehle se hai? Usay dhoondein aur us ki screen wala PIN likhein.',
              ),
            ]}
            end={chevron}
          />
        </Card>
      </Grid>
      <InfoBox>
        {wifi.available
          ? say(
              "One device's sales, stock and ledger show on the others at once, with or without internet.",
              'Ek device ki sale, stock aur khata foran baqi devices par nazar aata hai, internet ho ya na ho.',
            )
          : say(
              "WiFi sync works only in Tallivo's own window, not in a browser.",
              'WiFi sync sirf Tallivo ki apni window mein chalta hai, aam browser mein nahi.',
            )}
      </InfoBox>
    </Stack>
  )
}

function JoinedPanel() {
  const wifi = useWifi()
  const { shop, pairedHub, connected, isForgotten } = wifi
  const sync = () => Promise.all([syncNow(shop), connected === false && wifi.searchMainDevice()])
  return (
    <Stack>
      <Card>
        <IconRow
          icon={connected === false ? 'wifi_off' : 'wifi'}
          tone={connected === false ? 'warning' : 'success'}
          title={pairedHub ? say(`Joined: ${pairedHub.name}`, `Jura hua: ${pairedHub.name}`) : 'Main device'}
          lines={[
            pairedHub && `Address: ${pairedHub.host}:${pairedHub.port}`,
            // otherwise the sync's own text says it
            !isForgotten && connectionText(connected),
            shop.sync.text,
            !shop.account.hasEmailLogin &&
              say(`Login: by WiFi (${shop.account.email})`, `Login: WiFi ke zariye (${shop.account.email})`),
          ]}
        />
      </Card>
      <Grid columns={[1, 3]}>
        <Button kind="primary" icon="refresh" label={say('Sync now', 'Abhi sync karein')} onPress={sync} />
        <Button
          icon="join_device"
          label={
            isForgotten
              ? say('Join again by PIN', 'PIN se dobara jurein')
              : say('Join another Main device', 'Doosre Main device se jurein')
          }
          onPress={openJoinScreen}
        />
        <StopButton />
      </Grid>
      {connected === false && wifi.available && (
        <Card onOpen={() => replaceMainDevice(wifi)}>
          <IconRow
            icon="main_device"
            tone="primary"
            title={say('Make this device the Main device', 'Is device ko Main device banayein')}
            lines={[
              say(
                "When the old Main device is broken. This device's data takes its place.",
                'Jab purana Main device kharab ho gaya ho. Is device ka data us ki jagah le leta hai.',
              ),
            ]}
            end={<Glyph name="chevron" />}
          />
        </Card>
      )}
    </Stack>
  )
}

function connectionText(connected: boolean | undefined): string {
  if (connected === undefined) return say('Checking...', 'Check ho raha hai...')
  return connected
    ? say('In contact with the Main device', 'Main device se rabta hai')
    : say(
        'Main device not found now (same WiFi? Is its app open?)',
        'Main device abhi nahi mila (same WiFi? Main app khuli hai?)',
      )
}
