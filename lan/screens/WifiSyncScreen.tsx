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
    <Page title="WiFi Sync" subtitle="Bina internet, ek hi WiFi par">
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
    title: 'Purana Main device ab nahi chalega?',
    text: 'Sirf tab aage barhein jab woh kharab ho gaya ho. Baqi devices ko phir is device ka PIN likh kar jorein.',
    yes: 'Is ko Main device banayein',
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
          action={<Button size="small" label="Alag rahein" onPress={() => stopWifiSync(wifi)} />}
        >
          Main device ne is device ko hata diya. Dobara jurne ke liye PIN lagega.
        </InfoBox>
      )}
      <Grid columns={[1, 2]}>
        <Card onOpen={() => becomeMainDevice(wifi)}>
          <IconRow
            icon="main_device"
            tone="primary"
            title="Is device ko Main device banayein"
            lines={['Woh computer chunein jo din bhar on rehta hai. Baqi devices is se PIN ke zariye jurte hain.']}
            end={chevron}
          />
        </Card>
        <Card onOpen={openJoinScreen}>
          <IconRow
            icon="join_device"
            tone="success"
            title="Main device se jurein"
            lines={['Dukaan mein Main device pehle se hai? Usay dhoondein aur us ki screen wala PIN likhein.']}
            end={chevron}
          />
        </Card>
      </Grid>
      <InfoBox>
        {wifi.available
          ? 'Ek device ki sale, stock aur khata foran baqi devices par nazar aata hai, internet ho ya na ho.'
          : 'WiFi sync sirf Tallivo ki apni window mein chalta hai, aam browser mein nahi.'}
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
          title={pairedHub ? `Jura hua: ${pairedHub.name}` : 'Main device'}
          lines={[
            pairedHub && `Address: ${pairedHub.host}:${pairedHub.port}`,
            // otherwise the sync's own text says it
            !isForgotten && connectionText(connected),
            shop.sync.text,
            !shop.account.hasEmailLogin && `Login: WiFi ke zariye (${shop.account.email})`,
          ]}
        />
      </Card>
      <Grid columns={[1, 3]}>
        <Button kind="primary" icon="refresh" label="Abhi sync karein" onPress={sync} />
        <Button
          icon="join_device"
          label={isForgotten ? 'PIN se dobara jurein' : 'Doosre Main device se jurein'}
          onPress={openJoinScreen}
        />
        <StopButton />
      </Grid>
      {connected === false && wifi.available && (
        <Card onOpen={() => replaceMainDevice(wifi)}>
          <IconRow
            icon="main_device"
            tone="primary"
            title="Is device ko Main device banayein"
            lines={['Jab purana Main device kharab ho gaya ho. Is device ka data us ki jagah le leta hai.']}
            end={<Glyph name="chevron" />}
          />
        </Card>
      )}
    </Stack>
  )
}

function connectionText(connected: boolean | undefined): string {
  if (connected === undefined) return 'Check ho raha hai...'
  return connected ? 'Main device se rabta hai' : 'Main device abhi nahi mila (same WiFi? Main app khuli hai?)'
}
