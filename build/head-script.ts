import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { fileURLToPath } from 'node:url';
import { minify, type Plugin, transformWithOxc } from 'vite';
import { fromJson, isMap } from '../src/domain/basics/wire.ts';
import { OUTSIDE_SERVICES } from '../src/domain/outside-services.ts';

const source = fileURLToPath(new URL('../src/pages/kit/head-script.ts', import.meta.url));

/** The settings that name a service which the pages connect to. */
const SERVICE_SETTINGS = [
  'VITE_API_BASE',
  'VITE_WRAPPER_API_BASE',
  'VITE_SUPABASE_URL',
  'VITE_PRODUCTION_ORIGIN',
  ...Object.keys(OUTSIDE_SERVICES),
];

/**
 * The picture renderer puts this one constant style into its copy of the page, to hide the `::before` and
 * `::after` that it has replaced by elements. The pages that use it admit exactly this text.
 */
const RENDERER_PAGES = /(certificate-maker|lesson-exemplar)\.html$/;
const HIDDEN = '{\n    content: "" !important;\n    display: none !important;\n}';
const RENDERER_STYLE = `.___html2canvas___pseudoelement_before:before${HIDDEN}\n         .___html2canvas___pseudoelement_after:after${HIDDEN}`;

/** The services of other origins that the pages were built with. */
export function otherOrigins(settings: Record<string, string | undefined>): string[] {
  const defaults: Record<string, string> = OUTSIDE_SERVICES;
  const addresses = SERVICE_SETTINGS.map(name => settings[name] || defaults[name] || '');
  return [
    ...new Set(addresses.filter(address => /^https?:/.test(address)).map(address => new URL(address).origin)),
  ];
}

/** A page on HTTPS reaches no plain address but this computer's. */
const REACHABLE = /^(\/|https:\/\/\w|http:\/\/(localhost|127\.0\.0\.1)\b)\S*$/;

/** What would otherwise fail only in the browser. */
export function doubtfulSettings(settings: Record<string, string | undefined>): string[] {
  const doubtful = [...SERVICE_SETTINGS, 'VITE_SITE_URL']
    .filter(name => settings[name] && !REACHABLE.test(settings[name]))
    .map(name => `${name} should be a whole address that begins with https://, not "${settings[name]}"`);
  if (settings.VITE_SUPABASE_URL && !settings.VITE_SUPABASE_ANON_KEY)
    doubtful.push('VITE_SUPABASE_ANON_KEY is missing: without it, VITE_SUPABASE_URL lets nobody sign in');
  if (settings.VITE_AD_BLOCK && !isMap(fromJson(settings.VITE_AD_BLOCK)))
    doubtful.push(`VITE_AD_BLOCK should be a JSON object, not ${settings.VITE_AD_BLOCK}`);
  return doubtful;
}

const hashOf = (content: string): string =>
  `'sha256-${createHash('sha256').update(content).digest('base64')}'`;

function policy(script: string, styles: string[], origins: string[]): string {
  return Object.entries({
    'default-src': "'self'",
    'script-src': `'self' ${hashOf(script)} https://www.youtube.com`,
    'style-src': ["'self'", ...styles.map(hashOf)].join(' '),
    'img-src': "'self' data: blob: https:",
    'media-src': "'self' blob: https:",
    'frame-src': "'self' blob: https:",
    'connect-src': ["'self'", ...origins].join(' '),
    'object-src': "'none'",
    'base-uri': "'self'",
    'form-action': "'self'",
  })
    .map(([name, value]) => `${name} ${value}`)
    .join('; ');
}

/** An address in a style sheet is relative to that file; in the head it must be relative to the page. */
export const rebase = (css: string, file: string): string =>
  css.replace(
    /url\((["']?)(?![a-z]+:|[/#%"'])([^"')]+)\1\)/g,
    (_, quote: string, address: string) =>
      `url(${quote}./${posix.join(posix.dirname(file), address)}${quote})`,
  );

const sheet = /<link rel="stylesheet"([^>]*href="\.\/([^"]+)")>/g;

/**
 * Puts the styles into the page, so that the first paint needs no second request. The links stay,
 * without being fetched: parts that come later look there for the styles they need.
 */
function withStyles(html: string, read: (name: string) => string): { html: string; styles: string[] } {
  const styles: string[] = [];
  const page = html.replace(sheet, (_, rest: string, name: string) => {
    styles.push(rebase(read(name), name));
    return `<style>${styles.at(-1)}</style><link rel="stylesheet" disabled${rest}>`;
  });
  return { html: page, styles };
}

/**
 * Puts all that the first paint needs into the head itself: the styles, the small script that must run before
 * it, and the policy that lets only these and our own files run.
 */
export function headScript(): Plugin {
  let building = false;
  let settings: Record<string, string> = {};
  let warn: (message: string) => void;
  return {
    name: 'ovrana-head-script',
    configResolved(config) {
      building = config.command === 'build';
      settings = config.env;
      warn = message => config.logger.warn(message);
    },
    // The list of files would push it off the screen.
    closeBundle() {
      for (const problem of doubtfulSettings(settings)) warn(`⚠️ ${problem}`);
    },
    transformIndexHtml: {
      order: 'post',
      async handler(page, { bundle, path }) {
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
        // Indentation says nothing to a browser, and students on weak lines wait for each byte of it.
        const { html, styles } = withStyles(page.replace(/\n\s+/g, '\n'), name => {
          const file = bundle![name];
          return file.type === 'asset' ? String(file.source).trim() : '';
        });
        if (RENDERER_PAGES.test(path)) styles.push(RENDERER_STYLE);
        const content = policy(script, styles, otherOrigins(settings));
        return { html, tags: [charset, meta({ 'http-equiv': 'Content-Security-Policy', content }), inline] };
      },
    },
  };
}
