import type { ComponentType } from 'react'
import { Button } from '#kit/buttons/Button.tsx'
import { loadPart, useLoaded } from '#kit/frame/useLoaded.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Waiting } from '../start/Waiting.tsx'

type Load<P> = () => Promise<ComponentType<P>>

/** Loads a screen's code before somebody asks for it. A failure shows when the screen is opened. */
export const preloadScreen = <P,>(load: Load<P>): Promise<unknown> => loadPart(load).catch(() => undefined)

interface Props<P> {
  load: Load<P>
  props: P
}

/** A screen whose code comes when it is first opened. */
export function LoadedScreen<P extends object>({ load, props }: Props<P>) {
  const { part: Screen, failed, retry } = useLoaded(load)
  if (Screen) return <Screen {...props} />
  if (!failed) return <Waiting />
  return (
    <EmptyState
      icon="failed"
      title="Yeh page nahi khul saka"
      text="Internet ya server se rabta nahi, ya app abhi update hui hai."
      action={
        <Stack row wrap justify="center">
          <Button kind="primary" label="Dobara koshish karein" icon="refresh" onPress={retry} />
          <Button label="App dobara kholein" onPress={() => location.reload()} />
        </Stack>
      }
    />
  )
}
