import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react'
import { damagedText } from '#core/database/files/storageProblem.ts'
import { errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { pickFile } from '#kit/files/pickFile.ts'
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
  children: ReactNode
}

const splashTime = { animated: 900, plain: 300 }

/** Shows the start-up screen until the shop is ready and the splash has had its minimum time. */
export function AppRoot({ open, start, lastAnimations, onSplash, restore, beginEmpty, children }: Props) {
  const [shop, setShop] = useState<ShopController>()
  const [animationsOn, setAnimationsOn] = useState(lastAnimations)
  const [problem, setProblem] = useState('')
  const [isDamaged, setIsDamaged] = useState(false)
  const [splashDone, setSplashDone] = useState(false)
  const begun = useRef(false)
  const hasSounded = useRef(false)

  const run = useCallback(async () => {
    setProblem('')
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
