/*
 * Shows the mails held by `accounts` on a page, where their links can be opened. A request must
 * first pass `isThisComputer`; then the type of each mail picks its wording from `letters`, and
 * its token goes into a link to `/auth/v1/verify`. A mail that has been used shows a note in place
 * of the link.
 */
import { getConnInfo } from '@hono/node-server/conninfo';
import { type Context, Hono } from 'hono';
import { html } from 'hono/html';
import type { Accounts, MailType } from './accounts';

/**
 * Keyed by `MailType`, so a new type of mail without its wording here fails the type check.
 */
const letters: Record<MailType, { subject: string; text: string; link: string }> = {
  signup: {
    subject: 'Confirm your e-mail address',
    text: 'Welcome to Ovrana Online! Confirm your address, and your teacher account is ready.',
    link: 'Confirm my address',
  },
  recovery: {
    subject: 'Choose a new password',
    text: 'Someone, hopefully you, asked for a new password for your teacher account.',
    link: 'Choose a new password',
  },
};

/**
 * Times are shown for Manila, eight hours ahead of UTC, whatever the zone of the computer: 00:00
 * UTC reads as 8:00 in the morning.
 */
const time = new Intl.DateTimeFormat('en-PH', {
  dateStyle: 'medium',
  timeStyle: 'short',
  timeZone: 'Asia/Manila',
});

/**
 * A plain string is escaped when `html` puts it into the page, so these rules have to do without
 * quotes, `&`, `<` and `>`.
 */
const style = `
  :root { color-scheme: light dark; }
  body { max-width: 40rem; margin: 0 auto; padding: 1.5rem 1rem; font: 1rem/1.5 system-ui, sans-serif; }
  h1 { font-size: 1.5rem; }
  article { padding: 1rem 1.25rem; margin: 1rem 0; border: 1px solid #8884; border-radius: 12px; }
  h2 { margin: 0; font-size: 1.125rem; }
  p { margin: .5rem 0; }
  small { opacity: .8; overflow-wrap: anywhere; }
  a { display: inline-block; padding: .625rem 1rem; border-radius: 8px; background: #2563eb; color: #fff; text-decoration: none; }`;

/** Whoever reads the mailbox can take over any account, so it opens on this computer only. */
function isThisComputer(c: Context): boolean {
  const address = getConnInfo(c).remote.address ?? '';
  // Behind a proxy on this computer, visitors from elsewhere would seem to be local too, so either
  // header is enough for a refusal.
  const passedOn = c.req.header('X-Forwarded-For') ?? c.req.header('Forwarded');
  return /^(::1|(::ffff:)?127\.)/.test(address) && !passedOn;
}

/** The mails that teachers would get. Nothing leaves this computer. */
export function mailbox(accounts: Accounts): Hono {
  return new Hono().get('/', c => {
    if (!isThisComputer(c)) {
      return c.text('The mailbox opens only on the computer that runs Ovrana Online.', 403);
    }
    c.header('Cache-Control', 'no-store');
    // Lets nothing load or run except inline styles, which the `<style>` below needs.
    c.header(
      'Content-Security-Policy',
      "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'",
    );
    const mails = accounts.mails().map(mail => {
      const letter = letters[mail.type as MailType];
      const query = new URLSearchParams({ token: String(mail.token), type: String(mail.type) });
      return html`<article>
        <h2>${letter.subject}</h2>
        <small>To ${mail.email} · ${time.format(new Date(String(mail.sent_at)))}</small>
        <p>${letter.text}</p>
        ${mail.used_at ? html`<small>This link has been used.</small>` : html`<a href="/auth/v1/verify?${query}">${letter.link}</a>`}
      </article>`;
    });
    return c.html(html`<!DOCTYPE html>
      <html lang="en">
        <head>
          <meta charset="utf-8">
          <meta name="viewport" content="width=device-width">
          <title>Mailbox · Ovrana Online</title>
          <style>${style}</style>
        </head>
        <body>
          <main>
            <h1>Mailbox</h1>
            ${mails.length ? mails : html`<p>No mail yet. Mails to teachers appear here.</p>`}
          </main>
        </body>
      </html>`);
  });
}
