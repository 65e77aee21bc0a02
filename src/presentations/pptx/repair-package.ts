import JSZip from 'jszip';

/** What a slide needs that the library has no option for. */
export interface SlideMends {
  dotColor?: string;
  hidesMasterTexts?: boolean;
}

const PARAGRAPH = /<a:p>.*?<\/a:p>/gs;
const PARAGRAPH_PROPERTIES = /<a:pPr\b.*?<\/a:pPr>/gs;

/** The library writes a paragraph's properties before each of its runs; the format allows one set. */
function withFirstProperties(paragraph: string): string {
  let found = 0;
  return paragraph.replace(PARAGRAPH_PROPERTIES, properties => (found++ ? '' : properties));
}

const withEffectList = (xml: string) =>
  xml.replace('</a:solidFill></p:bgPr>', '</a:solidFill><a:effectLst/></p:bgPr>');

function mendSlide(xml: string, { dotColor, hidesMasterTexts }: SlideMends): string {
  let id = 0;
  let mended = withEffectList(xml)
    // A table takes an id that another shape has.
    .replace(/<p:cNvPr id="\d+"/g, () => `<p:cNvPr id="${++id}"`)
    .replace(PARAGRAPH, withFirstProperties);
  if (dotColor) {
    mended = mended.replace(
      /<a:buSzPct [^>]*\/><a:buChar/g,
      `<a:buClr><a:srgbClr val="${dotColor}"/></a:buClr>$&`,
    );
  }
  return hidesMasterTexts ? mended.replace('<p:sld ', '<p:sld showMasterSp="0" ') : mended;
}

/** Corrects what lenient readers overlook in the library's file and PowerPoint would offer to repair. */
export async function repairPackage(
  file: ArrayBuffer,
  slides: SlideMends[],
  media: Uint8Array[],
): Promise<ArrayBuffer> {
  const zip = await JSZip.loadAsync(file);
  const rewrite = async (path: string, change: (xml: string) => string) => {
    zip.file(path, change(await zip.file(path)!.async('string')), { compression: 'DEFLATE' });
  };

  // It announces a master for each slide.
  await rewrite('[Content_Types].xml', xml =>
    xml.replace(/<Override PartName="\/([^"]+)"[^>]*\/>/g, (entry, part) => (zip.file(part) ? entry : '')),
  );
  for (const { name } of zip.file(/^ppt\/slide(Layout|Master)s\/[^/]+\.xml$/))
    await rewrite(name, withEffectList);
  for (const [index, mends] of slides.entries()) {
    await rewrite(`ppt/slides/slide${index + 1}.xml`, xml => mendSlide(xml, mends));
  }
  // Each picture so far holds only its place in `media`.
  for (const standIn of zip.file(/^ppt\/media\//))
    zip.file(standIn.name, media[Number(await standIn.async('string'))]);
  return zip.generateAsync({ type: 'arraybuffer' });
}
