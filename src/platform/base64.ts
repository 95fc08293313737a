// Files go over to the phone's side and come from there as Base64. The browser turns them without holding up the page.

export const readBase64 = async (data: string) => (await fetch(`data:;base64,${data}`)).arrayBuffer()

/** The file as a data address: its type, and behind the comma the Base64. */
export function toDataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}
