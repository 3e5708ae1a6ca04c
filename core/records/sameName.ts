/** Whether two names mean the same party or product: blanks around them and letter case do not count. */
export const sameName = (a: string, b: string): boolean => a.trim().toLowerCase() === b.trim().toLowerCase()
