/**
 * What a typed text finds beside a category or another choice: what stands in it comes first, and the rest follows. What one
 * customer was searched by stays chosen, and hides nothing that the next one asks for. Before anything is typed the choice narrows.
 */
export function chosenFirst<Choice extends string, Found>(
  text: string,
  chosen: Choice,
  all: Choice,
  find: (choice: Choice) => readonly Found[],
): readonly Found[] {
  const found = find(chosen)
  return text.trim() === '' || chosen === all ? found : [...new Set([...found, ...find(all)])]
}
