import { useEffect, useRef, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { copiedAt, copiesIn, isOverdue } from '#core/shop/backup/runBackup.ts'
import { useShopController } from '#core/shop/useShop.ts'
import type { Alert } from '#kit/menus/openAlerts.tsx'
import { useUndoneDeeds } from './useUndoneDeeds.ts'

const betweenLooks = 3_600_000
/** After a holiday the newest copy is old as well, until the first quiet minutes at the till. */
const timeToCopy = 1_800_000
const copyTarget = 'daily copies'

/**
 * Whether the desktop program could make no copy of the shop for days: its disk is full, or the owner's stick is away. It
 * looks again when `choices` has changed.
 */
export function useLacksCopy(choices: number): boolean {
  const { ports, prefs, profile } = useShopController()
  const [lacksCopy, setLacksCopy] = useState(false)
  const lateSince = useRef(0)
  const openedAt = profile?.createdAt
  const isWanted = prefs.flag('cloud_sync_enabled', true)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a choice changes what is there
  useEffect(() => {
    const { backups } = ports
    if (!backups || openedAt === undefined || !isWanted) return
    const look = async () => {
      const [folder] = await backups.folders()
      const [newest] = folder ? await copiesIn(folder) : []
      const isLate = isOverdue(newest ? copiedAt(newest) : openedAt)
      lateSince.current = isLate ? lateSince.current || Date.now() : 0
      setLacksCopy(isLate && Date.now() - lateSince.current > timeToCopy)
    }
    const lookOrWait = () => void look().catch(console.warn)
    lookOrWait()
    const timer = setInterval(lookOrWait, betweenLooks)
    return () => clearInterval(timer)
  }, [ports, openedAt, isWanted, choices])
  return isWanted && lacksCopy
}

/** What stands first in the alerts of every kind. `see` opens one, and gives false for the target of another alert. */
export function useCommonAlerts(): { alerts: Alert[]; see: (target: string) => boolean } {
  const shop = useShopController()
  const undone = useUndoneDeeds()
  const [choices, setChoices] = useState(0)
  const lacksCopy = useLacksCopy(choices)
  const copy: Alert = {
    icon: 'save',
    tone: 'danger',
    title: say('No daily copy for 3 days', '3 din se rozana copy nahi bani'),
    detail: say('The disk is full, or the USB stick is missing', 'Disk bhari hui hai, ya USB nahi laga'),
    target: copyTarget,
  }
  const see = (target: string) => {
    if (target !== copyTarget) return undone.see(target)
    import('../settings/CopyRows.tsx')
      .then(({ choosePlace }) => choosePlace(shop, shop.ports.backups!))
      .then(() => setChoices(choices + 1))
    return true
  }
  return { alerts: [...(lacksCopy ? [copy] : []), ...undone.alerts], see }
}
