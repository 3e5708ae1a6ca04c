import type { ReactNode } from 'react'
import type { OpenPages } from './openPages.ts'
import { screenRegistry } from './screenRegistry.ts'

/** The page stacks on the screen, the innermost first; also while a dialog covers them. */
export const stacks = screenRegistry<OpenPages>()

/**
 * Opens a page over the one in use, from anywhere: `const customer = await openPage<Customer>(<CustomerForm />)`.
 * Returns what the page closed with, nothing when the user went back.
 */
export function openPage<T = void>(page: ReactNode): Promise<T | undefined> {
  const stack = stacks.innermostFirst()[0]
  if (!stack) throw new Error('Pages open inside a PageStack; there is none on the screen')
  return stack.open<T>(page)
}

/** For a button that stays in sight over its page: opens this very element unless it is the page in use already. */
export function openPageOnce(page: ReactNode): void {
  if (stacks.innermostFirst()[0]?.list.get().at(-1)?.page !== page) void openPage(page)
}
