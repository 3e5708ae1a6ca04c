export interface TypedCustomer {
  customerName: string
  phone: string
}

/**
 * A customer's number and name fill each other where the other one is empty. What was filled goes again when the typed one is
 * corrected, or the bill would be one customer's and its messages another's.
 */
export function customerFilling(nameOf: (phone: string) => string, phoneOf: (name: string) => string) {
  let filled: Partial<TypedCustomer> = {}
  return {
    typePhone({ customerName }: TypedCustomer, phone: string): TypedCustomer {
      const follows = !customerName || customerName === filled.customerName
      filled = follows ? { customerName: nameOf(phone) } : {}
      return { phone, customerName: filled.customerName ?? customerName }
    },
    typeName(customerName: string): Partial<TypedCustomer> {
      filled = { phone: filled.phone }
      return { customerName }
    },
    leaveName({ customerName, phone }: TypedCustomer): Partial<TypedCustomer> {
      if (phone && phone !== filled.phone) return {}
      filled = { phone: phoneOf(customerName) }
      return filled
    },
  }
}
