/*
 * Runs testMenus with the argument 4 when the module loads.
 */
import { testMenus } from './testMenus.ts'

testMenus(4)
