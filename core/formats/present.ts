/** The members of a list whose condition holds. */
export const present = <T>(...members: (T | false | '' | undefined)[]): T[] => members.filter((one): one is T => !!one)
