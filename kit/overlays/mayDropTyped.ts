import { confirm } from './confirm.tsx'

/** Asked before a form goes away in which something was typed. */
export const mayDropTyped = (): Promise<boolean> =>
  confirm({
    title: 'Save kiye baghair band karein?',
    text: 'Jo likha hai woh save nahi hoga.',
    yes: 'Band karein',
    no: 'Wapas',
    danger: true,
  })
