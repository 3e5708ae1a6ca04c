import type { ReactNode } from 'react'
import { useShopController } from '#core/shop/useShop.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { PullDown } from '#kit/frame/PullDown.tsx'
import { Awning } from '#kit/surfaces/Awning.tsx'
import { HomeHeader } from './HomeHeader.tsx'
import css from './HomeScaffold.module.css'
import type { HomeAlert } from './homeAlerts.ts'

interface Props {
  /** the kind's own rows under the bell */
  alerts?: readonly HomeAlert[]
  summary: ReactNode
  /** further cards about the day */
  day?: ReactNode
  quick: ReactNode
  overview: ReactNode
  more: ReactNode
}

/** The frame of both homes: header and summary under the awning, then the day and the shop's tools. */
export function HomeScaffold({ alerts = [], summary, day, quick, overview, more }: Props) {
  const shop = useShopController()
  return (
    <PullDown className={css.home} onRefresh={() => syncNow(shop)}>
      <div className={css.band}>
        <Awning form="band" height={140} stripe={32.4} />
      </div>
      <div className={css.content}>
        <div className={css.head}>
          <HomeHeader ownAlerts={alerts} />
        </div>
        <div className={css.summary}>{summary}</div>
        {day && <div className={css.day}>{day}</div>}
        <section className={css.quick}>{quick}</section>
        <section className={css.overview}>{overview}</section>
        <section className={css.more}>{more}</section>
      </div>
    </PullDown>
  )
}
