/*
 * Draws the phone's bottom bar from the navigation: the tabs become its commands, and the counter
 * button its main one.
 */
import { BottomBar } from '../../kit/menus/BottomBar.tsx'
import { useCounterButton, usePlaces } from './shellButtons.ts'
import type { ShellNavigation } from './useShellNavigation.tsx'

export function ShellBottomBar({ at }: { at: ShellNavigation }) {
  return <BottomBar commands={usePlaces(at)} main={useCounterButton()} current={at.tab} mainLabelled />
}
