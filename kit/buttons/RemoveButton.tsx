import type { ComponentProps } from 'react'
import { Button } from './Button.tsx'

/** The bin at the end of a row. Its label says what goes, for those who cannot see the row. */
export const RemoveButton = (props: Pick<ComponentProps<typeof Button>, 'label' | 'enter' | 'onPress'>) => (
  <Button kind="quiet" size="small" icon="delete" iconOnly {...props} />
)
