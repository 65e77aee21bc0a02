/*
 * Wraps a title and finished markup in a page that Word opens as a document, in print view at 100
 * percent zoom. The style sheet is put together once, when the module loads, and each call sets
 * that same text into the head. The title is escaped on the way in, but the body goes in exactly
 * as it comes, so a caller must hand over markup whose own text is already escaped.
 */
import { escapeHtml } from '../../../ui/helpers';

/**
 * Has no closing semicolon, so each rule that uses it adds one. The double quotes would end a
 * style attribute that is itself written in double quotes.
 */
const FONT = 'font-family: Calibri, "Segoe UI", Arial, sans-serif';
/**
 * Names the colour twice because browsers skip the mso- property, which is meant for Word. The
 * last semicolon is again left to the rule.
 */
const shaded = (colour: string) => `background: ${colour}; mso-shading: ${colour}`;

/** Word knows neither grids nor variables, so the document's classes get plain rules here. */
const STYLES = `
@page { size: 8.5in 11in; margin: 0.5in 0.6in 0.6in 0.6in; mso-header-margin: 0.3in; mso-footer-margin: 0.3in; mso-paper-source: 0; }
body { ${FONT}; font-size: 10pt; line-height: 1.4; color: #111827; background: #ffffff; margin: 0; }
h2, h3, h4 { ${FONT}; margin: 6pt 0 3pt; }
h2 { font-size: 24pt; color: #14532d; }
h3 { font-size: 11pt; color: #14532d; }
h4 { font-size: 10pt; }
p { margin: 0 0 6pt; }
ul, ol { margin: 0 0 6pt; padding-left: 18pt; }
li { margin-bottom: 3pt; }
table { width: 100%; border-collapse: collapse; margin-bottom: 14pt; font-size: 9.5pt; }
th, td { border: 1px solid #6b7280; padding: 6pt 8pt; vertical-align: top; text-align: left; }
.exemplar-container { width: 100%; }
.exemplar-break-before { page-break-before: always; }
.ex-banner { font-weight: bold; text-transform: uppercase; font-size: 10.5pt; color: #14532d; ${shaded('#d5ecd9')}; }
.ex-bar { font-weight: bold; text-transform: uppercase; color: #ffffff; ${shaded('#1f2937')}; }
.ex-label, .ex-notes { ${shaded('#f5f6f8')}; }
.ex-notes { width: 25%; }
.ex-frame, .ex-band { ${shaded('#f4faf5')}; }
.ex-frame, .ex-box { margin-bottom: 6pt; }
.ex-green, .ex-fact { color: #14532d; font-weight: bold; }
.ex-bluff { color: #991b1b; font-weight: bold; }
.ex-aside, .ex-none { color: #4b5563; font-style: italic; }
.ex-grade { font-size: 36pt; font-weight: bold; color: #14532d; }`;

/** The document in Word's own HTML format. The byte-order mark keeps ñ and curly quotes whole. */
export const wordHtml = (title: string, body: string): string => `\uFEFF<html
  xmlns:o="urn:schemas-microsoft-com:office:office"
  xmlns:w="urn:schemas-microsoft-com:office:word"
  xmlns="http://www.w3.org/TR/REC-html40">
<head>
<meta http-equiv="Content-Type" content="text/html; charset=utf-8">
<title>${escapeHtml(title)}</title>
<!--[if gte mso 9]><xml><w:WordDocument><w:View>Print</w:View><w:Zoom>100</w:Zoom><w:DoNotOptimizeForBrowser/></w:WordDocument></xml><![endif]-->
<style>${STYLES}</style>
</head>
<body>${body}</body>
</html>`;
