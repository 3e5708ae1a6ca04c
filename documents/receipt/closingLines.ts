/** What every slip and picture ends with. */
export const closingLines = ['Ye bill Tallivo par bana', 'Har karobar ka apna hisaab'] as const
