/** The support team's WhatsApp number, a setting of the build; empty when there is none. */
export const supportNumber: string = import.meta.env.VITE_TALLIVO_SUPPORT ?? ''
