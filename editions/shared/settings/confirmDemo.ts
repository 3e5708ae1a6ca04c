import { say } from '#core/formats/say.ts'
import { confirm } from '#kit/overlays/confirm.tsx'

/** Asked before an empty shop is filled with sample records; `text` says which. */
export const confirmDemo = (text: string): Promise<boolean> =>
  confirm({ title: 'Demo data?', text, yes: say('Yes', 'Haan') })
