/*
 * Checks three pure helpers of the head script with plain strings, without running a build: one
 * rewrites style addresses, one lists foreign origins, one names doubtful settings.
 */
import { expect, it } from 'vitest';
import { doubtfulSettings, otherOrigins, rebase } from './head-script.ts';

// The path is joined to the sheet's folder, so `../images/logo.svg` from `assets/` becomes
// `./images/logo.svg`; fragments and addresses with a scheme stay untouched.
it.each([
  ['url(./font.woff2)', 'url(./assets/font.woff2)'],
  ['url("../images/logo.svg")', 'url("./images/logo.svg")'],
  ['url(#gradient)', 'url(#gradient)'],
  ['url("data:image/png;base64,AA")', 'url("data:image/png;base64,AA")'],
  ['url(https://example.com/a.png)', 'url(https://example.com/a.png)'],
])('a style in the head keeps %s working', (css, expected) => {
  expect(rebase(css, 'assets/page.css')).toBe(expected);
});

it('pages may connect to the services of their settings, and to a teacher’s AI where none names it', () => {
  const settings = {
    VITE_API_BASE: 'https://api.school.example/api/',
    VITE_PRODUCTION_ORIGIN: 'https://api.school.example',
    VITE_GEMINI_BASE: '',
    VITE_IMAGE_SERVICE_URL: '/image-service',
    VITE_IMAGE_SERVICE_KEYED_URL: '/image-service',
  };
  // Both school addresses share one origin, which is listed once; `/image-service` has no scheme
  // and drops out.
  expect(otherOrigins(settings)).toEqual([
    'https://api.school.example',
    'https://generativelanguage.googleapis.com',
  ]);
});

it('a build names the settings that would fail only in the browser', () => {
  const sound = {
    VITE_API_BASE: '/api',
    VITE_SUPABASE_URL: 'http://localhost:3000/',
    VITE_SUPABASE_ANON_KEY: 'key',
    VITE_SITE_URL: 'https://school.example/',
    VITE_AD_BLOCK: '{"slot":"ads"}',
  };
  expect(doubtfulSettings(sound)).toEqual([]);
  // The trailing space alone makes VITE_SITE_URL fail, since the pattern admits no whitespace.
  const wrong = {
    VITE_API_BASE: 'http://api.school.example/api',
    VITE_SUPABASE_URL: 'project.supabase.co',
    VITE_SITE_URL: 'https://school.example ',
    VITE_AD_BLOCK: '{slot:ads}',
  };
  // Each message begins with its setting's name, so the first word identifies it.
  const named = doubtfulSettings(wrong).map(problem => problem.split(' ')[0]);
  // Order counts: malformed addresses come first, then the missing key, then the ad block.
  expect(named).toEqual([
    'VITE_API_BASE',
    'VITE_SUPABASE_URL',
    'VITE_SITE_URL',
    'VITE_SUPABASE_ANON_KEY',
    'VITE_AD_BLOCK',
  ]);
});
