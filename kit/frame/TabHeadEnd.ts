import { createContext, type ReactNode } from 'react'

/** What a shell shows at the end of the title line of each of its tabs, such as the state of sync on a phone. */
export const TabHeadEnd = createContext<ReactNode>(undefined)
