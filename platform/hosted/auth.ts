/*
 * Answers sign-up, sign-in, refresh, sign-out, mailed links and account changes in the shapes that
 * the service's client reads. A session is a row in the records plus a signed access token that
 * names it. Handlers for signed-in users pass through `requireSession`, which checks the token
 * first and then whether the row still exists. Mailed links end in the same kind of session as a
 * password does.
 */
import { randomBytes } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { issueToken, lifetime, readToken } from '../access-token';
import { readBody, text } from '../body';
import { hashed } from '../passwords';
import type { Records, Row } from '../records';
import type { Switches } from '../switches';
import type { Accounts, User } from './accounts';

const shortestPassword = 6;

/** An error in the form that the service's client reads. */
function refuse(status: ContentfulStatusCode, code: string, message: string): never {
  // The ready response carries the client's own error fields; with just a message, they would be
  // missing.
  throw new HTTPException(status, {
    message,
    res: Response.json({ code: status, error_code: code, msg: message }, { status }),
  });
}

/** What the pages and the service's client read of an account. */
const profile = ({ id, email, metadata }: User): Row => ({
  id,
  email,
  user_metadata: JSON.parse(metadata),
  identities: [{ id, user_id: id, identity_id: id, provider: 'email' }],
});

/**
 * Returns the password so that callers get a checked string out of an unknown value. "abcde" is
 * refused, "abcdef" passes, and so does no number, however long.
 */
function checkPassword(password: unknown): string {
  if (typeof password === 'string' && password.length >= shortestPassword) return password;
  return refuse(422, 'weak_password', `Password should be at least ${shortestPassword} characters.`);
}

/** The hosted auth service, as far as the pages use it, for its own unchanged client. */
export function hostedAuth(records: Records, accounts: Accounts, switches: Switches): Hono {
  const app = new Hono();
  const secret = records.setting('token secret', () => randomBytes(32).toString('base64url'));

  // Describes a session that exists already and opens none. `expires_at` counts in whole seconds,
  // so `lifetime` must be in seconds too.
  function session(user: User, { id, refreshToken }: { id: string; refreshToken: string }) {
    return {
      access_token: issueToken(secret, user.id, id, user.email),
      refresh_token: refreshToken,
      token_type: 'bearer',
      expires_in: lifetime,
      expires_at: Math.floor(Date.now() / 1000) + lifetime,
    };
  }

  function signIn(user: User) {
    return { ...session(user, accounts.openSession(user)), user: profile(user) };
  }

  function requireSession(c: Context): { user: User; sessionId: string } {
    const token = c.req.header('Authorization')?.replace(/^Bearer /i, '') ?? '';
    const claims = readToken(secret, token) ?? refuse(403, 'bad_jwt', 'invalid JWT: please sign in again');
    // A token can outlive its session. This lookup makes signing out, or a password changed
    // elsewhere, take effect before the token expires.
    const user = accounts.ofSession(claims.session_id);
    if (!user) refuse(403, 'session_not_found', 'Session from session_id claim in JWT does not exist');
    return { user, sessionId: claims.session_id };
  }

  // Registered ahead of the routes so that it wraps them; the header is set once the reply exists.
  app.use(async (c, next) => {
    await next();
    c.header('Cache-Control', 'no-store');
  });

  app.post('/signup', async c => {
    const body = await readBody(c);
    const email = text(body.email);
    // Asks for one @ with something on both sides and no blanks: "ana@school" passes, "ana@" and
    // "a@b@c" don't.
    if (!/^[^\s@]+@[^\s@]+$/.test(email)) {
      refuse(400, 'validation_failed', 'Unable to validate email address: invalid format');
    }
    const password = checkPassword(body.password);
    const account = accounts.byEmail(email);
    if (account?.confirmed_at) refuse(422, 'user_already_exists', 'User already registered');
    // An unconfirmed account keeps its first password: a second sign-up may come from somebody else.
    const user =
      account ??
      accounts.create(email, await hashed(password), (body.data as Row) ?? {}, !switches.confirmation);
    // Only an account made just now, with confirmation switched off, is confirmed here; existing
    // confirmed ones were refused above. An older unconfirmed account gets another mail, whatever
    // the switch says.
    if (user.confirmed_at) return c.json(signIn(user));
    accounts.mail(user, 'signup');
    return c.json(profile(user));
  });

  app.post('/token', async c => {
    const body = await readBody(c);
    switch (c.req.query('grant_type')) {
      case 'password': {
        const user = await accounts.withPassword(body.email, body.password);
        if (!user) refuse(400, 'invalid_credentials', 'Invalid login credentials');
        // Comes after the password check, so only someone who knows the password learns that the
        // address is unconfirmed.
        if (!user.confirmed_at) refuse(400, 'email_not_confirmed', 'Email not confirmed');
        return c.json(signIn(user));
      }
      case 'refresh_token': {
        const refreshToken = text(body.refresh_token);
        const id = accounts.sessionId(refreshToken);
        if (!id) {
          refuse(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
        }
        const user = accounts.ofSession(id)!;
        // The session and its refresh token stay the same; only the access token is new.
        return c.json({ ...session(user, { id, refreshToken }), user: profile(user) });
      }
      default:
        return refuse(400, 'validation_failed', 'Unsupported grant type');
    }
  });

  app.post('/logout', c => {
    const { user, sessionId } = requireSession(c);
    // Without a scope, all sessions of the user end, not just this one.
    accounts.closeSessions(user, sessionId, c.req.query('scope') ?? 'global');
    return c.body(null, 204);
  });

  // The reply is always the same, so that it doesn't reveal which addresses have accounts.
  app.post('/recover', async c => {
    const user = accounts.byEmail((await readBody(c)).email);
    if (user) accounts.mail(user, 'recovery');
    return c.json({});
  });

  app.post('/resend', async c => {
    const user = accounts.byEmail((await readBody(c)).email);
    // A confirmed account gets no mail, yet the reply is the same as for any other address.
    if (user && !user.confirmed_at) accounts.mail(user, 'signup');
    return c.json({});
  });

  app.get('/user', c => c.json(profile(requireSession(c).user)));

  app.put('/user', async c => {
    const { user, sessionId } = requireSession(c);
    const body = await readBody(c);
    // A missing password means no change, while null counts as given and is refused as too weak.
    const password = body.password === undefined ? undefined : checkPassword(body.password);
    return c.json(profile(await accounts.change(user, sessionId, (body.data as Row) ?? {}, password)));
  });

  app.get('/verify', c => {
    const type = c.req.query('type') ?? '';
    // Uses the link up, so opening it again leads to the error below. After a recovery mail, the
    // session opened here is what lets the user set a new password through PUT `/user`.
    const user = accounts.useLink(c.req.query('token') ?? '', type);
    const fragment = user
      ? { ...session(user, accounts.openSession(user)), type }
      : {
          error: 'access_denied',
          error_code: 'otp_expired',
          error_description: 'Email link is invalid or has expired',
        };
    // Browsers keep what follows the # to themselves, so the tokens reach the page without being
    // sent in the next request. `URLSearchParams` turns the numbers into text.
    return c.redirect(`/#${new URLSearchParams(fragment as Record<string, string>)}`, 303);
  });

  return app;
}
