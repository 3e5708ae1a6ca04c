/** For a key that steps through choices: the one after `current`, and after the last the first again. */
export const nextInTurn = <T>(all: readonly T[], current: T): T =>
  all[(all.indexOf(current) + 1) % all.length] ?? current
