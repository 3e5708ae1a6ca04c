import type { ComponentType } from 'react'

/** What each file in `samples/` exports: one component of the kit in its forms. */
export interface SampleFile {
  title: string
  /** the folder of the component */
  group: string
  Sample: ComponentType
}

/** All samples, by folder and name. */
export const samples = Object.values(import.meta.glob<SampleFile>('./samples/*.tsx', { eager: true })).sort(
  (one, other) => one.group.localeCompare(other.group) || one.title.localeCompare(other.title),
)
