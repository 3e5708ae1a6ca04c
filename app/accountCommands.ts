/** `npm start -- reset-password <email> <new password>`, and `npm start -- reset-owner <email>` */
export const isAccountCommand = (word = ''): boolean => ['reset-password', 'reset-owner'].includes(word)
