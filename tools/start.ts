import { isAccountCommand } from '#app/accountCommands.ts'
import { hasScreen } from '#app/platform.ts'
import { prepareBrowser } from './prepareBrowser.ts'
import { preparePageOfShop } from './preparePage.ts'

const isCommand = isAccountCommand(process.argv[2])
if (!isCommand && hasScreen() && !process.argv.includes('--no-window')) prepareBrowser()
if (isCommand || preparePageOfShop()) await import('#app/main.ts')
else process.exitCode = 1
