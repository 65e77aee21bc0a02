/** The longer side in pixels, at which a model still reads the small print of a textbook's page. */
const LONGEST = 2000;

/** A phone's photo has many megabytes. Answers the picture as it is where it is small enough, or no browser's picture. */
export async function shrinkPicture(file: File, maxBytes: number): Promise<File> {
  if (file.size <= maxBytes) return file;
  const image = await createImageBitmap(file).catch(() => null);
  if (!image) return file;
  const scale = Math.min(1, LONGEST / Math.max(image.width, image.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(image.width * scale));
  canvas.height = Math.max(1, Math.round(image.height * scale));
  const context = canvas.getContext('2d')!;
  // JPEG knows no transparency, and would show it as black.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  image.close();
  const small = await new Promise<Blob | null>(done => canvas.toBlob(done, 'image/jpeg', 0.8));
  return small && small.size < file.size ? new File([small], file.name, { type: small.type }) : file;
}
