/**
 * Reads a blob as a data URL, from which `readBase64` takes the payload; a failed read rejects
 * both.
 */
export function readDataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

export async function readBase64(file: Blob): Promise<string> {
  const url = await readDataUrl(file);
  // Base64 contains no comma, so the last one ends the header.
  const comma = url.lastIndexOf(',');
  return comma < 0 ? '' : url.slice(comma + 1);
}
