/*
 * Builds .docx files as zip archives of XML parts, with either one picture per page or a single
 * HTML chunk as the content. Both builders give pack the content types, the document part and a
 * list of further parts. The ids in that list must match those that the document's body refers to,
 * since a picture or chunk is found only through its relationship.
 */
import JSZip from 'jszip';
import type { PageImage } from './page-images';

/** Two minimal Office Open XML packages (ECMA-376), written by hand: each holds only the parts that it needs. */

export const DOCX_TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

const SCHEMAS = 'http://schemas.openxmlformats.org';
const RELATIONSHIPS = `${SCHEMAS}/officeDocument/2006/relationships`;
/**
 * Serves both as the namespace of the pic prefix and as the uri that tells what kind of graphic
 * the drawing holds.
 */
const PICTURE = `${SCHEMAS}/drawingml/2006/picture`;
const TEXT_PREFIXES = `xmlns:w="${SCHEMAS}/wordprocessingml/2006/main" xmlns:r="${RELATIONSHIPS}"`;
const DRAWING_PREFIXES = `xmlns:wp="${SCHEMAS}/drawingml/2006/wordprocessingDrawing" xmlns:a="${SCHEMAS}/drawingml/2006/main" xmlns:pic="${PICTURE}"`;

/** A4 in twips, of which each is 635 EMU. */
const PAGE = { width: 11906, height: 16838 };
/**
 * 11906 * 635 = 7560310, the full width of the sheet, as the pictures' pages have no margins.
 */
const PAGE_WIDTH_EMU = PAGE.width * 635;

/**
 * Removes the line breaks and indents that the templates put between tags, and trims the ends.
 * Text inside an element keeps its spaces unless it consists of nothing else. The content must be
 * well-formed already.
 */
const xml = (content: string) =>
  `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${content.replace(/>\s+</g, '><').trim()}`;

/**
 * The target is relative to the folder of the part that owns the list: media/page1.png in the
 * document's list means word/media/page1.png in the archive. The type is only the last segment of
 * its address, such as image.
 */
interface Relationship {
  id: string;
  type: string;
  target: string;
}

const relationships = (list: Relationship[]) =>
  xml(`<Relationships xmlns="${SCHEMAS}/package/2006/relationships">
    ${list.map(({ id, type, target }) => `<Relationship Id="${id}" Type="${RELATIONSHIPS}/${type}" Target="${target}"/>`).join('')}
  </Relationships>`);

/**
 * One extension is enough, since the further parts of a package are all of one kind. The document
 * needs an override, or it would count as plain XML by its extension.
 */
const contentTypes = (extension: string, type: string) =>
  xml(`<Types xmlns="${SCHEMAS}/package/2006/content-types">
    <Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
    <Default Extension="xml" ContentType="application/xml"/>
    <Default Extension="${extension}" ContentType="${type}"/>
    <Override PartName="/word/document.xml" ContentType="${DOCX_TYPE}.main+xml"/>
  </Types>`);

/**
 * The margins are in twips, 1440 to the inch. The side value serves for the bottom too, and the
 * header value for the footer: [720, 864, 432] gives 0.5 inch above, 0.6 at the sides and below,
 * and 0.3 for header and footer.
 */
const documentPart = (prefixes: string, body: string, [top, side, header]: number[]) =>
  xml(`<w:document ${prefixes}><w:body>${body}<w:sectPr>
    <w:pgSz w:w="${PAGE.width}" w:h="${PAGE.height}"/>
    <w:pgMar w:top="${top}" w:right="${side}" w:bottom="${side}" w:left="${side}" w:header="${header}" w:footer="${header}" w:gutter="0"/>
  </w:sectPr></w:body></w:document>`);

/**
 * Each part is both a relationship and a file, so the list in document.xml.rels can't name a
 * target that is not in the archive.
 */
function pack(
  types: string,
  document: string,
  parts: (Relationship & { content: Blob | string })[],
): Promise<Blob> {
  const archive = new JSZip();
  // Without this option, JSZip would add entries for the folders themselves.
  const add = (path: string, content: Blob | string) => archive.file(path, content, { createFolders: false });
  add('[Content_Types].xml', types);
  add('_rels/.rels', relationships([{ id: 'rId1', type: 'officeDocument', target: 'word/document.xml' }]));
  add('word/document.xml', document);
  add('word/_rels/document.xml.rels', relationships(parts));
  for (const { target, content } of parts) add(`word/${target}`, content);
  return archive.generateAsync({ type: 'blob', mimeType: DOCX_TYPE });
}

/** Without "atLeast", LibreOffice takes a line height of 0 at its word and piles all pictures on one page. */
function pictureParagraph({ width, height }: PageImage, page: number): string {
  // The height follows from the picture's own proportion, as the width is fixed: 1588 by 2246
  // pixels gives 7560310 * 2246 / 1588, rounded to 10692983. EMU must be whole numbers. The frame
  // and the picture in it both take this size, so nothing is stretched.
  const size = `cx="${PAGE_WIDTH_EMU}" cy="${Math.round((PAGE_WIDTH_EMU * height) / width)}"`;
  const name = `id="${page}" name="Page ${page}"`;
  // The page number counts from 1 and gives each drawing its own id. The name rIdImg with that
  // number has to stay the same as the relationship id that buildImageBasedDocx makes from index +
  // 1.
  return `<w:p>
    <w:pPr><w:spacing w:before="0" w:after="0" w:line="0" w:lineRule="atLeast"/><w:jc w:val="center"/></w:pPr>
    <w:r><w:drawing><wp:inline distT="0" distB="0" distL="0" distR="0">
      <wp:extent ${size}/><wp:effectExtent l="0" t="0" r="0" b="0"/><wp:docPr ${name}/><wp:cNvGraphicFramePr/>
      <a:graphic><a:graphicData uri="${PICTURE}"><pic:pic>
        <pic:nvPicPr><pic:cNvPr ${name}/><pic:cNvPicPr/></pic:nvPicPr>
        <pic:blipFill><a:blip r:embed="rIdImg${page}"/><a:stretch><a:fillRect/></a:stretch></pic:blipFill>
        <pic:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom></pic:spPr>
      </pic:pic></a:graphicData></a:graphic>
    </wp:inline></w:drawing></w:r>
  </w:p>`;
}

/** One picture a page, from edge to edge. */
export const buildImageBasedDocx = (pages: PageImage[]): Promise<Blob> =>
  pack(
    contentTypes('png', 'image/png'),
    documentPart(
      `${TEXT_PREFIXES} ${DRAWING_PREFIXES}`,
      pages.map((page, index) => pictureParagraph(page, index + 1)).join(''),
      [0, 0, 0],
    ),
    pages.map(({ png }, index) => ({
      id: `rIdImg${index + 1}`,
      type: 'image',
      target: `media/page${index + 1}.png`,
      content: png,
    })),
  );

/** The markup as a chunk that Word converts when it opens the file. */
export const buildChunkDocx = (markup: string): Promise<Blob> =>
  pack(
    contentTypes('html', 'text/html'),
    documentPart(TEXT_PREFIXES, '<w:altChunk r:id="rIdHtml"/>', [720, 864, 432]),
    [{ id: 'rIdHtml', type: 'aFChunk', target: 'exemplar.html', content: markup }],
  );
