/** A combination as it reads best: "Ctrl + S". */
export const spacedKeys = (keys: string): string => keys.replaceAll('+', ' + ')
