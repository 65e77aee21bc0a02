/*
 * Registers teachers, signs them in and out, and changes their accounts through one shared
 * Supabase client. Most operations run inside `ask`, which waits for the client, unpacks the reply
 * with `dataOrThrow` and turns whatever is thrown into an `AuthResult` by way of `failure`. The
 * signed-in user is held in `currentUser`, which the operations and the client's own auth events
 * both write. Callers therefore test `success` rather than catch.
 */
import type { Session, SupabaseClient, User } from '@supabase/supabase-js';
import { removeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { SITE_URL } from '../core/settings';
import { withTimeout } from '../core/with-timeout';
import { hostedClient, NO_CONNECTION } from './hosted-client';

/** What the hosted service said. Its operations never throw. */
export interface AuthResult {
  success: boolean;
  message?: string;
  error?: string;
  user?: User | null;
  session?: Session | null;
  /** no account has this e-mail with this password */
  isUnknown?: boolean;
  /** the address must be confirmed before the first sign-in */
  needsVerification?: boolean;
}

type Metadata = Record<string, string | undefined>;
/** Pieces of the service's messages, and what we say instead. */
type Words = [piece: RegExp, words: string, more?: Partial<AuthResult>][];

const NETWORK: Words[number] = [/network|fetch/, NO_CONNECTION];
const REGISTERED = 'This email is already registered. Please login instead.';
const FIRST_PASSWORD =
  'This email has been registered before, and its first password still counts. Open the link in your email, then log in with that password, or press "Forgot Password?" on the login.';
/**
 * Both messages that `register` throws itself come through this list too: REGISTERED matches the
 * first piece and maps to itself, and FIRST_PASSWORD matches neither and stays as it is.
 */
const REGISTER_WORDS: Words = [[/already registered/, REGISTERED], NETWORK];
const LOGIN_WORDS: Words = [
  [/Invalid login credentials/, 'Invalid email or password. Please try again.', { isUnknown: true }],
  [
    /Email not confirmed/,
    'Please verify your email before logging in. Check your inbox for the verification link.',
  ],
  NETWORK,
  [/CORS/, 'Authentication service configuration error. Please contact support.'],
];

/**
 * Tries the pieces in order, and the first match decides. "Invalid login credentials" under
 * LOGIN_WORDS gives our sentence plus `isUnknown: true`; a message that matches nothing, or a call
 * without words, keeps the service's own text.
 */
function failure(error: unknown, words: Words = []): AuthResult {
  const { message } = error as Error;
  const [, ourWords = message, more] = words.find(([piece]) => piece.test(message)) ?? [];
  return { success: false, error: ourWords, ...more };
}

/** What the service answered. What it refused is thrown. */
function dataOrThrow<Reply extends { data: unknown; error: Error | null }>({
  data,
  error,
}: Reply): Reply['data'] {
  if (error) throw error;
  return data;
}

const normal = (email?: string) => (email ?? '').trim().toLowerCase();

/** Teachers' accounts at the hosted auth service. */
export class SupabaseAuth {
  supabase: SupabaseClient | null = null;
  currentUser: User | null = null;
  initialized = false;
  /**
   * The latest attempt to get a client; `ensureInitialized` replaces it when it tries again.
   */
  initPromise: Promise<void>;

  constructor() {
    this.initPromise = this.init();
  }

  /**
   * A missing client is announced by an event, not thrown, so `initialized` stays false and a
   * later operation can try again.
   */
  async init(): Promise<void> {
    this.supabase = await hostedClient();
    if (!this.supabase) {
      document.dispatchEvent(new Event('supabase-init-failed', { bubbles: true }));
      return;
    }
    // Supabase also reports the stored session to a new listener, so a teacher who signed in
    // earlier is found again without a login.
    this.supabase.auth.onAuthStateChange((_, session) => {
      this.currentUser = session?.user ?? null;
    });
    this.initialized = true;
  }

  /**
   * Waits for the attempt under way and, if that brought no client, makes one more before giving
   * up. Thus an operation can still succeed after the first load failed.
   */
  async ensureInitialized(): Promise<SupabaseClient> {
    await this.initPromise;
    if (!this.initialized) {
      this.initPromise = this.init();
      await this.initPromise;
    }
    if (this.supabase) return this.supabase;
    throw new Error(
      `Supabase client not available. Please disable ad blocker for this site, ensure you are on ${SITE_URL}, and refresh.`,
    );
  }

  private async ask(
    work: (auth: SupabaseClient['auth']) => Promise<Omit<AuthResult, 'success'>>,
    words?: Words,
  ): Promise<AuthResult> {
    try {
      // Inside the `try`, so that a missing client also becomes an `AuthResult` with an error.
      const { auth } = await this.ensureInitialized();
      return { success: true, ...(await work(auth)) };
    } catch (error) {
      return failure(error, words);
    }
  }

  /**
   * Signs up and, if no session comes back, tries to sign in with the same credentials. The
   * outcome of that second call tells a usable account from one that waits for its link or was
   * there before.
   */
  register(email: string, password: string, metadata: Metadata = {}): Promise<AuthResult> {
    const credentials = { email: normal(email), password };
    const options = { data: metadata, emailRedirectTo: SITE_URL };
    return this.ask(async auth => {
      const signUp = await auth.signUp({ ...credentials, options });
      const { user, session } = dataOrThrow(signUp);
      // The sign-in's error is kept and not thrown, because here a refusal is information: with
      // "Email not confirmed" for a new account, the code goes on to the answer with
      // `needsVerification: true`.
      const { data, error } = session ? signUp : await auth.signInWithPassword(credentials);
      if (data.session) {
        this.currentUser = data.user;
        return {
          message: 'Account created successfully! Logging you in...',
          ...data,
          needsVerification: false,
        };
      }
      // So as not to tell strangers who has an account, the service answers for a known address as for a new one.
      if (user?.identities?.length === 0) throw new Error(REGISTERED);
      // Nor does a second sign-up change the password of an account that still waits for its first link.
      if (error?.message.includes('Invalid login credentials')) throw new Error(FIRST_PASSWORD);
      return {
        message: 'Account created successfully! Please log in with your credentials.',
        user,
        session: null,
        needsVerification: true,
      };
    }, REGISTER_WORDS);
  }

  login(email: string, password: string): Promise<AuthResult> {
    return this.ask(async auth => {
      const { user, session } = dataOrThrow(
        await auth.signInWithPassword({ email: normal(email), password }),
      );
      if (!user) throw new Error('No user data returned from login');
      // Set at once, so that `isLoggedIn` is true by the time the caller has the result, whenever
      // the auth event arrives.
      this.currentUser = user;
      return { message: 'Login successful!', user, session };
    }, LOGIN_WORDS);
  }

  /** Signs out on this device. A service that can't be told in time must not keep anybody signed in here. */
  async logout(): Promise<AuthResult> {
    // Cleared before the service is asked, so the page counts as signed out even while the reply
    // is awaited.
    this.currentUser = null;
    try {
      // Without a client the optional call gives undefined, which `Promise.resolve` makes a
      // finished promise, and the logout succeeds.
      const signedOut = await withTimeout(
        5000,
        Promise.resolve(this.supabase?.auth.signOut({ scope: 'local' })),
      );
      if (signedOut?.error) throw signedOut.error;
      return { success: true, message: 'Logged out successfully' };
    } catch (error) {
      return failure(error);
    } finally {
      // Runs after success, refusal and timeout alike; otherwise a session left in storage could
      // sign the teacher in again at the next load.
      removeKey('localStorage', KEYS.hostedSession);
    }
  }

  getCurrentUser(): User | null {
    return this.currentUser;
  }

  /**
   * Reads memory only, so it is false until the client has reported a stored session.
   */
  isLoggedIn(): boolean {
    return this.currentUser !== null;
  }

  resendVerification(email: string): Promise<AuthResult> {
    return this.ask(async auth => {
      dataOrThrow(await auth.resend({ type: 'signup', email, options: { emailRedirectTo: SITE_URL } }));
      return { message: 'Verification email sent!' };
    });
  }

  resetPassword(email: string): Promise<AuthResult> {
    return this.ask(async auth => {
      dataOrThrow(await auth.resetPasswordForEmail(email, { redirectTo: SITE_URL }));
      return { message: 'Password reset email sent!' };
    });
  }

  /**
   * Leaves `currentUser` alone: the client reports the changed user to the listener set up in
   * `init`.
   */
  updateUserMetadata(metadata: Metadata): Promise<AuthResult> {
    return this.ask(async auth => {
      const { user } = dataOrThrow(await auth.updateUser({ data: metadata }));
      return { message: 'Profile updated successfully', user };
    });
  }

  getUserMetadata(): User['user_metadata'] | null {
    return this.currentUser?.user_metadata ?? null;
  }
}

/**
 * Importing this module already starts the connection, since the constructor calls `init`.
 */
export const supabaseAuth = new SupabaseAuth();
