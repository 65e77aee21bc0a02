/*
 * Runs one platform on an empty temporary folder and puts it through sign-up, mailed links,
 * password changes, sessions, token checks and mirrored results, by the Supabase client and by
 * plain HTTP. The tests share that platform and its records, so those that need an account take an
 * address of their own. `register` signs an address up and has `openMail` follow the link from the
 * mailbox page; the tests then sign in on clients from `device`. The last test opens the records
 * in the same folder directly, past the platform.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { Records } from '../records';
import { type Platform, startPlatform } from '../start';

const data = mkdtempSync(join(tmpdir(), 'ovrana-'));
let platform: Platform;

beforeAll(async () => {
  platform = await startPlatform({ empty: true, data });
});
// The platform is closed before its folder is deleted, so that nothing still running writes there.
afterAll(async () => {
  await platform.close();
  rmSync(data, { recursive: true });
});

const password = 'Sampaguita8';
// Node 20 has no WebSocket; nothing here opens one.
const realtime = { transport: class {} as never };
/**
 * Each call gives a client whose session lives in its own memory alone, so two calls stand for two
 * devices.
 */
const device = (): SupabaseClient =>
  createClient(platform.url, 'local', { auth: { persistSession: false }, realtime });

/** Opens the newest link for an address, as a person does in the mailbox; gives what the page is told. */
async function openMail(email: string): Promise<URLSearchParams> {
  const mailbox = await (await fetch(`${platform.url}/mailbox`)).text();
  // `find` takes the first match, so this is the newest letter only as long as the mailbox lists
  // the newest first. A letter that has been used holds no link, and the next line then throws.
  const letter = mailbox.split('<article>').find(part => part.includes(`To ${email}`))!;
  // The page writes `&` as `&amp;` inside the attribute. Sent like that, the second parameter
  // would be called `amp;type` instead of `type`.
  const link = /href="([^"]+)"/.exec(letter)![1].replaceAll('&amp;', '&');
  // The redirect must not be followed, because the answer is in its address: `/#type=signup` loses
  // its first two characters below and is read like a query.
  const reply = await fetch(platform.url + link, { redirect: 'manual' });
  expect(reply.headers.get('Location')).toMatch(/^\/#/);
  return new URLSearchParams(reply.headers.get('Location')!.slice(2));
}

/**
 * The client that comes back is still signed out: signing up gives no session before the address
 * is confirmed, and the link is opened outside the client.
 */
async function register(email: string) {
  const client = device();
  await client.auth.signUp({ email, password, options: { data: { fullName: 'Ana Cruz' } } });
  await openMail(email);
  return client;
}

describe('a new teacher', () => {
  it('confirms the address by the link in the mail, then signs in', async () => {
    const email = 'ana@school.ph';
    const { auth } = device();
    const signedUp = await auth.signUp({ email, password, options: { data: { fullName: 'Ana Cruz' } } });
    expect(signedUp).toMatchObject({ error: null, data: { session: null, user: { email } } });
    // The password is right here; only the confirmation is lacking.
    expect((await auth.signInWithPassword({ email, password })).error?.message).toBe('Email not confirmed');

    const arrival = await openMail(email);
    expect(arrival.get('type')).toBe('signup');
    const [access_token, refresh_token] = [arrival.get('access_token')!, arrival.get('refresh_token')!];
    // The two tokens from the redirect are enough for a session, with no password asked.
    const arrived = await auth.setSession({ access_token, refresh_token });
    expect(arrived.data.user?.user_metadata).toEqual({ fullName: 'Ana Cruz' });

    // The address in capitals finds the account that was signed up in small letters, and the
    // answer keeps the small ones.
    const { data } = await device().auth.signInWithPassword({ email: 'ANA@school.ph', password });
    expect(data.user?.email).toBe(email);
    expect((await auth.signUp({ email, password })).error?.message).toBe('User already registered');
  });

  it('is refused with a short password or an address that is none', async () => {
    const { auth } = device();
    // `short` has five characters, one too few, and its address is well formed, so the length
    // alone is what gets refused.
    expect((await auth.signUp({ email: 'b@school.ph', password: 'short' })).error?.message).toMatch(
      /at least 6/,
    );
    expect((await auth.signUp({ email: 'b', password })).error?.message).toMatch(/email address/);
  });
});

it('shows the mailbox to no other computer', async () => {
  // The request does come from this computer; the forwarding header by itself brings the 403.
  const headers = { 'X-Forwarded-For': '192.0.2.1' };
  expect((await fetch(`${platform.url}/mailbox`, { headers })).status).toBe(403);
});

it('opens a link in a mail only once', async () => {
  const email = 'ben@school.ph';
  await register(email);
  const { auth } = device();
  await auth.resetPasswordForEmail(email);
  // The first link on the page is the reset just asked for, as the sign-up letter was used in
  // `register` and shows none. The link is read once and kept, because after the first opening the
  // mailbox no longer gives it.
  const mailbox = await (await fetch(`${platform.url}/mailbox`)).text();
  const link = platform.url + /href="([^"]+)"/.exec(mailbox)![1].replaceAll('&amp;', '&');
  await fetch(link, { redirect: 'manual' });
  // The second opening is answered with a redirect as well, but its fragment carries an error
  // instead of tokens.
  const again = (await fetch(link, { redirect: 'manual' })).headers.get('Location')!;
  expect(new URLSearchParams(again.slice(2)).get('error_description')).toBe(
    'Email link is invalid or has expired',
  );
});

it('sets a forgotten password anew and signs the other devices out', async () => {
  const email = 'carla@school.ph';
  await register(email);
  // This device stays signed in while the password is changed from another one.
  const old = device().auth;
  await old.signInWithPassword({ email, password });

  const { auth } = device();
  expect((await auth.resetPasswordForEmail(email)).error).toBeNull();
  const arrival = await openMail(email);
  expect(arrival.get('type')).toBe('recovery');
  const [access_token, refresh_token] = [arrival.get('access_token')!, arrival.get('refresh_token')!];
  // The session from the recovery link is what allows `updateUser` to set a password without the
  // old one.
  await auth.setSession({ access_token, refresh_token });
  expect((await auth.updateUser({ password: 'Ilang-ilang9' })).error).toBeNull();

  // The change has ended the session held here, so it can't be renewed; the old password fails
  // too, and only the new one lets this device in again.
  expect((await old.refreshSession()).error?.message).toMatch(/Refresh Token Not Found/);
  expect((await old.signInWithPassword({ email, password })).error?.message).toBe(
    'Invalid login credentials',
  );
  expect((await old.signInWithPassword({ email, password: 'Ilang-ilang9' })).error).toBeNull();
});

it('renews a session, changes the name and signs out on this device only', async () => {
  const email = 'dina@school.ph';
  await register(email);
  const [here, there] = [device().auth, device().auth];
  // Two sessions of one account, so that ending one can be told apart from ending both.
  for (const auth of [here, there]) await auth.signInWithPassword({ email, password });

  const renewed = await here.refreshSession();
  expect(renewed.data.session?.user.email).toBe(email);
  // New data is merged into the old: `fullName` from the sign-up stays beside the added
  // `first_name`.
  const { data } = await here.updateUser({ data: { first_name: 'Dina' } });
  expect(data.user?.user_metadata).toEqual({ fullName: 'Ana Cruz', first_name: 'Dina' });

  // Signing out clears the client's session, so the token is kept aside. Handing it to `getUser`
  // shows that the server itself no longer accepts it, while the other device goes on.
  const { access_token } = renewed.data.session!;
  expect((await here.signOut({ scope: 'local' })).error).toBeNull();
  expect((await here.getUser(access_token)).error).not.toBeNull();
  expect((await there.getUser()).data.user?.email).toBe(email);
});

it('refuses a forged token', async () => {
  const email = 'elmer@school.ph';
  await register(email);
  const { auth } = device();
  const { data } = await auth.signInWithPassword({ email, password });
  const [header, claims, signature] = data.session!.access_token.split('.');
  const forged = JSON.parse(Buffer.from(claims, 'base64url').toString());
  // One second more leaves the claims well formed and not expired, so only the signature, which
  // was made for the former claims, can give the token away.
  forged.exp += 1;
  const token = [header, Buffer.from(JSON.stringify(forged)).toString('base64url'), signature].join('.');
  for (const wrong of [token, 'x', '']) {
    const reply = await fetch(`${platform.url}/auth/v1/user`, {
      headers: { Authorization: `Bearer ${wrong}` },
    });
    expect(reply.status).toBe(403);
  }
});

it('lets a confirmed teacher in without the hosted service, by the same password', async () => {
  const email = 'fe@school.ph';
  // Puts the HTTP status and the fields of the body into one object, so that a single
  // `toMatchObject` can check both.
  const login = async (username: string, word: string) => {
    const body = JSON.stringify({ username, password: word });
    const reply = await fetch(`${platform.url}/api/auth/login`, { method: 'POST', body });
    return { status: reply.status, ...((await reply.json()) as object) };
  };
  await device().auth.signUp({
    email,
    password,
    options: { data: { fullName: 'Fe Santos', school: 'Rizal ES' } },
  });
  // The right password before the confirmation gets the same 401 as a wrong one after it.
  expect(await login(email, password)).toMatchObject({ status: 401 });
  await openMail(email);
  expect(await login(email, 'wrong one')).toMatchObject({ status: 401 });
  const teacher = { id: expect.any(Number), email, name: 'Fe Santos', school: 'Rizal ES' };
  expect(await login(email, password)).toMatchObject({ status: 200, success: true, teacher });
});

it('keeps one mirrored result for each student and lesson', async () => {
  const table = device().from('results');
  const onConflict = { onConflict: 'student_lrn,lesson_id' };
  const start = {
    student_lrn: '990001200001',
    lesson_id: 3,
    status: 'in_progress',
    start_time: '2026-01-05T00:00:00Z',
  };
  // Leaves out `start_time` on purpose: the second write must not wipe what the first one stored.
  const end = { student_lrn: start.student_lrn, lesson_id: 3, status: 'completed', score: 7 };
  for (const row of [start, end] as object[]) expect((await table.upsert(row, onConflict)).error).toBeNull();
  // Without a student the row has no complete key, and must be refused without leaving anything in
  // the table.
  expect((await table.upsert({ lesson_id: 3 }, onConflict)).error).not.toBeNull();

  const mirror = new Records(data).all(
    'SELECT student_lrn, lesson_id, status, score, start_time FROM mirror',
  );
  // One row is left of the two writes: `completed` has replaced `in_progress`, the score 7 has
  // come in, and `start_time` is still that of the first.
  expect(mirror).toEqual([{ ...start, ...end }]);
});
