interface Versions<Item> { loaded: Partial<Item>, edited: Item, stored: Item }

/**
 * For a record that is sent back whole some time after it was loaded: another phone may have changed it meanwhile. Gives
 * the fields that were edited here, and all others as they are stored by now. Of fields that belong `together`, one takes
 * the others along.
 */
export function mergeEdits<Item extends object>({ loaded, edited, stored }: Versions<Item>, together: readonly (readonly (keyof Item)[])[] = []): Item {
  const partOf = (field: keyof Item) => together.find(fields => fields.includes(field)) ?? [field]
  const isEdited = (field: keyof Item) => partOf(field).some(field => edited[field] !== loaded[field])
  const fields = Object.keys(edited) as (keyof Item)[]
  return Object.fromEntries(fields.map(field => [field, (isEdited(field) ? edited : stored)[field]])) as Item
}

/**
 * What is known of a record once changes were sent. They may be stored although their reply was lost, so a field that is
 * then changed back counts as edited, too.
 */
export function omitEdits<Item extends object>(loaded: Partial<Item>, edited: Item): Partial<Item> {
  return Object.fromEntries(Object.entries(loaded).filter(([field, value]) => value === edited[field as keyof Item])) as Partial<Item>
}
