let isNow = false

/** To be called when the user leaves a question without an answer. */
export function goBack(): void {
  isNow = true
  // a refusal that nobody catches comes a little later
  setTimeout(() => {
    isNow = false
  }, 50)
}

/** The next key or press is a new wish, however long the timer waits on a busy computer. */
export function goOn(): void {
  isNow = false
}

/**
 * Whether the user has gone back from a question in this very moment. What he asked for is not done then, and he needs no
 * reason why, only the cursor in the field that it is about.
 */
export const wentBack = (): boolean => isNow
