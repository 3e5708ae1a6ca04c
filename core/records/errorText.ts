/** What an unexpected error says, for a message to the user. */
export const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error))
