/**
 * Makes the sound files: `node tools/assets/sounds.ts`. They are kept in the repository; run it again after a change of
 * a melody. Needs the encoder `lame` on the path (Debian: `apt-get install lame`).
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'

const rate = 44_100

/** Draws a note into the samples: a voice, its pitch in Hz, when it starts and how long it sounds in ms. */
type Note = [voice: Voice, hertz: number, start: number, length: number]
type Voice = (hertz: number, second: number, length: number) => number

const wave = (hertz: number, second: number) => Math.sin(2 * Math.PI * hertz * second)
const fading = (second: number, length: number, speed: number) => Math.exp((-speed * second) / length)

const tone: Voice = (hertz, second, length) =>
  (wave(hertz, second) + 0.25 * wave(2 * hertz, second)) * fading(second, length, 4)

const bell: Voice = (hertz, second, length) =>
  wave(hertz, second) * fading(second, length, 4) + 0.5 * wave(2.76 * hertz, second) * fading(second, length, 9)

/** Slides up to 1300 Hz; the phase is the pitch summed up over the time. */
const glide: Voice = (hertz, second, length) => {
  const phase = hertz * second + ((1300 - hertz) * second * second) / (2 * length)
  return (wave(phase, 1) + 0.25 * wave(2 * phase, 1)) * fading(second, length, 2)
}

/** A paper-like rustle. The same numbers at each run, so that the files stay the same. */
const rustle: Voice = (_hertz, second, length) => {
  const seed = Math.sin(second * rate * 12.9898) * 43_758.5453
  return 0.35 * (2 * (seed - Math.floor(seed)) - 1) * fading(second, length, 3)
}

const sounds: Record<string, Note[]> = {
  'sounds/beep': [[tone, 1760, 0, 90]],
  'sounds/qd_ready': [
    [bell, 1568, 0, 500],
    [bell, 1568, 320, 780],
  ],
  'sounds/qd_new': [
    [bell, 988, 0, 320],
    [bell, 784, 260, 540],
  ],
  'assets/anim/splash': [
    [tone, 392, 0, 800],
    [tone, 494, 80, 720],
    [tone, 587, 160, 640],
    [tone, 784, 240, 660],
  ],
  'assets/anim/payment_done': [
    [tone, 523, 0, 140],
    [tone, 659, 90, 140],
    [tone, 784, 180, 160],
    [tone, 1047, 270, 430],
  ],
  'assets/anim/ep_sent': [
    [glide, 400, 0, 240],
    [tone, 1319, 220, 280],
  ],
  'assets/anim/whatsapp_share': [
    [tone, 740, 0, 80],
    [tone, 988, 90, 170],
  ],
  'assets/anim/udhaar_paid': [
    [tone, 659, 0, 130],
    [tone, 880, 120, 130],
    [tone, 1109, 240, 360],
  ],
  'assets/anim/failed': [
    [tone, 330, 0, 180],
    [tone, 247, 170, 330],
  ],
  'assets/anim/sync_done': [
    [tone, 784, 0, 110],
    [tone, 1175, 100, 250],
  ],
  'assets/anim/add_to_cart': [
    [tone, 880, 0, 70],
    [tone, 1319, 60, 120],
  ],
  'assets/anim/printing': [
    [rustle, 0, 0, 60],
    [rustle, 0, 120, 60],
    [rustle, 0, 240, 60],
    [tone, 1175, 340, 160],
  ],
}

for (const [name, notes] of Object.entries(sounds)) encode(`web/public/${name}.mp3`, play(notes))

function play(notes: Note[]): Float64Array {
  const end = Math.max(...notes.map(([, , start, length]) => start + length))
  const samples = new Float64Array(Math.ceil((end / 1000) * rate))
  for (const [voice, hertz, start, length] of notes) {
    const first = Math.round((start / 1000) * rate)
    const count = Math.floor((length / 1000) * rate)
    for (let i = 0; i < count && first + i < samples.length; i++) {
      const second = i / rate
      // 4 ms to swell and 10 ms to die away, or the ends would click
      const edge = Math.min(1, second / 0.004, (length / 1000 - second) / 0.01)
      samples[first + i] += edge * voice(hertz, second, length / 1000)
    }
  }
  const peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0)
  return samples.map((sample) => (0.8 * sample) / peak)
}

function encode(path: string, samples: Float64Array): void {
  mkdirSync(dirname(path), { recursive: true })
  const raw = Buffer.from(Int16Array.from(samples, (sample) => Math.round(sample * 32_767)).buffer)
  const form = ['-r', '-s', '44.1', '--bitwidth', '16', '--signed', '--little-endian', '-m', 'm']
  execFileSync('lame', ['--quiet', ...form, '--cbr', '-b', '96', '-', path], { input: raw })
}
