/*
 * Renders a product list on the shared list page shape, with invented rows that are built once
 * when the module loads. ListPage gets the rows together with functions that read one product: its
 * key, its searchable text, the filter tests and the row's content. The stock thresholds in the
 * filters and in the pill have to agree, so that a row kept by Low Stock also shows the warning
 * tone.
 */
import { Avatar } from '../../pictures/Avatar.tsx'
import { ListPage } from '../../shapes/ListPage.tsx'
import { Money } from '../../typography/Money.tsx'
import { Pill } from '../../typography/Pill.tsx'
import { TwoLineText } from '../../typography/TwoLineText.tsx'

export const title = 'ListPage with rows'
export const group = 'Page shapes'

/**
 * The first seven rows use these names as they are, and later rows reuse them with the id added.
 * The Category filter tests for names that start with Chai, so one name here has to keep that
 * prefix.
 */
const names = [
  'Aata Chakki 10 kg',
  'Anday',
  'Basmati Chawal',
  'Chai Patti 190 g',
  'Cheeni',
  'Cooking Oil 3 L',
  'Doodh Pack 1 L',
]
/**
 * Everything follows from the id, so each load gives the same rows. Row 13 becomes "Doodh Pack 1 L
 * 13" with stock 481 % 60 = 1 and price 100 + 1703 % 1600 = 203. Since 37 and 60 share no factor,
 * stock runs through 0 to 59 once in every 60 rows, which gives both the low and the empty filter
 * rows to keep.
 */
const products = Array.from({ length: 248 }, (_, id) => ({
  id,
  name: `${names[id % names.length]}${id < names.length ? '' : ` ${id}`}`,
  stock: (id * 37) % 60,
  price: 100 + ((id * 131) % 1600),
}))

export function Sample() {
  return (
    <ListPage
      title="Products"
      rows={products}
      rowKey={(product) => product.id}
      onOpen={() => {}}
      search={{
        hint: 'Naam, barcode, brand ya rack se dhoondein',
        // From the eighth row on the name ends in the id, so that number is part of the searched
        // text too.
        texts: (product) => [product.name],
        scans: true,
      }}
      filters={[
        {
          label: 'Stock',
          choices: [
            { value: 'all', label: 'Sab' },
            { value: 'low', label: 'Low Stock', keeps: (product) => product.stock > 0 && product.stock < 5 },
            { value: 'out', label: 'Out of Stock', keeps: (product) => product.stock === 0 },
          ],
        },
        {
          label: 'Category',
          choices: [
            { value: '', label: 'All' },
            { value: 'chai', label: 'Chai & Drinks', keeps: (product) => product.name.startsWith('Chai') },
          ],
        },
      ]}
      row={(product) => (
        <>
          <Avatar name={product.name} size={44} square />
          <TwoLineText title={product.name} sub="Kiryana" />
          <Pill tone={product.stock === 0 ? 'danger' : product.stock < 5 ? 'warning' : 'success'}>
            {product.stock} Pcs
          </Pill>
          <b style={{ width: 90, textAlign: 'end' }}>
            <Money amount={product.price} />
          </b>
        </>
      )}
      foot={(found) => <b>{found.length} products</b>}
      add={{ label: 'Add Product', icon: 'add', run: () => {} }}
      empty={{ icon: 'product', title: 'Abhi koi product nahi' }}
    />
  )
}
