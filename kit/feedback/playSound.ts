import { readSwitch } from '../kitServices.ts'

const players = new Map<string, HTMLAudioElement>()
let playing: HTMLAudioElement | undefined

/** Plays one of the feedback sounds, instead of the one still playing; silent while sounds are off. */
export function playFeedbackSound(name: string, volume: number): void {
  if (!readSwitch('ui_sounds', true)) return
  playing?.pause()
  playing = play(`assets/anim/${name}.mp3`, volume)
}

/** The scanner's beep. It tells a cashier who looks elsewhere that the code was taken, so it sounds always. */
export function playBeep(): void {
  play('sounds/beep.mp3', 0.8)
}

/** A bell that calls somebody to a task, such as food that is ready. Its own setting decides whether it sounds. */
export function playAlert(name: string): void {
  play(`sounds/${name}.mp3`, 1)
}

function play(file: string, volume: number): HTMLAudioElement {
  const player = players.get(file) ?? new Audio(new URL(file, document.baseURI).href)
  players.set(file, player)
  player.volume = volume
  player.currentTime = 0
  // browsers stay silent until the first press on a page
  player.play().catch(() => {})
  return player
}
