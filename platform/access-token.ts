import { createHmac, timingSafeEqual } from 'node:crypto';

export const lifetime = 3600;

interface Claims {
  sub: string;
  session_id: string;
  exp: number;
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
const header = encode({ alg: 'HS256', typ: 'JWT' });

const sign = (secret: string, content: string) =>
  createHmac('sha256', secret).update(content).digest('base64url');

/** A signed token that the hosted service's client can read: whose it is, and until when. */
export function issueToken(secret: string, userId: string, sessionId: string, email: unknown): string {
  const now = Math.floor(Date.now() / 1000);
  const claims = { sub: userId, session_id: sessionId, email, iat: now, exp: now + lifetime };
  const content = `${header}.${encode({ ...claims, aud: 'authenticated', role: 'authenticated' })}`;
  return `${content}.${sign(secret, content)}`;
}

/** What a token of ours says; undefined when it is forged or has run out. */
export function readToken(secret: string, token: string): Claims | undefined {
  const end = token.lastIndexOf('.');
  const signature = Buffer.from(token.slice(end + 1));
  const expected = Buffer.from(sign(secret, token.slice(0, Math.max(end, 0))));
  if (signature.length !== expected.length || !timingSafeEqual(signature, expected)) return undefined;
  const claims = JSON.parse(Buffer.from(token.split('.')[1], 'base64url').toString()) as Claims;
  return claims.exp > Date.now() / 1000 ? claims : undefined;
}
