import { confirm } from '#kit/overlays/confirm.tsx'
import { say } from '#kit/texts/say.ts'

/** Asked before an empty shop is filled with sample records; `text` says which. */
export const confirmDemo = (text: string): Promise<boolean> =>
  confirm({ title: 'Demo data?', text, yes: say('Yes', 'Haan') })
