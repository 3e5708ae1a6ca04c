/** The members of a list whose condition holds. */
export const present = <T>(...members: (T | false | '' | undefined)[]): T[] => members.filter((one): one is T => !!one)

/** Those of an object's values that are not empty, such as what was read from a paper. */
export const filled = <V extends object>(values: V): { [K in keyof V]?: NonNullable<V[K]> } =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value)) as never
