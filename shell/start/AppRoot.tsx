import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react'
import { damagedText } from '../../core/database/files/storageProblem.ts'
import { errorText } from '../../core/formats/texts.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { ShopContext } from '../../core/shop/useShop.ts'
import { pickFile } from '../../kit/files/pickFile.ts'
import { KitProvider } from '../../kit/theme/KitProvider.tsx'
import { StartupScreen } from './StartupScreen.tsx'

interface Props {
  /** opens the shop's data with the settings; called again when the user tries again */
  open: () => Promise<ShopController>
  /** reads the rest and begins the work in the background */
  start: (shop: ShopController) => Promise<void>
  /** called when the splash appears, to play its sound */
  onSplash: (shop: ShopController) => void
  /** replaces damaged data with a backup; returns the reason if that fails */
  restore: (backup: Uint8Array) => Promise<string | undefined>
  children: ReactNode
}

const splashTime = { animated: 900, plain: 300 }

/** Shows the start-up screen until the shop is ready and the splash has had its minimum time. */
export function AppRoot({ open, start, onSplash, restore, children }: Props) {
  const [shop, setShop] = useState<ShopController>()
  const [animationsOn, setAnimationsOn] = useState<boolean>()
  const [problem, setProblem] = useState('')
  const [isDamaged, setIsDamaged] = useState(false)
  const [splashDone, setSplashDone] = useState(false)
  const begun = useRef(false)
  const splashBegun = useRef(false)

  const run = useCallback(async () => {
    setProblem('')
    let opened: ShopController | undefined
    try {
      opened = await open()
      setAnimationsOn(opened.prefs.animations)
      if (!splashBegun.current) {
        splashBegun.current = true
        if (opened.prefs.animations) onSplash(opened)
        setTimeout(() => setSplashDone(true), opened.prefs.animations ? splashTime.animated : splashTime.plain)
      }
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
  const waiting = animationsOn === undefined
  useEffect(() => {
    if (!waiting) document.getElementById('boot')?.remove()
  }, [waiting])

  if (waiting) return null
  if (shop && splashDone) return <ShopContext value={shop}>{children}</ShopContext>
  return (
    <KitProvider animations={animationsOn}>
      <StartupScreen
        problem={problem}
        animated={animationsOn}
        onRetry={run}
        onRestore={isDamaged ? restoreBackup : undefined}
        onEnd={() => setSplashDone(true)}
      />
    </KitProvider>
  )
}
