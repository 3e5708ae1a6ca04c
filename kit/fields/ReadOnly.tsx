import type { ReactNode } from 'react'

const plain = { minWidth: 0, margin: 0, padding: 0, border: 0 }

/** Shows a form whose record can no longer be changed: all its fields and buttons are off. */
export const ReadOnly = ({ when, children }: { when: boolean; children: ReactNode }) => (
  <fieldset disabled={when} style={plain}>
    {children}
  </fieldset>
)
