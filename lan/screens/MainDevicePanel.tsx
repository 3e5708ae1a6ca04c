import type { HubCloudStatus, HubDevice, HubInfo } from '#core/sync/lanClient.ts'
import { hubPort } from '#core/sync/lanProtocol.ts'
import { QrCode } from '#documents/codes/Code.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { isRecentlySeen } from '../WifiClient.ts'
import { IconRow } from './IconRow.tsx'
import { StopButton } from './StopButton.tsx'
import { useWifi } from './useWifi.ts'

export function MainDevicePanel() {
  const { hubInfo } = useWifi()
  return (
    <Stack>
      {hubInfo ? <Running info={hubInfo} /> : <NotRunning />}
      <InfoBox tone="warning">
        <Text size="heading">Zaroori</Text>
        Pehli dafa Windows "Firewall" pooche to "Allow access" dabayein (Private networks). Main PC ki app khuli
        rakhein.
      </InfoBox>
      <Stack row justify="flex-end">
        <StopButton />
      </Stack>
    </Stack>
  )
}

function NotRunning() {
  const wifi = useWifi()
  return (
    <Card>
      <IconRow
        icon="main_device"
        tone="danger"
        title="Main device chal nahi raha"
        lines={[wifi.lastError ?? (wifi.starting && 'Start ho raha hai...')]}
        end={<Button kind="primary" label="Start karein" busy={wifi.starting} onPress={() => wifi.startHub()} />}
      />
    </Card>
  )
}

function Running({ info }: { info: HubInfo }) {
  // Whoever joins by address has to type an unusual port too.
  const addresses = info.ips.map((ip) => (info.port === hubPort ? ip : `${ip}:${info.port}`))
  return (
    <>
      <Card>
        <IconRow
          icon="main_device"
          tone="success"
          title="Yeh device Main device hai"
          lines={[`Address: ${addresses.join(', ') || 'WiFi se jura nahi'}`, `Records: ${info.records}`]}
        />
      </Card>
      <Panes shares={[2, 3]} stackBelow={720} gap={12}>
        <PinCard info={info} />
        <Stack>
          <CloudCard cloud={info.cloud} />
          <DevicesCard devices={info.devices} />
        </Stack>
      </Panes>
    </>
  )
}

function PinCard({ info: { ips, port, hubId } }: { info: HubInfo }) {
  const wifi = useWifi()
  const pin = wifi.shop.prefs.text('lan_pin')
  return (
    <Card>
      <Stack align="center" gap={8}>
        <Text size="label">Doosre device par yeh PIN likhein</Text>
        <Text size="total">{pin.length === 6 ? `${pin.slice(0, 3)} ${pin.slice(3)}` : pin}</Text>
        {ips.length > 0 && <QrCode text={`POSLAN|${ips[0]}:${port}|${pin}|${hubId}`} size={190} onScreen />}
        <Button kind="quiet" icon="refresh" label="Naya PIN" onPress={() => wifi.newPin()} />
      </Stack>
    </Card>
  )
}

function CloudCard({ cloud: { online, waiting, lastOkAt, error } }: { cloud: HubCloudStatus }) {
  const { isOnOwnServer } = useWifi().shop.account
  const texts = isOnOwnServer ? ownServerTexts : internetTexts
  const isWorking = online && !error
  const title = waiting > 0 ? texts.sending : texts.synced
  return (
    <Card>
      <IconRow
        icon={isWorking ? 'cloud_done' : 'cloud_waiting'}
        tone={isWorking ? 'success' : 'warning'}
        title={isWorking ? title : texts.failing}
        lines={[
          waiting > 0 && `${waiting} change(s) ${texts.waiting}`,
          `${texts.last}: ${lastOkAt > 0 ? dateTimeText(lastOkAt) : 'abhi tak nahi'}`,
          error,
        ]}
      />
    </Card>
  )
}

const internetTexts = {
  synced: 'Internet server se bhi synced',
  sending: 'Internet server ko bhej rahe hain...',
  failing: 'Internet server: abhi nahi',
  waiting: 'internet par bhejne baqi',
  last: 'Aakhri internet sync',
}

/** A shop without an internet server keeps its second copy in the program's built-in one. */
const ownServerTexts: typeof internetTexts = {
  synced: 'Data is computer par mehfooz hai',
  sending: 'Is computer par copy ban rahi hai...',
  failing: 'Is computer ki copy: abhi nahi',
  waiting: 'copy hone baqi',
  last: 'Aakhri copy',
}

function DevicesCard({ devices }: { devices: HubDevice[] }) {
  return (
    <SectionCard title={`Jure hue devices (${devices.length})`} flush grow>
      {devices.map((device) => (
        <DeviceRow key={device.token} device={device} />
      ))}
      {devices.length === 0 && (
        <EmptyState
          icon="devices"
          title="Abhi koi device nahi jura"
          text={'Doosre device par "Main device se jurein" dabayein aur PIN likhein.'}
        />
      )}
    </SectionCard>
  )
}

function DeviceRow({ device }: { device: HubDevice }) {
  const wifi = useWifi()
  const { name, ip, lastSeen, token } = device
  const remove = async () => {
    const text = `"${name}" Main device se alag ho jayega. Dobara jurne ke liye PIN lagega.`
    if (await confirm({ title: 'Device hatayein?', text, yes: 'Hatao', danger: true })) await wifi.removeDevice(token)
  }
  return (
    <ListRow height={60}>
      <IconBadge icon="devices" tone={isRecentlySeen(device) ? 'success' : 'neutral'} size={36} round />
      <TwoLineText title={name} sub={`${ip && `${ip} • `}Aakhri rabta: ${dateTimeText(lastSeen)}`} wrapsSub />
      <Button size="small" icon="close" iconOnly label="Hatao" onPress={remove} />
    </ListRow>
  )
}
