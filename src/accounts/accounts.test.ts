/*
 * Drives the teacher's account screens in a browser page: signing in and out, registering, the
 * profile, the password and the links that come by mail. A test writes into the form fields, calls
 * the handler on `page` that the screen would call, then reads the message shown and what
 * `storage` and `localStorage` hold. The backend answers over `fetch`; requests below `/test/`
 * make it fail or switch its behaviour, so they have to be awaited before the action under test.
 * Faults, stored sessions and markup are reset before each test, because the tests share one page
 * and one browser storage.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import markup from '../pages/classroom/screens.html?markup&page=teacher-dashboard';
import { byId } from '../ui/elements';
import '../core';
import '../ui';
import '../navigation';
import '../pages/classroom/teacher-bundle';
import { delay } from '../core/delay';
import { KEYS, UNSENT_PREFIX } from '../core/device/storage-keys';
import { page, publish } from '../core/page';
import { storage } from '../core/store';
import type { Row } from '../domain/basics/wire';
import { forgetWaiting, keepLesson, toUnsent, waitingLessons } from '../lessons/unsent-lessons';
import { keptSession } from '../navigation/kept-session';
import { aLesson } from '../testing/records';
import { showScreen, until } from '../testing/screen';
import { askBeforeLeaving } from '../ui/ask-before-leaving';
import { supabaseAuth } from './supabase-auth';

// The home page would take the tests along.
publish({ goHome() {} });

/**
 * Resolves for an error status too, since `fetch` rejects for network failures but not for a 4xx
 * or 5xx. A setup request that was refused therefore shows up later, in the assertions.
 */
const send = (path: string, body: Row) =>
  fetch(path, {
    method: 'POST',
    body: JSON.stringify(body),
    headers: { 'Content-Type': 'application/json' },
  });

/**
 * `how` describes the reply that the named request gets, such as `{ status: 503 }`, or `{ as:
 * 'cut' }` for a connection that breaks off.
 */
const fail = (method: string, path: string, how: Row) => send('/test/fault', { method, path, ...how });
/**
 * A sign-in can be answered by two services. Breaking them separately lets a test check the
 * fallback from the one to the other, or close both.
 */
const signInAt = {
  hosted: (how: Row) => fail('POST', '/auth/v1/token?grant_type=password', how),
  platform: (how: Row) => fail('POST', '/api/auth/login', how),
};

/**
 * Keeps addresses apart when two accounts are made within the same millisecond, where `Date.now()`
 * alone would give the same one twice.
 */
let made = 0;
/**
 * The spaces at both ends matter: accounts are created with exactly this string, so a login form
 * that trimmed the password would be refused.
 */
const password = ' my Secret ';

/** A new account at the hosted service; its address is confirmed by the link of the mail. */
async function newAccount({ confirmed = true } = {}): Promise<string> {
  // Signs up by a direct request and not through the form, so the page under test stays as it was.
  const email = `t${Date.now()}-${++made}@school.ph`;
  const profile = {
    firstName: 'Ana',
    lastName: 'Cruz',
    fullName: 'Ana Cruz',
    school: 'Rizal',
    schoolType: 'Public',
  };
  await send('/auth/v1/signup', { email, password, data: profile });
  if (confirmed) {
    const mails = new DOMParser().parseFromString(await (await fetch('/mailbox')).text(), 'text/html');
    // The mailbox may hold mails for other accounts as well; the unique address picks out the
    // right one.
    const mail = [...mails.querySelectorAll('article')].find(({ textContent }) =>
      textContent.includes(email),
    )!;
    await fetch(mail.querySelector('a')!.getAttribute('href')!);
  }
  return email;
}

/**
 * Sets the property without firing `input` events, and leaves `defaultValue` alone. The register
 * card takes a login address that differs from its default for a typed one.
 */
const fields = (values: Record<string, string>) => {
  for (const [id, value] of Object.entries(values)) (byId(id) as HTMLInputElement).value = value;
};
/**
 * Waits until the element has text, since messages can appear after the handler has returned, and
 * folds runs of white space into one space. An empty text counts as not there yet, so a test that
 * expects no message has to read `textContent` itself.
 */
const words = (id: string) => until(() => byId(id).textContent.replace(/\s+/g, ' ').trim());

/**
 * Returns normally after a refused sign-in as well; callers learn the outcome from
 * `storage.currentTeacher` or the error text.
 */
async function signIn(email: string, secret = password): Promise<void> {
  fields({ 'teacher-username': email, 'teacher-password': secret });
  await page.teacherLogin();
}

// The order counts. Faults go first, so that none left by the last test meets the logout; storage
// is cleared after the logout, which also removes anything that it wrote.
beforeEach(async () => {
  await send('/test/usual', {});
  await page.supabaseAuth.logout();
  localStorage.clear();
  sessionStorage.clear();
  storage.currentTeacher = null;
  showScreen(markup);
});

describe('signing in', () => {
  it('finds the same teacher again, however the address is typed', async () => {
    const email = await newAccount();
    await signIn(email);
    const { id } = storage.currentTeacher!;
    expect(storage.currentTeacher).toMatchObject({ email, name: 'Ana Cruz', school: 'Rizal' });
    // Upper case and outer spaces must lead to the same row. The id is compared because a second
    // row made for the other spelling could carry the same name.
    await signIn(` ${email.toUpperCase()} `);
    expect(storage.currentTeacher!.id).toBe(id);
  });

  it('sends at once what waits for the teacher', async () => {
    const email = await newAccount();
    await signIn(email);
    const lesson = aLesson({ id: 1, title: 'Waits', code: `W${Date.now() % 99999}` });
    // `TypeError: Failed to fetch` is what a browser throws when the network is gone, so the
    // lesson is kept as one that could not be sent.
    keepLesson(toUnsent(lesson, true), new TypeError('Failed to fetch'));
    storage.currentTeacher = null;
    await signIn(email);
    // The sending goes on in the background after the sign-in. Asking for the lessons before the
    // kept copy has gone would race with it.
    await until(() => !localStorage.getItem(`${UNSENT_PREFIX}lesson_${email}_${lesson.code}`));
    expect((await page.apiClient.getLessons()).lessons).toMatchObject([{ title: 'Waits' }]);
  });

  it('covers the dashboard no longer than 10 s while a big school’s results are on their way', async () => {
    const email = await newAccount();
    // A promise that never settles keeps the loading under way for as long as the test looks.
    const load = vi.spyOn(page, 'loadAllData').mockReturnValue(new Promise(() => {}));
    // Not awaited, because the overlay has to be observed while the sign-in is still running.
    void signIn(email);
    await until(() => load.mock.calls.length);
    const isCovered = () => byId('loading-overlay').classList.contains('active');
    expect(isCovered()).toBe(true);
    // Two seconds of slack above the limit of 10 s, so that a slow machine doesn't fail the test.
    await until(() => !isCovered(), 12_000);
    page.dashboardSync.stop();
    load.mockRestore();
  });

  it('frees the button and says so when the sign-in itself breaks', async () => {
    // Rejects one call and then falls through to the genuine method, so later sign-ins are not
    // affected.
    vi.spyOn(supabaseAuth, 'login').mockRejectedValueOnce(new Error());
    await signIn('ana@school.ph');
    expect(await words('teacher-login-error')).toContain('An unexpected error occurred. Please try again.');
    // `:enabled` matches no disabled button, so a form left locked after the error would give null
    // here.
    expect(byId('teacher-login-form').querySelector('[type=submit]:enabled')).not.toBeNull();
  });

  it('says what is wrong and what to do', async () => {
    await signIn(await newAccount(), 'not my secret');
    expect(await words('teacher-login-error')).toContain('Invalid Login Credentials');
    expect(byId('teacher-login-error').querySelector('[data-action=showTeacherRegister]')).not.toBeNull();

    // The password is right this time, so the refusal comes from the unconfirmed address alone.
    // The fallback must not let her in either, and the password stays in the field, spaces
    // included, for the next try.
    await signIn(await newAccount({ confirmed: false }));
    expect(await words('teacher-login-error')).toContain('Check your inbox for the verification link.');
    expect(storage.currentTeacher).toBeNull();
    expect((byId('teacher-password') as HTMLInputElement).value).toBe(password);
  });

  it('leaves the keyboard on the button that was pressed', async () => {
    const button = document.querySelector<HTMLButtonElement>('#teacher-login-form [type=submit]')!;
    // An element on a hidden page can't take the focus, so the page is shown before the button is
    // focused.
    page.showPage('teacher-login-page');
    button.focus();
    await signIn('nobody@school.ph');
    expect(document.activeElement).toBe(button);
  });

  // The third row proves that a server's message is shown as text: inserted as markup, `<img
  // src=x> wait` would leave just `wait` in `textContent`. The fourth shares its status 429, but
  // its wording is replaced by advice.
  it.each([
    [{ as: 'html' }, 'The service is not answering properly. Please try again in a few minutes.'],
    [{ status: 500 }, 'The service is not answering properly. Please try again in a few minutes.'],
    [{ status: 429, json: { msg: '<img src=x> wait' } }, '<img src=x> wait'],
    [
      { status: 429, json: { msg: 'Request rate limit reached' } },
      'Too many people at your school are doing this at once. Please try again in five minutes.',
    ],
  ])('puts %j at the hosted service into words', async (how, text) => {
    await signInAt.hosted(how);
    // With the platform closed too, the fallback can't sign her in and hide the message. The
    // account can still be made afterwards, because signing up uses another path than the two that
    // fail.
    await signInAt.platform({ status: 503 });
    await signIn(await newAccount());
    expect(await words('teacher-login-error')).toBe(text);
  });

  it('falls back on the platform while the hosted service is away', async () => {
    const email = await newAccount();
    await signIn(email);
    const { id } = storage.currentTeacher!;
    // Without this logout the earlier hosted session would still be there, and the test would not
    // show that the platform alone can sign her in.
    await page.supabaseAuth.logout();
    await signInAt.hosted({ as: 'cut' });
    await signIn(email);
    expect(storage.currentTeacher).toMatchObject({ id, email });
    expect(JSON.parse(localStorage.getItem(KEYS.currentTeacher)!)).toMatchObject({ id });
  });

  // The platform's row has the address in capitals, while `storage` must end up with the
  // lower-case spelling. Code that compares or builds storage keys from the address relies on one
  // spelling.
  it('knows a teacher by the same address, however the platform’s row spells it', async () => {
    const email = await newAccount();
    await signInAt.hosted({ as: 'cut' });
    const teacher = { id: 1, email: email.toUpperCase(), name: 'Ana Cruz' };
    await signInAt.platform({ status: 200, json: { success: true, teacher } });
    await signIn(email);
    expect(storage.currentTeacher).toMatchObject({ id: 1, email });
  });
});

describe('the teacher’s id', () => {
  const lookup = (email: string) => `/api/teachers?email=${encodeURIComponent(email)}`;

  it('survives a lost reply', async () => {
    const email = await newAccount();
    // The lookup of the row breaks off once the hosted sign-in has succeeded. She must still get
    // her lasting id and not a temporary one.
    await fail('GET', lookup(email), { as: 'cut' });
    await signIn(email);
    expect(storage.currentTeacher!.isTemporary).toBeUndefined();
  });

  it('replaces a temporary one before anything is saved', async () => {
    const email = await newAccount();
    // Fifty failures outlast the repeated attempts of one sign-in, which a single failure would
    // not, as the test above shows.
    await fail('GET', lookup(email), { status: 503, times: 50 });
    await signIn(email);
    const temporary = storage.currentTeacher!.id;
    expect(storage.currentTeacher).toMatchObject({ isTemporary: true, name: 'Ana Cruz' });
    // A student saved now would belong to an id that the platform doesn't know, so the call has to
    // reject.
    await expect(page.apiClient.addStudent(`early${made}`, 'Juan')).rejects.toThrow('can’t be reached yet');

    await send('/test/usual', {});
    // The lesson deliberately carries the outdated temporary id. `createLesson` must obtain the
    // lasting one first and put it in, or the lesson would not be found under `teacher.id` below.
    const lesson = { title: 'Atoms', classroom_code: `A${Date.now() % 99999}`, teacher_id: temporary };
    await page.apiClient.createLesson(lesson);
    // `request` takes the path without its prefix: `slice(5)` turns `/api/teachers?email=…` into
    // `teachers?email=…`.
    const { teacher } = await page.apiClient.request(lookup(email).slice(5));
    expect(storage.currentTeacher!.id).toBe(teacher.id);
    expect(teacher.supabase_id).toBe(page.supabaseAuth.getCurrentUser()!.id);

    // The dashboard's next load must not take her for another teacher, and end what she is reading.
    await fail('GET', `/api/lessons?teacher_id=${teacher.id}`, { delay: 300 });
    // Left running on purpose. The reply takes 300 ms and the reload starts after 100 ms, so about
    // 200 ms remain in which a supposed change of teacher would abort this read.
    const reading = page.apiClient.getLessons();
    await delay(100);
    await page.loadAllData(true);
    expect((await reading).lessons).toMatchObject([{ title: 'Atoms' }]);
  });
});

describe('signing out', () => {
  it('asks before it loses what is not saved', async () => {
    await signIn(await newAccount());
    let isSaved = false;
    // The callback is asked anew at every sign-out and reads `isSaved` at that moment. That is why
    // the last line of the test sets it to true: later sign-outs are then not held up by this
    // question.
    askBeforeLeaving(() => !isSaved);
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    await page.teacherLogout();
    expect(storage.currentTeacher).not.toBeNull();
    asked.mockReturnValue(true);
    await page.teacherLogout();
    // Two calls show that the refusal the first time was not remembered as an answer.
    expect([storage.currentTeacher, asked.mock.calls.length]).toEqual([null, 2]);
    asked.mockRestore();
    isSaved = true;
  });

  it('says that a lesson of hers still waits on this device', async () => {
    await signIn(await newAccount());
    keepLesson(toUnsent(aLesson({ title: 'Atoms' }), true), new TypeError('Failed to fetch'));
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    await page.teacherLogout();
    expect(asked.mock.lastCall?.[0]).toContain('has not reached the platform yet');
    expect(storage.currentTeacher).not.toBeNull();
    // Once nothing waits any more, the second sign-out goes through without asking, so the count
    // stays at 1 although `confirm` would still answer no.
    forgetWaiting(waitingLessons()[0]);
    await page.teacherLogout();
    expect([storage.currentTeacher, asked.mock.calls.length]).toEqual([null, 1]);
    asked.mockRestore();
  });

  it('leaves nothing for the next person, even when the service can’t be told', async () => {
    await signIn(await newAccount());
    await page.apiClient.addStudent(`s${Date.now()}`, 'Juan Dela Cruz');
    // Reloads until the new student has arrived, so that the later check for an empty list has
    // something to lose.
    await until(async () => {
      await page.loadAllData(true);
      return storage.students.length === 1;
    });

    await fail('POST', '/auth/v1/logout', { as: 'cut' });
    sessionStorage.setItem(KEYS.adminToken, 'of the console in this tab');
    await page.teacherLogout();
    expect(sessionStorage.getItem(KEYS.adminToken)).toBeNull();
    // Just the two marks of the sign-out may remain. Any new key that is written for a teacher has
    // to be removed on sign-out, or this comparison fails.
    expect(Object.keys(localStorage).sort()).toEqual([KEYS.loggedOut, KEYS.signedOutAt]);
    expect(storage).toMatchObject({ currentTeacher: null, students: [] });

    // The next teacher's own list can't be loaded, so the empty result must come from the clearing
    // and not from a fresh reply that covered up old students.
    await fail('GET', '/api/students?teacher_id', { status: 503 });
    await signIn(await newAccount());
    expect(storage.students).toEqual([]);
  });

  it('leaves another teacher of the same browser signed in', async () => {
    await signIn(await newAccount());
    const ana = storage.currentTeacher!;
    await signIn(await newAccount());
    const { email } = storage.currentTeacher!;
    // As in Ana's own tab.
    storage.currentTeacher = ana;
    // The browser's stored sessions now belong to the second teacher. Signing Ana out may end what
    // this tab holds, but must leave those entries alone.
    await page.teacherLogout();
    expect(storage.currentTeacher).toBeNull();
    expect(localStorage.getItem(KEYS.teacherSession)).toContain(email);
    expect(localStorage.getItem(KEYS.hostedSession)).toContain(email);
    expect(keptSession()?.currentTeacher, 'in this tab').toBeNull();
    // `sessionStorage` belongs to one tab, so emptying it makes `keptSession` answer as it would
    // in a newly opened tab.
    sessionStorage.clear();
    expect(keptSession()?.currentTeacher?.email, 'in a new tab').toBe(email);
  });

  it('takes over no attempt that runs in another tab', async () => {
    await signIn(await newAccount());
    const currentSession = { student: { lrn: '1' }, lesson: { code: 'ATOMS' }, assessmentStarted: true };
    // A student's attempt, with no teacher in it, sits in the shared `localStorage`. This tab must
    // not resume it after the sign-out, nor delete it, since the other tab may still need it.
    const attempt = JSON.stringify({ currentSession, currentTeacher: null, timestamp: Date.now() });
    localStorage.setItem(KEYS.backup, attempt);
    await page.teacherLogout();
    expect(keptSession(), 'in this tab').toBeNull();
    expect(localStorage.getItem(KEYS.backup)).toBe(attempt);
  });

  it('reaches the other tabs without the hosted service, and a student’s logout doesn’t', async () => {
    await signIn(await newAccount());
    localStorage.removeItem(KEYS.teacherSession);
    localStorage.setItem(KEYS.loggedOut, 'true');
    // Browsers send `storage` events to the other tabs and not to the one that wrote, so the event
    // is dispatched by hand.
    dispatchEvent(new StorageEvent('storage', { key: KEYS.loggedOut }));
    expect(storage.currentTeacher).not.toBeNull();
    // The value maps addresses to numbers, and the entry that changed tells who signed out. For
    // Ben it goes from 1 to 2, which leaves her signed in; for her own address Ben stays at 1 and
    // a new entry with 2 appears, which signs her out.
    const signOut = (email: string) =>
      dispatchEvent(
        new StorageEvent('storage', {
          key: KEYS.signedOutAt,
          oldValue: '{"ben@school.ph":1}',
          newValue: JSON.stringify({ 'ben@school.ph': 1, [email]: 2 }),
        }),
      );
    signOut('ben@school.ph');
    expect(storage.currentTeacher).not.toBeNull();
    signOut(storage.currentTeacher!.email);
    expect(storage.currentTeacher).toBeNull();
  });
});

describe('registering', () => {
  // Keys are element ids, ready for `fields`. The initial is a bare lower-case `p`, which the name
  // must turn into `P.`.
  const form = (email: string) => ({
    'register-email': email,
    'register-firstname': 'Jose',
    'register-mi': 'p',
    'register-lastname': 'Rizal',
    'register-school': 'Calamba',
    'register-school-type': 'Private',
    'register-password': password,
    'register-confirm-password': password,
  });

  it('goes straight to the dashboard where no confirmation is asked for', async () => {
    await send('/test/switches', { confirmation: false });
    fields(form(`jose${Date.now()}@school.ph`));
    await page.teacherRegister();
    expect(document.querySelector('.page.active')!.id).toBe('teacher-dashboard-page');
    expect(storage.currentTeacher).toMatchObject({
      name: 'Jose P. Rizal',
      school: 'Calamba',
      schoolType: 'Private',
    });
  });

  it('begins with what was typed into the login, and not with the last teacher’s address', async () => {
    const startsWith = () => {
      page.showTeacherRegister();
      return (byId('register-email') as HTMLInputElement).value;
    };
    const email = `ben${Date.now()}@school.ph`;
    fields({ 'teacher-username': ` ${email}` });
    expect(startsWith()).toBe(email);
    fields(form(email));
    await page.teacherRegister();
    // Registering leads back to the login with the new address filled in. That address was put
    // there and not typed, so opening the register card again must start empty.
    await until(() => !byId('teacher-login-note').hidden);
    expect((byId('teacher-username') as HTMLInputElement).value).toBe(email);
    expect(startsWith()).toBe('');
  });

  // Signing up again for an unconfirmed address doesn't replace its password. Without this message
  // she would confirm the address and then fail with the second password.
  it('says that the first password counts while the address waits for its link', async () => {
    const other = 'another secret';
    fields({
      ...form(await newAccount({ confirmed: false })),
      'register-password': other,
      'register-confirm-password': other,
    });
    await page.teacherRegister();
    expect(await words('teacher-register-error')).toContain('its first password still counts');
    expect(byId('teacher-register-success').hidden).toBe(true);
  });

  // An existing account can show itself in two ways: by an error, or by a successful reply whose
  // `identities` list is empty. The second must not pass for a new registration, so it is tried
  // with an address that is really new.
  it.each([
    ['says so', undefined],
    ['hides it', { status: 200, json: { id: 'u1', email: 'ana@school.ph', identities: [] } }],
  ])('keeps the form when the address has an account and the service %s', async (_, how) => {
    if (how) await fail('POST', '/auth/v1/signup', how);
    fields(form(how ? `new${Date.now()}@school.ph` : await newAccount()));
    await page.teacherRegister();
    expect(await words('teacher-register-error')).toBe(
      'This email is already registered. Please login instead.',
    );
    expect((byId('register-school') as HTMLInputElement).value).toBe('Calamba');
  });
});

describe('the profile', () => {
  // The spaces around `Cruz` must be gone from the stored name, `Anna Cruz`.
  const edited = { 'edit-first-name': 'Anna', 'edit-last-name': ' Cruz ', 'edit-school': 'Mabini' };

  it('changes nowhere until the hosted service agrees, and is new at the next sign-in', async () => {
    const email = await newAccount();
    await signIn(email);
    page.showEditAccountModal();
    fields(edited);
    // The hosted service is asked first. While it fails, the local teacher keeps the old name.
    await fail('PUT', '/auth/v1/user', { as: 'cut' });
    await page.updateAccountInfo();
    expect(await words('general-error')).toContain(
      'Failed to update account information: The service is not',
    );
    expect(storage.currentTeacher!.name).toBe('Ana Cruz');

    // Here the platform refuses the change, yet it counts as made: the hosted profile has it, and
    // the next sign-in brings it back.
    await fail('PATCH', '/api/teachers', { status: 503 });
    await page.updateAccountInfo();
    expect(storage.currentTeacher).toMatchObject({ name: 'Anna Cruz', school: 'Mabini' });
    await signIn(email);
    expect(storage.currentTeacher).toMatchObject({ name: 'Anna Cruz', school: 'Mabini' });
  });

  it('is said to wait for the service when that can’t be reached, not for a new sign-in', async () => {
    await signIn(await newAccount());
    // With the hosted session gone, asking her to log in again would seem natural, but while the
    // service is away that could not work.
    localStorage.removeItem(KEYS.hostedSession);
    await send('/test/switches', { hostedAway: true });
    page.showEditAccountModal();
    fields(edited);
    await page.updateAccountInfo();
    expect(await words('general-error')).toContain('The sign-in service can’t be reached right now.');
  });

  it('keeps the point after the middle initial', async () => {
    await signIn(await newAccount());
    page.showEditAccountModal();
    fields({ 'edit-first-name': 'Niña', 'edit-middle-initial': 'D', 'edit-last-name': 'Santos' });
    await page.updateAccountInfo();
    expect(storage.currentTeacher!.name).toBe('Niña D. Santos');
  });

  it('keeps what was corrected on another device meanwhile', async () => {
    const email = await newAccount();
    await signIn(email);
    const before = { ...storage.currentTeacher! };
    page.showEditAccountModal();
    fields({ 'edit-school': 'Mabini' });
    await page.updateAccountInfo();
    // Puts the old values back into the same object, so this device seems not to have heard of the
    // new school. The form then opens with `Rizal`; as that field isn't edited, saving the last
    // name must not write it over `Mabini`.
    Object.assign(storage.currentTeacher!, before);
    page.showEditAccountModal();
    fields({ 'edit-last-name': 'Santos' });
    await page.updateAccountInfo();
    expect(storage.currentTeacher).toMatchObject({ lastName: 'Santos', school: 'Mabini' });
    await signIn(email);
    expect(storage.currentTeacher).toMatchObject({ lastName: 'Santos', school: 'Mabini' });
  });

  it('asks for a new sign-in once another device has changed the password', async () => {
    const email = await newAccount();
    await signIn(email);
    // A second session for the same account plays the other device; its token changes the password
    // while the page keeps its earlier session.
    const other = await (await send('/auth/v1/token?grant_type=password', { email, password })).json();
    await fetch('/auth/v1/user', {
      method: 'PUT',
      headers: { Authorization: `Bearer ${other.access_token}` },
      body: JSON.stringify({ password: 'next secret' }),
    });
    page.showEditAccountModal();
    fields(edited);
    await page.updateAccountInfo();
    expect(await words('general-error')).toContain('Please log out and log in again.');
  });

  it('is never written into another teacher’s account', async () => {
    await signIn(await newAccount());
    // The teacher on screen and the owner of the hosted session now differ, and the update must
    // stop instead of writing to the session's account.
    storage.currentTeacher!.email = 'someone.else@school.ph';
    page.showEditAccountModal();
    fields(edited);
    await page.updateAccountInfo();
    expect(await words('general-error')).toContain('Please log out and log in again.');
  });
});

describe('changing the password', () => {
  const change = async (current: string) => {
    page.showChangePasswordModal();
    fields({
      'change-current-password': current,
      'change-new-password': 'next secret',
      'change-confirm-password': 'next secret',
    });
    await page.changePassword();
  };

  it('tells a wrong password from a service in trouble', async () => {
    await signIn(await newAccount());
    await change('wrong');
    expect(await words('change-password-error')).toBe('Current password is incorrect');
    // The current password is checked by a sign-in at the hosted service, so a fault there reaches
    // this dialog and must not read as a wrong password.
    await signInAt.hosted({ status: 503 });
    await change(password);
    expect(await words('change-password-error')).toContain('Failed to change password: The service is not');
  });

  it('is done when only the reply to the first press was lost', async () => {
    await signIn(await newAccount());
    await change(password);
    // The password is already `next secret`, so the old one no longer fits as the current one.
    // Since the wanted password is in force, the repeated press must end without an error.
    await change(password);
    expect(byId('change-password-error').textContent).toBe('');
  });
});

it('a reply that comes late closes no dialog that was opened meanwhile', async () => {
  const isOpen = (id: string) => byId(id).classList.contains('active');
  await signIn(await newAccount());
  page.showEditAccountModal();
  // Started but not awaited, so the dialog can be swapped before the reply arrives; its success
  // may close just the dialog it came from.
  const saving = page.updateAccountInfo();
  page.closeModal();
  page.showChangePasswordModal();
  await saving;
  expect(isOpen('change-password-modal')).toBe(true);
  fields({
    'change-current-password': password,
    'change-new-password': 'next secret',
    'change-confirm-password': 'next secret',
  });
  const changing = page.changePassword();
  page.closeModal();
  page.showEditAccountModal();
  await changing;
  expect(isOpen('edit-account-modal')).toBe(true);

  const sending = vi.spyOn(supabaseAuth, 'resetPassword').mockResolvedValue({ success: true });
  // After a successful sending the dialog closes by a timer. The first timer must not close the
  // dialog that was reopened meanwhile, while the second, started from that one, must.
  vi.useFakeTimers();
  page.showForgotPassword();
  await page.sendPasswordReset();
  page.closeModal();
  page.showForgotPassword();
  vi.advanceTimersByTime(5000);
  // Noted here and checked at the end, so that a failure can't leave the fake timers or the spy in
  // place.
  const stayedOpen = isOpen('forgot-password-modal');
  await page.sendPasswordReset();
  vi.advanceTimersByTime(5000);
  vi.useRealTimers();
  sending.mockRestore();
  expect([stayedOpen, isOpen('forgot-password-modal')]).toEqual([true, false]);
});

it('a link is sent to the address that was typed or tried, and not to one that the browser has filled in', async () => {
  const email = 'ana@school.ph';
  const addresses = () => {
    page.showForgotPassword();
    page.showResendVerification();
    return ['reset-email', 'resend-email'].map(id => (byId(id) as HTMLInputElement).value);
  };
  fields({ 'teacher-username': email });
  expect(addresses()).toEqual([email, email]);
  // A script can't make the browser fill in a field, so the field is made to claim that it matches
  // the autofill selector.
  vi.spyOn(byId('teacher-username'), 'matches').mockImplementation(selector => selector.includes('autofill'));
  expect(addresses()).toEqual(['', '']);
  // After a sign-in attempt the address counts as hers, even though the field still reports being
  // filled in by the browser.
  await signIn(email);
  await until(() => byId('teacher-login-error').matches('.show'));
  expect(addresses()).toEqual([email, email]);
});

describe('the link of an e-mail', () => {
  it('leaves the address and is shown as text', async () => {
    history.replaceState(null, '', '#error=access_denied');
    // The description decodes to `<b>Too late</b>`, with `+` as a space. Finding the tags in
    // `textContent` shows that they were not taken for markup.
    window.__ovrLink = '#error=access_denied&error_description=%3Cb%3EToo+late%3C%2Fb%3E';
    page.openEmailLink();
    expect(document.querySelector('.banner')!.textContent).toContain('<b>Too late</b>');
    expect(await words('teacher-login-note')).toContain('Try to log in');
    expect(location.hash + (window.__ovrLink ?? '')).toBe('');
    expect(document.querySelector('.page.active')!.id).toBe('teacher-login-page');
  });

  it('still sets a new password after a reload, until the dialog is closed', async () => {
    // The token has three parts parted by dots, and the middle one is JSON in base64; the owner's
    // address is read from there.
    const owner = btoa(JSON.stringify({ email: 'ana@school.ph' }));
    window.__ovrLink = `#access_token=a.${owner}.c&refresh_token=d&type=recovery`;
    page.openEmailLink();
    (byId('update-password-owner') as HTMLInputElement).value = '';
    // The first call has used up the link, so this one acts like a reload and must refill the
    // emptied field from what `sessionStorage` kept.
    page.openEmailLink();
    expect((byId('update-password-owner') as HTMLInputElement).value).toBe('ana@school.ph');
    expect(byId('update-password-owner').checkVisibility()).toBe(true);
    page.closeUpdatePasswordModal();
    expect(sessionStorage.getItem(KEYS.passwordReset)).toBeNull();
  });

  it('that no longer holds can’t set a password', async () => {
    page.showUpdatePasswordModal({ access_token: 'a.b.c', refresh_token: 'd' });
    fields({ 'new-password': 'next secret', 'confirm-new-password': 'next secret' });
    await page.updatePassword();
    expect(await words('update-password-error')).toContain('This link no longer works.');
    expect(byId('update-password-success').hidden).toBe(true);
  });
});

describe('the link between an account and the teacher’s row', () => {
  it('is made once, checked, and replaced by a temporary teacher when the platform is away', async () => {
    const email = await newAccount();
    const user = { email, id: 'u1', user_metadata: { fullName: 'Ana Cruz' } };
    const service = page.supabaseD1Sync;
    expect(await service.validateTeacherIntegrity(email)).toMatchObject({
      valid: false,
      issues: ['Supabase profile not linked to D1'],
    });
    const { id } = await service.authenticateTeacherWithSync(user);
    // A repeated call finds the row of the first by its link and returns the same id, so signing
    // in again creates no second teacher.
    expect(await service.authenticateTeacherWithSync(user)).toMatchObject({ id, syncStatus: 'synced' });
    expect(await service.validateTeacherIntegrity(email)).toMatchObject({ valid: true, d1_synced: true });
    expect(await service.syncTeacherData(email)).toBe(true);

    await fail('GET', '/api/teachers?id', { status: 503 });
    expect(await service.authenticateTeacherWithSync(user)).toMatchObject({
      isTemporary: true,
      name: 'Ana Cruz',
    });
  });
});

// Last, since the client goes on renewing for half a minute, and keeps whoever signs in next waiting.
it('a change of the profile waits no minute for a sign-in that can’t be renewed', async () => {
  await signIn(await newAccount());
  const session = JSON.parse(localStorage.getItem(KEYS.hostedSession)!);
  // `expires_at` counts seconds since 1970, so 1 is long past and the session must be renewed
  // before use, which the switch below prevents.
  localStorage.setItem(KEYS.hostedSession, JSON.stringify({ ...session, expires_at: 1 }));
  await send('/test/switches', { hostedAway: true });
  page.showEditAccountModal();
  await page.updateAccountInfo();
  expect(await words('general-error')).toContain('The sign-in service can’t be reached right now.');
}, 40_000);
