import type { CSSProperties } from 'react'
import type { BusinessType } from '../../core/records/businessType.ts'
import { themeFor } from '../../kit/theme/KindTheme.ts'
import { themeVariables } from '../../kit/theme/themeVariables.ts'

/** The colours of a kind for a document, which stays light whatever the screen around it is. */
export const receiptColours = (kind: BusinessType): CSSProperties => themeVariables(themeFor(kind))
