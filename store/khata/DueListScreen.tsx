import { CustomersScreen } from './CustomersScreen.tsx'

/** The customers who owe something. */
export const DueListScreen = () => <CustomersScreen dueOnly />
