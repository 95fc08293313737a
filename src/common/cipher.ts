import { AES, Base64, ECB, Pkcs7, Utf8 } from 'crypto-es'
import { config } from '../config.ts'

// The web site's links require this form: AES in ECB mode, with a key of 12 bytes.
const key = Utf8.parse(config.identifierKey)
const options = { mode: ECB, padding: Pkcs7 }

/** Enciphers an identifier for a link. */
export function aes_encrypt(identifier: string | number): string {
  const { ciphertext } = AES.encrypt(String(identifier), key, options)
  return encodeURIComponent(Base64.stringify(ciphertext!))
}

/** Deciphers the identifier in a link. A plain one is returned as it is. */
export function aes_decrypt(value: string | undefined): string | undefined {
  if (!value?.trim() || Number.isFinite(Number(value)))
    return value
  // some links arrive with "+" turned into a space, or with escapes that were not decoded
  const text = value.replaceAll(' ', '+').replace(/%(2B|2F|3D)/gi, decodeURIComponent)
  try {
    const plain = AES.decrypt({ ciphertext: Base64.parse(text) }, key, options).toString(Utf8)
    return plain === ' ' || plain === '\0' ? value : plain
  }
  catch {
    return value
  }
}

/** Several identifiers of a page's query at once; one that is not there is an empty text. */
export function readIdentifiers<Name extends string>(query: Partial<Record<string, string>>, ...names: Name[]) {
  return Object.fromEntries(names.map(name => [name, readIdentifier(query[name])])) as Record<Name, string>
}

/** The identifier in a page's query, enciphered or plain. */
export function readIdentifier(value: string | undefined): string {
  return aes_decrypt(value)?.trim() || value || ''
}
