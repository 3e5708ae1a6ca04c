/*
 * Defines the stored step of a delivery and the stored place of a rider, the arithmetic that puts
 * riders on a panel, and the three operations that write these documents. assignRider starts a
 * status at the first step, advanceRiderStatus moves it along riderSteps, and shareRiderPosition
 * renews the rider's single position. The map functions expect positions that have passed hasFix.
 */
import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { looseDecimal, looseInteger, looseText, strictFlag } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { billClosed } from '../orders/operations.ts'
import { type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { requireRole, staffAtCounter, staffUsers } from '../staff/staffUser.ts'

/**
 * The order is a rule: an index further on means a later stage, the next element is the next step,
 * and the last one means finished. A new step has to go in at its place in the sequence.
 */
export const riderSteps = ['assigned', 'picked', 'onway', 'delivered']

/** One for each delivery that has a rider, under the order's id. Apart from the order, so a rider never writes a bill. */
export const riderStatuses = docFamily(
  'qd_ord',
  'rs_',
  { order: looseText(), rider: looseText(), status: looseText('assigned'), at: looseInteger() },
  { tag: 'rs', order: newestFirst('at'), load: 'history' },
)

export type RiderStatus = DocOf<typeof riderStatuses>

/** One for each rider, under his user id. */
export const riderPositions = docFamily(
  'qd_log',
  'gps_',
  {
    user: looseText(),
    name: looseText(),
    lat: looseDecimal(),
    lng: looseDecimal(),
    duty: strictFlag(),
    at: looseInteger(),
  },
  { tag: 'gps' },
)

export type RiderPosition = DocOf<typeof riderPositions>
export type Coordinates = Pick<RiderPosition, 'lat' | 'lng'>

/**
 * 1,800,000 ms are thirty minutes. A phone that stops reporting drops out after that, although its
 * stored duty flag is still on.
 */
export const isRiderLive = (position: RiderPosition | undefined, now: number): boolean =>
  position?.duty === true && now - position.at < 1_800_000

/** 0 / 0 is stored for a rider whose phone never found its place. */
export const hasFix = ({ lat, lng }: Coordinates): boolean => lat !== 0 || lng !== 0

/**
 * Divides by the number of positions, so the list must not be empty for the result to be of use.
 */
export function meanPosition(positions: readonly Coordinates[]): Coordinates {
  const mean = (key: 'lat' | 'lng') => sumOf(positions, (position) => position[key]) / positions.length
  return { lat: mean('lat'), lng: mean('lng') }
}

/** Points on a panel, north up, with the middle of all riders in its middle. */
export function projectRiderPositions(positions: readonly Coordinates[], width: number, height: number) {
  const centre = meanPosition(positions)
  const distances = positions.flatMap(({ lat, lng }) => [Math.abs(lat - centre.lat), Math.abs(lng - centre.lng)])
  // The degrees that fit across the panel. If the farthest rider is 0.05 from the centre, span is
  // 0.12 and he stands 0.05 / 0.12, about 42 %, of the panel from its middle. The floor of 0.01
  // prevents a division by zero when the riders are all at one spot or there is just one.
  const span = Math.max(0.01, 2.4 * Math.max(...distances))
  // Latitude is subtracted because y grows downwards on the screen. The limits hold a marker 50
  // pixels from the left, right and top edges and 20 from the bottom.
  return positions.map(({ lat, lng }) => ({
    x: Math.min(Math.max(width / 2 + ((lng - centre.lng) / span) * width, 50), width - 50),
    y: Math.min(Math.max(height / 2 - ((lat - centre.lat) / span) * height, 50), height - 20),
  }))
}

function assignRider(tx: Tx, orderId: string, riderId: string): RestaurantOrder {
  staffAtCounter(tx, 'riders')
  const rider = liveDoc(tx, staffUsers, riderId)
  // The code below reads rider.name without a test, so it relies on refuse ending the operation
  // here.
  if (!rider?.active || rider.role !== 'rider') refuse('Yeh rider ab maujood nahi')
  const order = liveDoc(tx, restaurantOrders, orderId)
  // A missing order has no type and is refused here too. A paid delivery passes, so a rider can
  // still be given after payment.
  if (order?.type !== 'delivery' || order.status === 'cancelled') refuse(billClosed)
  const status = { order: orderId, rider: riderId, status: 'assigned', at: tx.now }
  // The key comes from the order's id, so a new rider takes over the same status document, set
  // back to assigned, and no second one arises. The order gets its rider in the same transaction,
  // which keeps the two in agreement.
  upsertDoc(tx, riderStatuses.write(status, riderStatuses.keyOf(orderId)))
  return changeDoc(tx, restaurantOrders, orderId, { rider: riderId, riderName: rider.name })!
}

/** A rider moves only his own deliveries, and only forward. */
function advanceRiderStatus(tx: Tx, orderId: string, status: string): void {
  const { id } = requireRole(tx, 'rider')
  const order = liveDoc(tx, restaurantOrders, orderId)
  // A missing order fails the same test, since undefined is not the rider's id.
  if (order?.rider !== id || order.status === 'cancelled') refuse('Yeh delivery ab aap ke paas nahi')
  const uid = riderStatuses.keyOf(orderId)
  // An unknown step has index -1 and assigned has 0, so neither is ever written here. A repeated
  // or earlier step ends without an error, while a jump from picked (1) to delivered (3) is
  // accepted.
  if (riderSteps.indexOf(status) <= Math.max(riderSteps.indexOf(liveDoc(tx, riderStatuses, uid)?.status ?? ''), 0))
    return
  // The time goes in twice: at holds the latest step, and a field named after the step, such as
  // t_picked, holds this one.
  upsertDoc(tx, riderStatuses.write({ order: orderId, rider: id, status, at: tx.now, [`t_${status}`]: tx.now }, uid))
}

/** Without coordinates the last known ones stay. */
function shareRiderPosition(tx: Tx, duty: boolean, found?: Coordinates): void {
  const { id, name } = requireRole(tx, 'rider')
  const uid = riderPositions.keyOf(id)
  // Takes the new place, else the stored one, else 0 / 0, which hasFix reads as no place.
  const { lat, lng } = found ?? liveDoc(tx, riderPositions, uid) ?? { lat: 0, lng: 0 }
  upsertDoc(tx, riderPositions.write({ user: id, name, lat, lng, duty, at: tx.now }, uid))
}

export const riderOperations = { writes: { assignRider, advanceRiderStatus, shareRiderPosition } }
