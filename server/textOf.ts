/** What a request calls a text; whatever else it sent in its place counts as none. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value : '')
