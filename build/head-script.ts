import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { loadEnv, minify, type Plugin, transformWithOxc } from 'vite';

const source = fileURLToPath(new URL('../src/navigation/head.ts', import.meta.url));

/** The services of other origins that the settings name. */
function otherOrigins(mode: string): string[] {
  const { VITE_API_BASE, VITE_SUPABASE_URL } = { ...loadEnv(mode, process.cwd()), ...process.env };
  return [VITE_API_BASE, VITE_SUPABASE_URL].filter(address => /^https?:/.test(address ?? '')) as string[];
}

function policy(script: string, origins: string[]): string {
  const hash = createHash('sha256').update(script).digest('base64');
  return Object.entries({
    'default-src': "'self'",
    'script-src': `'self' 'sha256-${hash}' https://www.youtube.com`,
    'style-src': "'self'",
    'img-src': "'self' data: blob: https:",
    'media-src': "'self' blob: https:",
    'frame-src': "'self' blob: https:",
    'connect-src': ["'self'", ...origins.map(address => new URL(address).origin)].join(' '),
    'object-src': "'none'",
    'base-uri': "'self'",
    'form-action': "'self'",
  })
    .map(([name, value]) => `${name} ${value}`)
    .join('; ');
}

/**
 * Puts the small script that must run before the first paint into the head itself, and the policy that lets
 * only this one and our own files run.
 */
export function headScript(): Plugin {
  let building = false;
  let mode = 'production';
  return {
    name: 'ovrana-head-script',
    configResolved(config) {
      building = config.command === 'build';
      mode = config.mode;
    },
    transformIndexHtml: {
      order: 'post',
      async handler() {
        const { code } = await transformWithOxc(readFileSync(source, 'utf8'), source);
        const script = building ? (await minify(source, code)).code : code;
        const meta = (attrs: Record<string, string>) => ({
          tag: 'meta',
          attrs,
          injectTo: 'head-prepend' as const,
        });
        const inline = { tag: 'script', children: script, injectTo: 'head-prepend' as const };
        const charset = meta({ charset: 'utf-8' });
        if (!building) return [charset, inline];
        const content = policy(script, otherOrigins(mode));
        return [charset, meta({ 'http-equiv': 'Content-Security-Policy', content }), inline];
      },
    },
  };
}
