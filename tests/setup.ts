// unit tests run in Node, which has no localStorage
const kept = new Map<string, string>()

globalThis.localStorage = {
  get length() {
    return kept.size
  },
  key: index => [...kept.keys()][index] ?? null,
  getItem: key => kept.get(key) ?? null,
  setItem: (key, value) => void kept.set(key, value),
  removeItem: key => void kept.delete(key),
  clear: () => kept.clear(),
}
