import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react'
import { damagedText } from '#core/database/files/storageProblem.ts'
import { errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Signal } from '#core/shop/Signal.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { requestSync } from '#core/sync/runs/sync.ts'
import { pickFile } from '#kit/files/pickFile.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { KitProvider } from '#kit/theme/KitProvider.tsx'
import { StartupScreen } from './StartupScreen.tsx'

interface Props {
  /** opens the shop's data with the settings; called again when the user tries again */
  open: () => Promise<ShopController>
  /** reads the rest and begins the work in the background */
  start: (shop: ShopController) => Promise<void>
  /** the animation switch as it stood last time, if known: the splash then need not wait for the settings */
  lastAnimations?: boolean
  /** plays the splash's sound; called once the settings are read */
  onSplash: () => void
  /** replaces damaged data with a backup; returns the reason if that fails */
  restore: (backup: Uint8Array) => Promise<string | undefined>
  /** leaves damaged data aside and begins an empty shop, which the server or the Main device fills */
  beginEmpty: () => Promise<void>
  /** fires when damage shows only while the shop is at work */
  damaged?: Signal
  children: ReactNode
}

const splashTime = { animated: 900, plain: 300 }

const damageQuestion = {
  title: 'Dukaan ki file ka aik hissa kharab hai',
  text: 'Is liye kuch bill ya records nahi khul rahe. Data server, Main device ya aap ki backup file se wapas aa sakta hai.',
  yes: 'Data wapas layein',
  no: 'Baad mein',
}

/** Shows the start-up screen until the shop is ready and the splash has had its minimum time. */
export function AppRoot({ open, start, lastAnimations, onSplash, restore, beginEmpty, damaged, children }: Props) {
  const [shop, setShop] = useState<ShopController>()
  const [animationsOn, setAnimationsOn] = useState(lastAnimations)
  const [problem, setProblem] = useState('')
  const [isDamaged, setIsDamaged] = useState(false)
  /** found while the shop was at work */
  const [hasDamage, setHasDamage] = useState(false)
  const [splashDone, setSplashDone] = useState(false)
  const begun = useRef(false)
  const hasSounded = useRef(false)

  const run = useCallback(async () => {
    setProblem('')
    setHasDamage(false)
    let opened: ShopController | undefined
    try {
      opened = await open()
      setAnimationsOn(opened.prefs.animations)
      if (opened.prefs.animations && !hasSounded.current) onSplash()
      hasSounded.current = true
      await start(opened)
      setShop(opened)
    } catch (error) {
      opened?.end()
      setAnimationsOn((known) => known ?? false)
      setProblem(errorText(error))
      setIsDamaged(errorText(error) === damagedText)
    }
  }, [open, start, onSplash])

  /** Leaves the shop for the ways back to its data. What waits is sent first: it is nowhere else. */
  const leaveDamaged = useCallback(async (opened: ShopController) => {
    setProblem('')
    setShop(undefined)
    await requestSync(opened)
    opened.end()
    setProblem(damagedText)
    setIsDamaged(true)
  }, [])

  const restoreBackup = async () => {
    const file = await pickFile('')
    if (!file) return
    const refused = await restore(new Uint8Array(await file.arrayBuffer())).catch(errorText)
    if (refused) setProblem(refused)
    else await run()
  }

  useEffect(() => {
    // In development React runs an effect twice: a second shop would work beside the first.
    if (!begun.current) void run()
    begun.current = true
  }, [run])
  useEffect(() => damaged?.listen(() => setHasDamage(true)), [damaged])
  useEffect(() => {
    if (!hasDamage || !shop || !splashDone) return
    void confirm(damageQuestion).then((isWanted) => (isWanted ? leaveDamaged(shop) : undefined))
  }, [hasDamage, shop, splashDone, leaveDamaged])
  useEffect(() => {
    if (animationsOn === undefined) return
    document.querySelector('#boot:not(.failed)')?.remove()
    const timer = setTimeout(() => setSplashDone(true), animationsOn ? splashTime.animated : splashTime.plain)
    return () => clearTimeout(timer)
  }, [animationsOn])

  if (animationsOn === undefined) return null
  if (shop && splashDone) return <ShopContext value={shop}>{children}</ShopContext>
  return (
    <KitProvider animations={animationsOn}>
      <StartupScreen
        problem={problem}
        animated={animationsOn}
        onRetry={run}
        onRestore={isDamaged ? restoreBackup : undefined}
        onBeginEmpty={isDamaged ? () => beginEmpty().then(run, (error) => setProblem(errorText(error))) : undefined}
        onEnd={() => setSplashDone(true)}
      />
    </KitProvider>
  )
}
