// The fixed lists of the documents' forms. A stored value that is not among them stays selectable.

export const currencies = ['PKR', 'SAR', 'USD', 'AED', 'GBP', 'EUR']
export const cabins = ['Economy', 'Premium Economy', 'Business', 'First']
export const sectorTypes = ['INTERNATIONAL', 'DOMESTIC', 'UMRAH']
export const airlines = [
  'PIA',
  'Saudia',
  'Serene Air',
  'Airblue',
  'flydubai',
  'Emirates',
  'Qatar Airways',
  'Air Arabia',
  'Other',
]
export const cities = ['Makkah', 'Medinah', 'Jeddah', 'Taif', 'Other']
export const roomTypes = ['Sharing', 'Double', 'Triple', 'Quad', 'Quint']
export const meals = ['Room Only', 'Breakfast', 'Half Board', 'Full Board', 'Sehri & Iftar']
export const vehicles = ['Economy By Bus', 'Private Bus', 'Minibus', 'Van', 'SUV', 'Car', 'Train']
export const visaStatuses = ['Pending', 'Applied', 'Approved', 'Completed', 'Rejected', 'Cancelled']
