/*
 * Makes a single attempt at a slide picture and returns it as a data address with a record of who
 * drew it. requestPicture reads the template's image style and goes one of two ways: straight from
 * the browser to Pollinations, with style and quality words joined into the prompt, or through
 * askServer, with prompt and style as separate fields. Both ways end at the same check for image
 * data. Failures are thrown, and trying again is left to the caller.
 */
import { abortAfter } from '../../core/api/abort-after';
import { readBase64 } from '../../core/files/read-file';
import { IMAGE_SERVICE_KEYED_URL, IMAGE_SERVICE_URL, SITE_URL } from '../../core/settings';
import { refusedRequest } from '../../domain/ai-advice';
import { type Slide, toText } from '../../domain/presentations/deck';
import {
  buildImageStylePrompt,
  type ImageProviderId,
  NEGATIVE_PROMPT,
  NEGATIVE_PROMPT_VISUAL,
  type PictureKind,
  type UsedImageProvider,
} from '../../domain/presentations/pictures';
import { chargeMeters } from '../engines/meters';
import { askServer, engineFields, workersFields } from '../engines/requests';
import { getSelectedTemplate, type OpenDeck, state } from '../state';

export interface Drawing {
  deck: OpenDeck;
  slide: Slide;
  kind: PictureKind;
  prompt: string;
  provider: ImageProviderId;
}

interface DrawnPicture {
  address: string;
  used: UsedImageProvider;
}

const TRY_LIMIT_MS = 120_000;
const QUALITY_SUFFIX =
  ', highly detailed, vibrant saturated colors, sharp focus, professional illustration, high quality, 4K';

/** Online, a request that fails without an answer is the service's fault, and not the teacher's connection's. */
function unreachable(error: Error): never {
  // fetch rejects with a TypeError when no answer comes. An abort at the time limit is a different
  // kind of error and passes through unchanged.
  const isServiceDown = navigator.onLine && error instanceof TypeError;
  throw isServiceDown ? new Error('The image service does not answer') : error;
}

/** The service wants the teacher's key in the address, so the address is never logged or shown. */
async function fetchPollinationsImage(prompt: string, negativePrompt: string): Promise<string> {
  const key = encodeURIComponent(state.pollinationsApiKey);
  // Empty values are dropped below, so without a key the model, quality and key parameters are
  // left out. The pairs are joined as they stand, which is why the negative prompt is encoded
  // here.
  const query = Object.entries({
    width: 1024,
    height: 768,
    model: key && state.pollinationsModel,
    nologo: 'true',
    seed: String(Math.floor(Math.random() * 1e6)),
    referrer: new URL(SITE_URL).hostname,
    key,
    enhance: 'true',
    quality: key && 'hd',
    negative_prompt: encodeURIComponent(negativePrompt),
  }).flatMap(([name, value]) => (value ? `${name}=${value}` : []));
  const endpoint = key ? `${IMAGE_SERVICE_KEYED_URL}/image` : `${IMAGE_SERVICE_URL}/prompt`;

  // Reading the body happens inside the limit too, so a reply that starts but stalls can also be
  // aborted.
  return abortAfter(TRY_LIMIT_MS, async signal => {
    const address = `${endpoint}/${encodeURIComponent(prompt + QUALITY_SUFFIX)}?${query.join('&')}`;
    const response = await fetch(address, { signal }).catch(unreachable);
    if (!response.ok) {
      const body = await response.text().catch(() => '');
      const { status } = response;
      // Blanking comes before the cut, as half a key would no longer match. Without a key it must
      // be skipped: replaceAll with an empty string would put the mark between all characters.
      const words = (key ? body.replaceAll(key, '…') : body).slice(0, 100);
      throw Object.assign(new Error(`Pollinations error: ${status} ${words}`), { status });
    }
    const picture = await response.blob();
    // An empty body gives an empty address, which requestPicture then turns into a failure.
    return picture.size ? `data:${picture.type || 'image/png'};base64,${await readBase64(picture)}` : '';
  });
}

async function askForPicture(
  { deck, slide, kind, prompt, provider }: Drawing,
  imageStyle: string,
): Promise<DrawnPicture> {
  const { subject, topic } = deck.presentationData;
  // Added to the body for a visual; for a background, false is spread, which adds nothing.
  const visualFields = {
    pollinationsApiKey: state.pollinationsApiKey,
    pollinationsModel: state.pollinationsModel,
    isVisual: true,
    slideContext: { title: slide.title, contentPoints: slide.contentPoints, subject, topic },
  };
  const body = {
    prompt,
    ...engineFields(provider),
    ...workersFields(),
    imageStyle,
    ...(kind === 'visual' && visualFields),
  };
  const { ok, status, reply } = await askServer('ppt-image', body, TRY_LIMIT_MS);
  if (!ok || reply.success !== true || !reply.imageBase64)
    throw refusedRequest(toText(reply.error), status, `Image API error: ${status}`);
  // provider is who drew the picture according to the reply, intended is who was asked. They
  // differ after a fallback, and the meters are charged to the one that drew.
  const used = {
    provider: toText(reply.provider) || provider,
    intended: provider,
    fellBackFrom: toText(reply.fellBackFrom) || null,
    fallbackReason: toText(reply.fallbackReason) || null,
  };
  chargeMeters(used.provider, reply);
  return { address: toText(reply.imageBase64), used };
}

/** One try. */
export async function requestPicture(drawing: Drawing): Promise<DrawnPicture> {
  const { deck, kind, prompt, provider } = drawing;
  const { imageStyle } = getSelectedTemplate(deck);
  const picture =
    provider === 'pollinations'
      ? {
          address: await fetchPollinationsImage(
            buildImageStylePrompt(prompt, imageStyle),
            kind === 'visual' ? NEGATIVE_PROMPT_VISUAL : NEGATIVE_PROMPT,
          ),
          used: { provider, intended: provider },
        }
      : await askForPicture(drawing, imageStyle);
  // A reply may report success and still hold a web page or nothing. Throwing here lets the caller
  // try again, where returning would store it as a picture.
  if (!picture.address.startsWith('data:image/')) throw new Error('The reply holds no picture');
  return picture;
}
