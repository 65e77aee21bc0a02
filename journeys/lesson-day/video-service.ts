import type { Page } from 'playwright-core';

const PLAYER = `
  window.YT = {
    Player: class {
      constructor(place, { videoId, events }) {
        document.getElementById(place).textContent = 'Playing ' + videoId;
        setTimeout(() => events.onReady({ target: this }));
      }
      getCurrentTime = () => 0;
      getDuration = () => 60;
      destroy() {}
    },
  };
  onYouTubeIframeAPIReady();
`;

/** Stands in for the video service on one page: its player tells which video it was given. */
export const offerVideos = (page: Page): Promise<unknown> =>
  page.route('https://www.youtube.com/iframe_api', route =>
    route.fulfill({ contentType: 'text/javascript', body: PLAYER }),
  );
