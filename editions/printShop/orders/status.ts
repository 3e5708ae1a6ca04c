import type { IconKey } from '#kit/icons/IconKey.ts'
import type { Tone } from '#kit/theme/styling.ts'

/** The way of a job, in its order. */
export const statuses = ['order', 'design', 'printing', 'ready', 'delivered'] as const
export type OrderStatus = (typeof statuses)[number]

export const nextStatus = (status: OrderStatus): OrderStatus | undefined => statuses[statuses.indexOf(status) + 1]

export const isBeingMade = (status: OrderStatus): boolean => status !== 'ready' && status !== 'delivered'

interface StatusStyle {
  label: string
  long: string
  /** the button that leads to this status */
  action: string
  icon: IconKey
  tone: Tone
  progress: number
}

export const statusStyles: Record<OrderStatus, StatusStyle> = {
  order: { label: 'Order', long: 'Order aa gaya', action: 'Order lein', icon: 'invoice', tone: 'info', progress: 0.1 },
  design: {
    label: 'Design',
    long: 'Design ban raha hai',
    action: 'Design shuru karein',
    icon: 'design',
    tone: 'kind',
    progress: 0.35,
  },
  printing: {
    label: 'Printing',
    long: 'Printing ho rahi hai',
    action: 'Printing shuru karein',
    icon: 'printer',
    tone: 'warning',
    progress: 0.65,
  },
  ready: {
    label: 'Tayyar',
    long: 'Order tayyar hai',
    action: 'Tayyar ho gaya',
    icon: 'done',
    tone: 'success',
    progress: 0.9,
  },
  delivered: {
    label: 'Delivered',
    long: 'Deliver ho gaya',
    action: 'Deliver kar diya',
    icon: 'delivery',
    tone: 'neutral',
    progress: 1,
  },
}
