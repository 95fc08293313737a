import type { FunctionalComponent } from 'vue'
import { h } from 'vue'

interface Props {
  row: any
  index: number
  /** The list's slot for rows. */
  draw: (row: { row: any, index: number }) => any
}

/** A row of a long list. As a component of its own it is drawn anew when it changes itself, not with every row that follows. */
const PagedRow: FunctionalComponent<Props> = ({ draw, row, index }) => h('div', draw({ row, index }))
PagedRow.props = ['row', 'index', 'draw']

export default PagedRow
