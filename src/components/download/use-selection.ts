import { computed, ref } from 'vue'

/** Lets a learner tick rows of a list, or all of them. A row that leaves the list is no longer chosen. */
export function useSelection<Row extends object>(rows: () => readonly Row[], keyOf: (row: Row) => number | string) {
  const keys = ref(new Set<number | string>())
  const chosen = computed(() => rows().filter(row => keys.value.has(keyOf(row))))
  const isAll = computed(() => chosen.value.length > 0 && chosen.value.length === rows().length)

  const isChosen = (row: Row) => keys.value.has(keyOf(row))

  function toggle(row: Row) {
    const key = keyOf(row)
    if (!keys.value.delete(key))
      keys.value.add(key)
  }

  function toggleAll() {
    keys.value = new Set(isAll.value ? [] : rows().map(keyOf))
  }

  const clear = () => keys.value.clear()

  /** What is chosen, in the order in which it was. */
  function inOrderOfChoice() {
    const order = [...keys.value]
    return [...chosen.value].sort((one, other) => order.indexOf(keyOf(one)) - order.indexOf(keyOf(other)))
  }

  return { chosen, inOrderOfChoice, isAll, isChosen, toggle, toggleAll, clear }
}
