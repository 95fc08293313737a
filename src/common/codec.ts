// Requests and replies of the knowledge base are enciphered: AES-GCM, starting with the nonce, in Base64.

const nonceLength = 12

function readKey(key: string) {
  return crypto.subtle.importKey('raw', toBytes(key), 'AES-GCM', false, ['encrypt', 'decrypt'])
}

export async function encipher(text: string, key: string): Promise<string> {
  const nonce = crypto.getRandomValues(new Uint8Array(nonceLength))
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv: nonce }, await readKey(key), new TextEncoder().encode(text))
  return toBase64(new Uint8Array([...nonce, ...new Uint8Array(sealed)]))
}

/** Rejects if the text was not enciphered with this key, or was changed on the way. */
export async function decipher(body: string, key: string): Promise<string> {
  const bytes = toBytes(body)
  const plain = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: bytes.subarray(0, nonceLength) }, await readKey(key), bytes.subarray(nonceLength))
  return new TextDecoder().decode(plain)
}

function toBytes(base64: string) {
  return Uint8Array.from(atob(base64), char => char.charCodeAt(0))
}

function toBase64(bytes: Uint8Array) {
  return btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))
}
