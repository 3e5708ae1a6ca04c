/** "1 product", "2 products". */
export const counted = (count: number, one: string): string => `${count} ${one}${count === 1 ? '' : 's'}`
