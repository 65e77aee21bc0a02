/*
 * Stores accounts, sessions and mails as rows and holds no state of its own besides the records.
 * An account begins confirmed or waits for a mailed link. Sessions are found either by their id or
 * by their refresh token, and lose their effect as soon as their row is deleted.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { DAY_MS } from '../../src/domain/basics/dates';
import { text } from '../body';
import { hashed, matches } from '../passwords';
import type { Records, Row } from '../records';

/**
 * `password` holds a hash and `metadata` a JSON text, which callers must parse. `confirmed_at` is
 * null until the address is confirmed.
 */
export interface User extends Row {
  id: string;
  email: string;
  password: string;
  metadata: string;
  confirmed_at: string | null;
}

export type MailType = 'signup' | 'recovery';

/**
 * Sessions are stored with this hash in place of the refresh token. The same token gives the same
 * hash, so a lookup by equality works.
 */
const fingerprint = (token: string) => createHash('sha256').update(token).digest('base64url');

/** The teachers' sign-in accounts, their sessions and the mails sent to them. */
export class Accounts {
  constructor(private readonly records: Records) {}

  byEmail(email: unknown): User | undefined {
    return this.records.one('SELECT * FROM users WHERE email = ?', text(email)) as User | undefined;
  }

  /**
   * Expects the password already hashed, and stores it as it comes.
   */
  create(email: string, passwordHash: string, metadata: Row, confirmed: boolean): User {
    const now = new Date().toISOString();
    const user = {
      id: randomUUID(),
      email: email.toLowerCase(),
      password: passwordHash,
      metadata: JSON.stringify(metadata),
      confirmed_at: confirmed ? now : null,
      created_at: now,
      updated_at: now,
    };
    this.records.insert('users', user);
    return user;
  }

  async withPassword(email: unknown, password: unknown): Promise<User | undefined> {
    const user = this.byEmail(email);
    // Undefined stands for an unknown address as well as for a wrong password; callers can't tell
    // them apart.
    return user && (await matches(String(password ?? ''), user.password)) ? user : undefined;
  }

  /** A changed password ends every session but the one that changed it. */
  async change(user: User, sessionId: string, metadata: Row, password?: string): Promise<User> {
    // New values replace old ones, and null removes a key: { school: "A", lastName: "B" } changed
    // by { school: null } leaves { lastName: "B" }.
    const merged = Object.entries({ ...JSON.parse(user.metadata), ...metadata }).filter(
      ([, value]) => value !== null,
    );
    const row: Row = {
      metadata: JSON.stringify(Object.fromEntries(merged)),
      updated_at: new Date().toISOString(),
    };
    if (password) row.password = await hashed(password);
    this.records.update('users', user.id, row);
    // Comes after the update, so the other sessions end only once the new password is stored.
    // Without a new password they all stay.
    if (password) this.records.run('DELETE FROM sessions WHERE user_id = ? AND id <> ?', user.id, sessionId);
    return this.byEmail(user.email)!;
  }

  /**
   * The caller must pass the refresh token on: it can't be read back from the records later.
   */
  openSession(user: User): { id: string; refreshToken: string } {
    const session = { id: randomUUID(), refreshToken: randomBytes(24).toString('base64url') };
    this.records.insert('sessions', {
      id: session.id,
      user_id: user.id,
      refresh_token: fingerprint(session.refreshToken),
      created_at: new Date().toISOString(),
    });
    return session;
  }

  sessionId(refreshToken: unknown): string | undefined {
    const session = this.records.one(
      'SELECT id FROM sessions WHERE refresh_token = ?',
      fingerprint(text(refreshToken)),
    );
    return session?.id as string | undefined;
  }

  /**
   * The join finds nothing once the session's row is gone, which is how a closed session is
   * noticed.
   */
  ofSession(sessionId: string): User | undefined {
    return this.records.one(
      'SELECT users.* FROM users JOIN sessions ON users.id = user_id WHERE sessions.id = ?',
      sessionId,
    ) as User | undefined;
  }

  closeSessions(user: User, sessionId: string, scope: string): void {
    // "local" ends this session and "others" all but this one. Any other scope adds no condition
    // and ends all sessions of the user.
    const which =
      scope === 'local' ? 'AND id = @sessionId' : scope === 'others' ? 'AND id <> @sessionId' : '';
    this.records.run(`DELETE FROM sessions WHERE user_id = @userId ${which}`, { userId: user.id, sessionId });
  }

  mail(user: User, type: MailType): void {
    this.records.insert('mails', {
      user_id: user.id,
      email: user.email,
      type,
      token: randomBytes(24).toString('base64url'),
      sent_at: new Date().toISOString(),
    });
  }

  mails(): Row[] {
    return this.records.all('SELECT * FROM mails ORDER BY id DESC LIMIT 200');
  }

  /** The person who opens a mail's link owns the address. Each link works once, for a day. */
  useLink(token: string, type: string): User | undefined {
    const now = new Date();
    // ISO times in UTC sort as text in the order of time, so `>` works on them: a mail sent 23
    // hours ago passes, one sent 25 hours ago doesn't.
    const mail = this.records.one(
      'SELECT id, user_id FROM mails WHERE token = ? AND type = ? AND used_at IS NULL AND sent_at > ?',
      token,
      type,
      new Date(now.getTime() - DAY_MS).toISOString(),
    );
    if (!mail) return undefined;
    this.records.update('mails', mail.id, { used_at: now.toISOString() });
    // `coalesce` keeps the time of the first confirmation. A recovery link confirms the address
    // too, since it also came by mail.
    this.records.run(
      'UPDATE users SET confirmed_at = coalesce(confirmed_at, ?) WHERE id = ?',
      now.toISOString(),
      mail.user_id,
    );
    return this.records.one('SELECT * FROM users WHERE id = ?', mail.user_id) as User;
  }
}
