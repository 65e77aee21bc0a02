/*
 * Answers the requests of the presentation generator with sample data, and records what each tool
 * call used. Research and quality check go through `aiEndpoint`, while outline and picture do
 * their own recording because the reply needs the cost that `recordUsage` returns. The image
 * service's GET routes return a picture made from the request path and record nothing.
 */
import { Hono } from 'hono';
import { readBody, refuse, text } from '../../body';
import type { Records, Row } from '../../records';
import { aiEndpoint } from '../endpoint';
import { recordUsage, SAMPLE_NOTICE } from '../usage';
import { sampleOutline } from './outline';
import { samplePicture } from './sample-picture';

/** The presentation generator's endpoints, and a stand-in for the outside image service. */
export function presentations(records: Records): Hono {
  // The reply has one entry per slide in the order sent, and `slideNumber` lets the caller match
  // them. An entry that is null is tolerated and gets no number.
  const research = ({ slides }: Row) => ({
    success: true,
    researchedSlides: (Array.isArray(slides) ? slides : refuse(400, '"slides" must be a list')).map(
      slide => ({
        slideNumber: slide?.slideNumber,
        webResearch: SAMPLE_NOTICE,
        imageLinks: [],
        researchSources: [],
      }),
    ),
  });
  // The check reports success together with the skipped flag, so a caller has to read the flag to
  // know that nothing was checked.
  const qualityCheck = () => ({ success: true, qualityCheckSkipped: true, qualityCheckError: SAMPLE_NOTICE });

  // The next two put the neurons that they cost into their replies, so they record their usage themselves.
  return new Hono()
    .post('/api/ppt-generate', async c => {
      const request = await readBody(c);
      // A refusal here comes before `recordUsage`, so it leaves no usage record, unlike a refusal
      // inside `aiEndpoint`.
      const input = text(request.text) || refuse(400, 'The lesson text is required');
      const presentation = sampleOutline(input, text(request.subject));
      // The recorded output is the presentation alone. The whole reply can't be recorded, since it
      // contains the cost that the recording returns.
      const usage = {
        tool: 'ppt-generate',
        provider: text(request.provider) || 'workers',
        input,
        output: JSON.stringify(presentation),
      };
      return c.json({ success: true, presentation, neuronsUsed: recordUsage(records, usage) });
    })
    .post('/api/ppt-image', async c => {
      const request = await readBody(c);
      const input = text(request.prompt) || refuse(400, 'A prompt is required');
      const provider = text(request.provider) || 'workers';
      // The use is recorded before the picture is drawn, so it counts even if drawing fails.
      const neuronsUsed = recordUsage(records, {
        tool: 'ppt-image',
        provider,
        input,
        output: '',
        isPicture: true,
      });
      const imageBase64 = `data:image/png;base64,${samplePicture(input).toString('base64')}`;
      return c.json({ success: true, provider, imageBase64, neuronsUsed });
    })
    .route('/api/ppt-research', aiEndpoint(records, 'ppt-research', research))
    .route('/api/ppt-quality-check', aiEndpoint(records, 'ppt-quality-check', qualityCheck))
    .on('GET', ['/image-service/prompt/*', '/image-service/image/*'], c =>
      c.body(new Uint8Array(samplePicture(c.req.path)), 200, {
        'Content-Type': 'image/png',
        'Cache-Control': 'no-store',
      }),
    );
}
