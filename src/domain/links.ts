/** The outside services that lessons may show. */
export const MEDIA_HOSTS = {
  youTube: 'youtube.com',
  youTubeShort: 'youtu.be',
  drive: 'drive.google.com',
  oneDrive: 'onedrive.live.com',
  oneDriveShort: '1drv.ms',
  sharePoint: 'sharepoint.com',
  documentViewer: 'docs.google.com',
} as const;

/** Links come from people and files. Only web addresses may reach a frame, a tab or an `href`. */
export function safeAddress(link: unknown): string | null {
  if (typeof link !== 'string') return null;
  try {
    return ['http:', 'https:'].includes(new URL(link).protocol) ? link.trim() : null;
  } catch {
    return null;
  }
}

/** A phone's "Share" puts words around the address, and many leave out its beginning. */
export function addressIn(text: string): string | null {
  const address = /https?:\/\/\S*[\w/=&%#-]/i.exec(text)?.[0];
  return safeAddress(address ?? (/^(?:[\w-]+\.)+[a-z]{2,}\/\S+$/i.test(text) ? `https://${text}` : text));
}

const YOUTUBE_LINKS = [
  /(?:youtube\.com\/watch\?v=|youtu\.be\/)([^&?#\r\n]+)/,
  /youtube\.com\/embed\/([^&?#\r\n]+)/,
  /youtube\.com\/v\/([^&?#\r\n]+)/,
];

/** The id in a YouTube link; a bare id, or a link without one, comes back as it is. */
export const extractYouTubeId = (link: string): string =>
  YOUTUBE_LINKS.map(form => form.exec(link)?.[1]).find(Boolean) ?? link;

/** Also from links to shorts and live streams, from links with other parameters first, and from a pasted frame. */
export const youTubeVideoId = (link: string): string =>
  /(?:[?&]v=|youtu\.be\/|youtube\S*\/(?:shorts|live|embed)\/)([\w-]{11})(?![\w-])/.exec(link)?.[1] ??
  extractYouTubeId(link);

/** Files that were shared before September 2021 open only with the key that their link carries. */
function drivePreview(id: string, link: string): string {
  const key = /resourcekey=[\w-]+/.exec(link);
  return `https://${MEDIA_HOSTS.drive}/file/d/${id}/preview${key ? `?${key}` : ''}`;
}

/** The preview page of a video shared on Google Drive. */
export function convertGoogleDriveToEmbed(link: string): string {
  const id = link.includes(MEDIA_HOSTS.drive) && /\/d\/([^/?]+)/.exec(link)?.[1];
  return id ? drivePreview(id, link) : link;
}

/** A school's own accounts, and a second one in the same browser, stand in the path. */
const DRIVE_FILE_LINKS = [
  /drive\.google\.com\/(?:a\/[^/]+\/)?file\/(?:u\/\d+\/)?d\/([^/?]+)/,
  /drive\.google\.com\/(?:a\/[^/]+\/)?(?:open|uc)\?(?:\S*&)?id=([\w-]+)/,
];

/** The preview page of any file shared on Google Drive; always on Drive's own host, whatever the link's is. */
export function toDrivePreviewUrl(link: string): string | null {
  const id = DRIVE_FILE_LINKS.map(form => form.exec(link)?.[1]).find(Boolean);
  return id ? drivePreview(id, link) : null;
}

const withQuery = (link: string, query: string) => `${link}${link.includes('?') ? '&' : '?'}${query}`;

/** The form of a OneDrive link that may stand in a frame. */
function oneDriveToEmbed(link: string): string {
  if (link.includes(MEDIA_HOSTS.oneDriveShort)) {
    return withQuery(link.replace(MEDIA_HOSTS.oneDriveShort, `${MEDIA_HOSTS.oneDrive}/embed`), 'em=2');
  }
  if (!link.includes(MEDIA_HOSTS.oneDrive) || link.includes('/embed')) return link;
  const embed = link.replace('/view', '/embed').replace('/edit', '/embed');
  return embed.includes('em=') ? embed : withQuery(embed, 'em=2');
}

export function convertDocumentToEmbed(link: string, source: string): string {
  if (source === 'onedrive') return oneDriveToEmbed(link);
  if (source !== 'googledrive' || !link.includes(MEDIA_HOSTS.drive)) return link;
  const id = (/\/d\/([^/?]+)/.exec(link) ?? /[?&]id=([^&]+)/.exec(link))?.[1].split(/[?&]/)[0];
  return id ? drivePreview(id, link) : link.replace('/view', '/preview');
}

export function convertVideoToEmbed(link: string, source: string): string {
  if (source === 'onedrive') return oneDriveToEmbed(link);
  const isDrive = source === 'googledrive' && link.includes(MEDIA_HOSTS.drive);
  return isDrive ? link.replace('/view', '/preview') : link;
}

/** Lets a video play inside the page on phones. */
export function withInlinePlayback(link: string): string {
  const isVideo = link.includes(`${MEDIA_HOSTS.youTube}/embed`) || link.includes(MEDIA_HOSTS.youTubeShort);
  if (!isVideo || link.includes('playsinline=')) return link;
  return withQuery(link, 'playsinline=1&fs=1&rel=0');
}

/** A document in the public online viewer; without `chrome` it leaves out its own tool bar. */
export function documentViewerAddress(link: string, chrome = true): string {
  const address = `https://${MEDIA_HOSTS.documentViewer}/viewer?url=${encodeURIComponent(link)}&embedded=true`;
  return chrome ? address : `${address}&chrome=false`;
}

/** What a frame shows for a document: Microsoft's pages refuse to be framed, so those go through the viewer. */
export function documentFrameAddress(document: { url?: string; embedUrl?: string; source?: string }): string {
  const link = document.url ?? '';
  const needsViewer =
    document.source === 'onedrive' ||
    link.includes(MEDIA_HOSTS.sharePoint) ||
    link.includes(MEDIA_HOSTS.oneDriveShort);
  return needsViewer ? documentViewerAddress(link) : (document.embedUrl ?? '');
}
