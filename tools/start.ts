import { hasScreen } from '../app/hasScreen.ts'
import { prepareBrowser } from './prepareBrowser.ts'
import { preparePage } from './preparePage.ts'

if (hasScreen() && !process.argv.includes('--no-window')) prepareBrowser()
if (preparePage()) await import('../app/main.ts')
else process.exitCode = 1
