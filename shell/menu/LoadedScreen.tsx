import { type ComponentType, useEffect, useState } from 'react'
import { Button } from '#kit/buttons/Button.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Waiting } from '../start/Waiting.tsx'

type Load<P> = () => Promise<ComponentType<P>>

/** What was opened before is there at once. */
const known = new WeakMap<object, unknown>()

/** Loads a screen's code before somebody asks for it. A failure shows when the screen is opened. */
export async function preloadScreen<P>(load: Load<P>): Promise<void> {
  if (known.has(load)) return
  const screen = await load().catch(() => undefined)
  if (screen) known.set(load, screen)
}

interface Props<P> {
  load: Load<P>
  props: P
}

/** A screen whose code comes when it is first opened. */
export function LoadedScreen<P extends object>({ load, props }: Props<P>) {
  const [problem, setProblem] = useState(false)
  const [, setTries] = useState(0)
  const Screen = known.get(load) as ComponentType<P> | undefined
  const isKnown = Screen !== undefined
  useEffect(() => {
    if (isKnown || problem) return
    let isHere = true
    load().then(
      (screen) => {
        known.set(load, screen)
        if (isHere) setTries((tries) => tries + 1)
      },
      (error) => {
        console.error(error)
        if (isHere) setProblem(true)
      },
    )
    return () => {
      isHere = false
    }
  }, [load, isKnown, problem])
  if (Screen) return <Screen {...props} />
  if (!problem) return <Waiting />
  return (
    <EmptyState
      icon="failed"
      title="Yeh page nahi khul saka"
      text="App shayad abhi update hui hai. Dobara kholein."
      action={<Button label="App dobara kholein" icon="refresh" onPress={() => location.reload()} />}
    />
  )
}
