import type { ReactNode } from 'react'

const plain = { minWidth: 0, margin: 0, padding: 0, border: 0 }

/**
 * Shows a form whose record can no longer be changed: all its fields and buttons are off. An open form gets no fieldset,
 * since Enter would take all of it for one group of choices.
 */
export const ReadOnly = ({ when, children }: { when: boolean; children: ReactNode }) =>
  when ? (
    <fieldset disabled style={plain}>
      {children}
    </fieldset>
  ) : (
    children
  )
