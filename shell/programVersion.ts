/** As it is shown to the user and told to support. */
export const programVersion = '2.9.22'
