import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { restaurantCalls } from '../calls.ts'
import { dealContents } from '../dishes/menuItem.ts'
import { lineText, orderTypes, typeAndPlace } from '../orders/order.ts'
import { StatusPill } from '../orders/orderViews.tsx'
import { printKot } from '../papers/slipChoosers.tsx'
import { clockText, minute } from '../times.ts'
import { type KitchenTicket, prepMinutes, ticketStart } from './ticket.ts'

/** The wide display hangs on the kitchen's wall and is read from a few steps away. */
const textSizes = {
  wall: { no: 'figure', dish: 'kpi', detail: 'title' },
  hand: { no: 'title', dish: 'bar', detail: 'body' },
} as const

interface Props {
  ticket: KitchenTicket
  /** lines of other stations are shown faintly; empty for all */
  station: string
  now: number
  isLate: boolean
}

export function KitchenTicketCard({ ticket, station, now, isLate }: Props) {
  const shop = useShopController()
  const { no, type, place, round, lines, note, status } = ticket
  const sizes = textSizes[useIsPhone() ? 'hand' : 'wall']
  return (
    <article aria-label={`KOT #${no} Round ${round}`}>
      <Card space="small" tone={isLate ? 'danger' : undefined} edged={isLate}>
        <Stack gap={8}>
          <Stack row gap={8} align="center">
            <Text size={sizes.no}>#{no}</Text>
            {isLate ? <Pill tone="danger">Overdue</Pill> : <StatusPill status={status} />}
            <Stack row grow gap={4} justify="end">
              <Glyph name="clock" size={18} />
              <Text size={sizes.detail} tone={isLate ? 'danger' : 'ink'}>
                {clockText(now - ticketStart(ticket))}
              </Text>
            </Stack>
            <Button
              label="KOT print"
              icon="printer"
              iconOnly
              size="small"
              kind="quiet"
              onPress={() => printKot(shop, ticket)}
            />
          </Stack>
          <Stack row gap={8} align="center">
            <Glyph name={orderTypes[type].icon} size={20} />
            <Stack grow>
              <Text size={sizes.detail} tone="ink">
                {typeAndPlace(type, place)}
              </Text>
            </Stack>
            {round > 1 && (
              <Pill tone="violet" large>
                Round {round}
              </Pill>
            )}
          </Stack>
          {lines.map((line) =>
            station && line.st !== station ? (
              <Text key={line.id} tone="muted">
                {lineText(line)} • {line.st}
              </Text>
            ) : (
              <Stack key={line.id} gap={0}>
                <Text size={sizes.dish}>{lineText(line)}</Text>
                <Text size={sizes.detail} tone="muted">
                  {dealContents(shop, line)}
                </Text>
                {line.note && (
                  <Text size={sizes.detail} tone="danger">
                    * {line.note}
                  </Text>
                )}
              </Stack>
            ),
          )}
          {note && (
            <InfoBox tone="warning" icon="note">
              <Text size={sizes.detail} tone="ink">
                {note}
              </Text>
            </InfoBox>
          )}
          <TicketActions ticket={ticket} now={now} />
        </Stack>
      </Card>
    </article>
  )
}

function TicketActions({ ticket, now }: Pick<Props, 'ticket' | 'now'>) {
  const calls = restaurantCalls(useShopController())
  const [prep, setPrep] = useState(prepMinutes(ticket))
  const advance = (status: 'cooking' | 'ready' | 'served') => async () =>
    accepted(await calls.advanceTicket(ticket.uid, status, prep))
  if (ticket.status === 'ready') return <Button label="Serve ho gaya" icon="done" wide onPress={advance('served')} />
  if (ticket.status === 'cooking')
    return (
      <>
        <PrepTimerBar minutes={prepMinutes(ticket)} elapsed={now - ticketStart(ticket)} />
        <Button label="Ready" icon="check" kind="send" wide onPress={advance('ready')} />
      </>
    )
  return (
    <Panes stackBelow={300}>
      <Stack row gap={8}>
        <Stepper whole label="Prep minutes" min={5} max={90} step={5} value={prep} onChange={setPrep} />
        <Text size="label">min</Text>
      </Stack>
      <Button label="Accept" kind="primary" wide onPress={advance('cooking')} />
    </Panes>
  )
}

function PrepTimerBar({ minutes, elapsed }: { minutes: number; elapsed: number }) {
  const left = minutes * minute - elapsed
  const text = `Prep ${minutes} min • ${left < 0 ? `${Math.ceil(-left / minute)} min late` : `${clockText(left)} baqi`}`
  return (
    <Stack gap={4}>
      <ProgressBar
        label="Prep"
        part={Math.min(Math.max(elapsed / (minutes * minute), 0), 1)}
        tone={left < 0 ? 'danger' : 'warning'}
      />
      <Text size="label" tone={left < 0 ? 'danger' : 'muted'}>
        {text}
      </Text>
    </Stack>
  )
}
