/*
 * Tests the student's lesson page through the published page operations and the buttons on screen,
 * with a fake in place of the YouTube player. open() sets up a session with the wanted lesson
 * fields and loads the page; the tests then press buttons, move a fake clock or fire events, and
 * read the document and currentSession. Document, storage, session and window.YT are shared by the
 * tests, so beforeEach resets them each time.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import markup from '../../pages/classroom/screens.html?markup';
import { isVisible } from '../../testing/screen';
import { byId } from '../../ui/elements';
import '../../core';
import '../../navigation';
import '../../pages/classroom/student-bundle';
import './video';
import { page } from '../../core/page';
import { currentSession, emptySession, replaceSession } from '../../core/session/session';
import type { Lesson } from '../../domain/lessons/lesson';
import { aLesson } from '../../testing/records';
import { showScreen, until } from '../../testing/screen';

/**
 * Takes the first button in document order whose text contains the name, hidden ones included, and
 * throws when there is none.
 */
const press = (name: string) =>
  [...document.querySelectorAll('button')].find(button => button.textContent?.includes(name))!.click();

/** Stands in for the player of the video service. */
class Player {
  /**
   * Players are kept in the order they were made, so a test can reach the first as made[0] and the
   * one after a change of video as made[1].
   */
  static made: Player[] = [];
  /**
   * The playback position in seconds, shared by all fake players; a test sets it and then lets the
   * clock run.
   */
  static time = 0;
  destroyed = false;
  constructor(
    public placeholder: string,
    public options: {
      videoId: string;
      events: { onReady(event: unknown): void; onStateChange(event: { data: number }): void };
    },
  ) {
    Player.made.push(this);
    // Ready is reported in a microtask, after the constructor has returned. A test can thus change
    // the session between the making of a player and its readiness, and let the report through
    // with await Promise.resolve().
    queueMicrotask(() => options.events.onReady({ target: this }));
  }
  getCurrentTime = () => Player.time;
  /**
   * 213.04 seconds are shown as 3:33, since 3 × 60 + 33 = 213 and the fraction is dropped.
   */
  getDuration = () => 213.04;
  destroy = () => {
    this.destroyed = true;
  };
}

const youTube = (title: string, url: string) => ({ title, source: 'youtube', url, embedUrl: '' });

/**
 * The given fields are spread last and override the defaults, so each test names only what matters
 * to it.
 */
function open(fields: Partial<Lesson>): void {
  replaceSession({
    ...emptySession(),
    student: { lrn: '123', name: 'Juan' },
    lesson: aLesson({ id: 7, title: 'Verbs', code: 'VERBS1', quizTimer: 0, ...fields }),
  });
  page.loadLessonPage();
}

beforeEach(() => {
  vi.restoreAllMocks();
  page.clearStudentSession(false);
  localStorage.clear();
  sessionStorage.clear();
  showScreen(markup);
  Player.made = [];
  Player.time = 0;
  // With YT already there a player is made during open() itself. Tests about the loading of the
  // script set it to undefined first.
  window.YT = { Player } as unknown as Window['YT'];
});

describe('videos', () => {
  const videos = [
    youTube('Action words', 'https://youtu.be/aaaaaaaaaaa?t=3'),
    { title: '', source: 'googledrive', url: 'https://drive.google.com/file/d/1/preview' },
  ];

  it('play one after the other, with the next step always there', () => {
    // Lesson files made elsewhere may name no source; the editor shows those as YouTube too.
    open({ videos: [{ ...videos[0], source: undefined }, videos[1]] });
    // The id is the path of the short link, without the ?t=3 behind it.
    expect(Player.made[0]?.options.videoId).toBe('aaaaaaaaaaa');
    expect(isVisible('video-take-assessment-btn')).toBe(true);
    expect(byId('video-carousel-controls').textContent).toContain('Action words');

    const next = document.querySelector<HTMLButtonElement>('#video-carousel-controls [aria-label="Next"]')!;
    next.focus();
    press('Next');
    expect(Player.made[0].destroyed).toBe(true);
    // At the last video the button is marked with aria-disabled only. A truly disabled button
    // could not keep the focus, and a keyboard user would lose the place.
    expect(next.matches('[aria-disabled="true"]:enabled:focus')).toBe(true);
    expect(byId('video-container').querySelector('iframe')!.src).toBe(videos[1].url);
    // The second video has an empty title, so "Video 2" stands in for it, followed by the position
    // "Video 2 of 2".
    expect(byId('video-carousel-controls').textContent).toMatch(/Video 2\s*Video 2 of 2/);
    // Called directly, past the button: with two videos the index must stay at 1, the last one.
    page.nextVideo();
    expect(currentSession.currentVideoIndex).toBe(1);
  });

  it('show how far a video is, and count it as watched near its end', async () => {
    vi.useFakeTimers();
    open({ videos });
    // Lets the queued ready report run before the clock moves; the time display depends on it.
    await Promise.resolve();
    Player.time = 75.6;
    vi.advanceTimersByTime(1000);
    // 75.6 seconds are one minute and 15 whole seconds. That is about a third of the video, so it
    // does not count as watched yet.
    expect(byId('video-time').textContent).toBe('1:15 / 3:33');
    expect(currentSession.videoCompleted).toBe(false);
    // 212 of 213.04 seconds is over 99 percent; the next second of the clock must count the video
    // as watched, without an ended event from the player.
    Player.time = 212;
    vi.advanceTimersByTime(1000);
    vi.useRealTimers();
    expect([currentSession.videoCompleted, byId('lesson-status').textContent]).toEqual([
      true,
      'Video Complete!',
    ]);
    // Completion must not add a second button beside the one that has stood there since the lesson
    // opened.
    expect(document.querySelectorAll('#video-take-assessment-btn')).toHaveLength(1);

    const said = () => ['lesson-status', 'video-time'].map(id => byId(id).textContent);
    // The second video is a Drive frame, so status, time and progress bar of the first must all be
    // cleared.
    press('Next');
    expect([...said(), byId('video-progress-fill').style.width]).toEqual([
      'Watching Video...',
      '0:00 / 0:00',
      '',
    ]);
    press('Previous');
    currentSession.assessmentStarted = true;
    // Going back made a second player, hence made[1]. Data 0 is the YouTube player's state for an
    // ended video; once the assessment has started it must not change the status.
    Player.made[1].options.events.onStateChange({ data: 0 });
    expect(said()[0], 'a player that was stopped for the questions').toBe('Watching Video...');
  });

  it('without a link, or of an unknown service, leave no other video under their name', () => {
    const drive = {
      title: '',
      source: 'googledrive',
      url: 'https://drive.google.com/open?id=A1&usp=drive_copy',
    };
    // The first and third are Drive links that have to be turned into the preview form, the second
    // has no link, and the fourth names onedrive with a Drive address. Working and failing videos
    // alternate, so a frame or a trouble notice left over from the one before would show.
    open({ videos: [drive, youTube('Verbs', ''), drive, { ...drive, source: 'onedrive' }] });
    const frame = () => byId('video-container').querySelector('iframe')?.src;
    // Each round checks one video and moves on: the first has a frame, the second has none and
    // shows the trouble notice. After the loop the third is on screen, and one more press leads to
    // the fourth.
    for (const shown of ['https://drive.google.com/file/d/A1/preview', undefined]) {
      expect(frame()).toBe(shown);
      expect(isVisible('video-trouble')).toBe(!shown);
      press('Next');
    }
    press('Next');
    expect([frame(), isVisible('video-trouble')]).toEqual([undefined, true]);
  });

  it('of a drive count as watched after a minute, unless the questions are on screen by then', () => {
    vi.useFakeTimers();
    // Only the Drive video is left in the list. No player events come from its frame, so elapsed
    // time is what counts.
    open({ videos: videos.slice(1) });
    vi.advanceTimersByTime(60_000);
    expect(currentSession.videoCompleted).toBe(true);

    // The lesson ends after 30 seconds, halfway through the minute that follows. With the
    // questions on screen, the minute's end must neither count the video nor put up the notice of
    // an expired lesson.
    open({ videos: videos.slice(1), endDate: new Date(Date.now() + 30_000).toISOString() });
    currentSession.assessmentStarted = true;
    vi.advanceTimersByTime(60_000);
    vi.useRealTimers();
    expect(currentSession.videoCompleted).toBe(false);
    expect(document.getElementById('expired-lesson-message')).toBeNull();
  });

  it('take the focus for the fullscreen button only where fullscreen begins or ends', () => {
    open({ videos });
    // Opening the lesson moves the focus, so it is taken away first; the body having it then
    // proves that a plain update did not grab it.
    (document.activeElement as HTMLElement).blur();
    page.updateFullscreenButton();
    expect(document.activeElement).toBe(document.body);
    document.dispatchEvent(new Event('fullscreenchange'));
    expect(document.activeElement?.id).toBe('fullscreen-btn');
  });

  it('offer no fullscreen on iPhones, which enlarge nothing but their own player', () => {
    open({ videos });
    expect(isVisible('fullscreen-btn')).toBe(true);
    const missing = { value: undefined };
    // Own properties set to undefined hide the methods inherited from the prototype. Both the
    // standard and the webkit name have to go, as either one would do for fullscreen.
    Object.defineProperties(byId('fullscreen-btn'), {
      requestFullscreen: missing,
      webkitRequestFullscreen: missing,
    });
    page.updateFullscreenButton();
    expect(isVisible('fullscreen-btn')).toBe(false);
  });

  it('stay silent when their script, or their player, arrives after Start', async () => {
    // Without YT, open() makes no player and waits for the script.
    window.YT = undefined;
    open({ videos });
    currentSession.assessmentStarted = true;
    window.YT = { Player } as unknown as Window['YT'];
    // This is the global function that YouTube's script calls once it is ready. It comes after
    // Start here, so no player may be made.
    window.onYouTubeIframeAPIReady?.();
    expect(Player.made).toEqual([]);

    // The second case: YT is there, so the player is made at once, and the assessment starts
    // before its ready report arrives. The late report must end in a destroyed player and no
    // running check.
    open({ videos });
    currentSession.assessmentStarted = true;
    await Promise.resolve();
    expect([Player.made[0].destroyed, currentSession.videoCheckInterval]).toEqual([true, null]);
  });

  it('leave the screen to another one that was chosen before their script came, or failed to', () => {
    window.YT = undefined;
    open({ videos });
    // Moves to the Drive video while the script is still awaited. Neither the script's failure nor
    // its late arrival may then touch the screen.
    press('Next');
    document.querySelector<HTMLScriptElement>('script[src*="iframe_api"]')?.onerror?.(new Event('error'));
    expect(isVisible('video-trouble')).toBe(false);
    window.YT = { Player } as unknown as Window['YT'];
    window.onYouTubeIframeAPIReady?.();
    expect(Player.made).toEqual([]);
  });

  it('let the student go on when the video service does not answer', async () => {
    window.YT = undefined;
    open({ videos: videos.slice(0, 1) });
    const script = document.querySelector<HTMLScriptElement>('script[src*="iframe_api"]');
    // Calls the error handler by hand, as the browser would when the script cannot be loaded.
    script?.onerror?.(new Event('error'));
    expect(byId('video-trouble').textContent).toContain('You can go on without it');
    expect(byId('lesson-status').textContent).toBe('Ready for Assessment');
    expect(isVisible('video-take-assessment-btn')).toBe(true);
    expect(isVisible('video-time'), 'the hint to watch it all').toBe(false);

    // The service is reachable again before the retry, which can then make a player.
    window.YT = { Player } as unknown as Window['YT'];
    press('Try the video again');
    // The retry may finish later than the click, so the test waits for the screen and does not
    // read it at once.
    await until(() => isVisible('youtube-player-container') && !isVisible('video-trouble'));
    expect(byId('lesson-status').textContent).toBe('Watching Video...');
  });

  it("can be tried again when only the first of the player's two scripts came", () => {
    const script = () => document.querySelector('script[src*="iframe_api"]');
    vi.useFakeTimers();
    window.YT = undefined;
    open({ videos: videos.slice(0, 1) });
    const first = script();
    // YT exists but has no Player: the state between the first script and the second.
    window.YT = {};
    // After 12 seconds of fake time the waiting must have been given up and the retry button be
    // there; press throws otherwise.
    vi.advanceTimersByTime(12_000);
    vi.useRealTimers();
    press('Try the video again');
    // The retry needs a new script element, because one that has already run does not run again.
    // The half-made YT must go as well, or it could pass for a loaded player.
    expect(script()).not.toBe(first);
    expect(window.YT).toBeUndefined();
  });
});

it('the next lesson on the same page has one next step', () => {
  open({});
  // The first lesson had no videos and got the button for documents; this one gets the button
  // below the video. prepareScreen has to remove the former, or two would stand there.
  open({ videos: [youTube('Action words', 'aaaaaaaaaaa')] });
  expect(document.querySelectorAll('[data-action="showAssessmentInstructions"]')).toHaveLength(1);
});

describe('materials', () => {
  it('open in a tab that knows nothing of the page; other links than web addresses open nothing', () => {
    // window.open returns null whenever noopener is asked for, so the mock answers as a browser
    // does.
    const opened = vi.spyOn(window, 'open').mockReturnValue(null);
    const materials = [
      { name: '<b>Notes</b>', type: 'pdf', url: 'https://example.com/a', embedUrl: 'https://example.com/b' },
      { name: 'Trap', type: 'text', url: 'javascript:alert(1)' },
    ];
    open({ documents: materials });
    const [notes, trap] = document.querySelectorAll('.material-card');
    expect(notes.textContent).toMatch(/<b>Notes<\/b>\s*PDF Document/);
    notes.querySelector('button')!.click();
    trap.querySelector('button')!.click();
    // The embed address is preferred, hence /b and not /a. The javascript: link adds no second
    // call and leads to the message instead.
    expect(opened.mock.calls).toEqual([['https://example.com/b', '_blank', 'noopener,noreferrer']]);
    expect(document.querySelector('.toast')!.textContent).toContain('cannot be opened');
  });

  it('open what their card names, whatever the teacher has removed since', () => {
    const opened = vi.spyOn(window, 'open').mockReturnValue(null);
    const materials = ['Notes', 'Exercise', 'Key'].map(name => ({
      name,
      url: `https://example.com/${name}`,
    }));
    open({ documents: materials });
    // Without Notes, Exercise moves from index 1 to 0 in the session. A card that looked up its
    // old index 1 would open Key.
    currentSession.lesson = { ...currentSession.lesson!, documents: materials.slice(1) };
    document.querySelector<HTMLButtonElement>('[aria-label="Open Exercise"]')!.click();
    expect(opened.mock.calls[0][0]).toBe('https://example.com/Exercise');
  });

  it('can be read in a list over the page, each in the online viewer on a phone', async () => {
    const opened = vi.spyOn(window, 'open').mockReturnValue(null);
    const documents = [{ name: 'Notes', type: 'word', url: 'https://example.com/a b' }];
    open({ documents });
    await page.showDocumentsViewer(documents);
    const viewer = () => document.querySelector('.documents-viewer-modal:not(.leaving)');
    press('Open Document');
    // The address travels as a parameter of the viewer's own, so it must be encoded whole: the
    // space becomes %20 and the slashes %2F.
    expect(opened.mock.calls[0][0]).toContain(
      'url=https%3A%2F%2Fexample.com%2Fa%20b&embedded=true&chrome=false',
    );
    // Here the null from window.open is taken for a blocked popup, and the list has to stay open
    // for another try.
    expect(document.querySelector('.toast')!.textContent).toContain('Popup blocked');
    expect(viewer()).not.toBeNull();
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
    // A closed viewer may stand in the document a little longer with the class leaving, which the
    // selector leaves out.
    expect(viewer()).toBeNull();
  });

  it('stand in a frame on a computer, whose Close stays when the framed page moves on', async () => {
    // A wide window selects the framed view over the online viewer.
    vi.spyOn(window, 'innerWidth', 'get').mockReturnValue(1280);
    open({ documents: [{ name: 'Notes', url: 'about:blank', embedUrl: 'https://example.com/a' }] });
    await page.viewDocumentFullscreen(0);
    const viewer = document.querySelector('.document-fullscreen-modal')!;
    // Two characters make two rounds. The second load event is what a frame fires when its page
    // moves on, and the Close button must survive it.
    for (const _ of 'ab') viewer.querySelector('iframe')!.dispatchEvent(new Event('load'));
    expect(viewer.querySelector('.viewer-loading')).toBeNull();
    byId('doc-close-btn').click();
    expect(viewer.matches('.leaving')).toBe(true);
  });
});

describe('the demo', () => {
  it('is tried from the sign-in, sends nothing, and ends on its own page', async () => {
    // Called twice on purpose: the second call has to find the button and add nothing.
    page.addDemoAccessButton();
    page.addDemoAccessButton();
    expect(document.querySelectorAll('#demo-access-btn')).toHaveLength(1);
    // The demo module is imported on first use, so the call has to be awaited before the session
    // can be checked.
    await page.loginAsDemo();
    // Watched from here to the result, so the check at the end covers both the start and the
    // handing in of the assessment.
    const sent = vi.spyOn(window, 'fetch');
    expect([byId('lesson-title').textContent, page.isDemoSession()]).toEqual(['Q2 MUSIC LESSON DEMO', true]);

    page.showAssessmentInstructions();
    await page.startAssessment();
    expect(isVisible('assessment-section')).toBe(true);
    // Handed in without a single answer, which gives 0 of the 6 questions below.
    await page.autoSubmitQuiz();
    // The results screen is in a module loaded on demand, so it can appear after autoSubmitQuiz
    // has returned.
    await until(() => isVisible('demo-results'));
    expect(byId('demo-results').textContent).toMatch(/Correct Answers\s*0\/6/);
    expect(sent).not.toHaveBeenCalled();
  });
});
