import type { ComponentType } from 'react'
import { DesktopDashboard } from '../desktop/DesktopDashboard.tsx'
import { HomeDashboard } from './HomeDashboard.tsx'
import type { HomeAlert } from './homeAlerts.ts'

/** `hidden`: the user has switched the amounts off with the eye button. */
export interface HiddenProps {
  hidden: boolean
}

/** What a kind fills the home of a shop with. */
export interface HomeParts {
  /** phone layout: the three figures under today's sale */
  Tiles: ComponentType<HiddenProps>
  /** phone layout: cards between today's sale and the tools */
  Cards?: ComponentType<HiddenProps>
  /** phone layout: what the bell lists */
  alerts: readonly HomeAlert[]
  /** phone layout: sells the phone or laptop that has this number; false for any other code */
  sellUnit: (code: string) => boolean
  /** desktop view: the four figures under the tools */
  Kpis: ComponentType<HiddenProps>
  /** desktop view: the day's summary and the reminders, beside today's bills */
  Panel: ComponentType<HiddenProps>
}

/** The home of a shop that sells products, in the desktop view or the phone layout. */
export function ShopHome({ desktop, ...parts }: HomeParts & { desktop: boolean }) {
  return desktop ? <DesktopDashboard {...parts} /> : <HomeDashboard {...parts} />
}
