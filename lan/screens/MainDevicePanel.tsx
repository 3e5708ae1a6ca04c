import { say } from '#core/formats/say.ts'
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
        <Text size="heading">{say('Important', 'Zaroori')}</Text>
        {say(
          'When Windows "Firewall" asks for the first time, press "Allow access" (Private networks). Keep the app open on the Main PC.',
          'Pehli dafa Windows "Firewall" pooche to "Allow access" dabayein (Private networks). Main PC ki app khuli rakhein.',
        )}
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
        title={say('The Main device is not running', 'Main device chal nahi raha')}
        lines={[wifi.lastError ?? (wifi.starting && say('Starting...', 'Start ho raha hai...'))]}
        end={
          <Button
            kind="primary"
            label={say('Start', 'Start karein')}
            busy={wifi.starting}
            onPress={() => wifi.startHub()}
          />
        }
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
          title={say('This device is the Main device', 'Yeh device Main device hai')}
          lines={[
            `Address: ${addresses.join(', ') || say('not on a WiFi', 'WiFi se jura nahi')}`,
            `Records: ${info.records}`,
          ]}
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
        <Text size="label">{say('Type this PIN on the other device', 'Doosre device par yeh PIN likhein')}</Text>
        <Text size="total">{pin.length === 6 ? `${pin.slice(0, 3)} ${pin.slice(3)}` : pin}</Text>
        {ips.length > 0 && <QrCode text={`POSLAN|${ips[0]}:${port}|${pin}|${hubId}`} size={190} onScreen />}
        <Button kind="quiet" icon="refresh" label={say('New PIN', 'Naya PIN')} onPress={() => wifi.newPin()} />
      </Stack>
    </Card>
  )
}

function CloudCard({ cloud: { online, waiting, lastOkAt, error } }: { cloud: HubCloudStatus }) {
  const { isOnOwnServer } = useWifi().shop.account
  const texts = isOnOwnServer ? ownServerTexts() : internetTexts()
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
          `${texts.last}: ${lastOkAt > 0 ? dateTimeText(lastOkAt) : say('not yet', 'abhi tak nahi')}`,
          error,
        ]}
      />
    </Card>
  )
}

const internetTexts = () => ({
  synced: say('Synced with the internet server, too', 'Internet server se bhi synced'),
  sending: say('Sending to the internet server...', 'Internet server ko bhej rahe hain...'),
  failing: say('Internet server: not now', 'Internet server: abhi nahi'),
  waiting: say('still to be sent to the internet', 'internet par bhejne baqi'),
  last: say('Last internet sync', 'Aakhri internet sync'),
})

/** A shop without an internet server keeps its second copy in the program's built-in one. */
const ownServerTexts: typeof internetTexts = () => ({
  synced: say('The data is safe on this computer', 'Data is computer par mehfooz hai'),
  sending: say('A copy is being made on this computer...', 'Is computer par copy ban rahi hai...'),
  failing: say("This computer's copy: not now", 'Is computer ki copy: abhi nahi'),
  waiting: say('still to be copied', 'copy hone baqi'),
  last: say('Last copy', 'Aakhri copy'),
})

function DevicesCard({ devices }: { devices: HubDevice[] }) {
  return (
    <SectionCard title={`${say('Joined devices', 'Jure hue devices')} (${devices.length})`} flush grow>
      {devices.map((device) => (
        <DeviceRow key={device.token} device={device} />
      ))}
      {devices.length === 0 && (
        <EmptyState
          icon="devices"
          title={say('No device has joined yet', 'Abhi koi device nahi jura')}
          text={say(
            'On the other device press "Join a Main device" and type the PIN.',
            'Doosre device par "Main device se jurein" dabayein aur PIN likhein.',
          )}
        />
      )}
    </SectionCard>
  )
}

function DeviceRow({ device }: { device: HubDevice }) {
  const wifi = useWifi()
  const { name, ip, lastSeen, token } = device
  const remove = async () => {
    const text = say(
      `"${name}" will leave the Main device. To join again it needs the new PIN.`,
      `"${name}" Main device se alag ho jayega. Dobara jurne ke liye naya PIN lagega.`,
    )
    if (
      await confirm({
        title: say('Remove the device?', 'Device hatayein?'),
        text,
        yes: say('Remove', 'Hatao'),
        danger: true,
      })
    )
      await wifi.removeDevice(token)
  }
  return (
    <ListRow height={60}>
      <IconBadge icon="devices" tone={isRecentlySeen(device) ? 'success' : 'neutral'} size={36} round />
      <TwoLineText
        title={name}
        sub={`${ip && `${ip} • `}${say('Last contact', 'Aakhri rabta')}: ${dateTimeText(lastSeen)}`}
        wrapsSub
      />
      <Button size="small" icon="close" iconOnly label={say('Remove', 'Hatao')} onPress={remove} />
    </ListRow>
  )
}
