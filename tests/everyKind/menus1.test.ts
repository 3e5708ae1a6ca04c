/*
 * Runs testMenus with the argument 1 when the module loads.
 */
import { testMenus } from './testMenus.ts'

testMenus(1)
