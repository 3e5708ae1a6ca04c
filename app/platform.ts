import { homedir } from 'node:os'
import { join } from 'node:path'

function applicationData(): string {
  if (process.platform === 'win32') return process.env.APPDATA ?? join(homedir(), 'AppData', 'Roaming')
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support')
  return process.env.XDG_CONFIG_HOME || join(homedir(), '.config')
}

/** Where this user's shop is stored. Never rename it: a shop must find its data after every update. */
export function userFolder(): string {
  return process.env.TALLIVO_HOME || join(applicationData(), 'Quorvane')
}

/** Whether a window could be seen here: a server has no screen. */
export function hasScreen(): boolean {
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
}

/** Where this user looks for what he has saved himself. */
export function documentsFolder(): string {
  return process.env.TALLIVO_HOME || join(homedir(), 'Documents')
}
