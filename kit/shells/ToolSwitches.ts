/** The tools of a kind that the server may switch off or rename, by `<kind>.<key>`. */
export interface ToolSwitches {
  isOn: (id: string) => boolean
  labelFor: (id: string, label: string) => string
  noteUse: (id: string) => void
}
