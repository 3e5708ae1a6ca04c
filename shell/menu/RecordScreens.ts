import type { ComponentType } from 'react'

type RecordScreen = () => Promise<ComponentType<{ id: number }>>

/** Screens of one record, by its id. Search results, the home's rows and other areas lead there. */
export interface RecordScreens {
  sale: RecordScreen
  product: RecordScreen
  customer: RecordScreen
  supplier: RecordScreen
}
