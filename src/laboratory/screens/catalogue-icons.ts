/*
 * Turns the icon names that the catalogue's data uses into drawings bundled with the program. An
 * absent or unknown name yields the flask instead of an error, so a misspelt name shows up only on
 * screen.
 */
import bookOpen from 'icon:book-open';
import clipboardCheck from 'icon:clipboard-check';
import comments from 'icon:comments';
import desktop from 'icon:desktop';
import droplet from 'icon:droplet';
import dumbbell from 'icon:dumbbell';
import eye from 'icon:eye';
import film from 'icon:film';
import flask from 'icon:flask';
import gamepad from 'icon:gamepad';
import handPointer from 'icon:hand-pointer';
import lightbulb from 'icon:lightbulb';
import microphone from 'icon:microphone';
import microphoneLines from 'icon:microphone-lines';
import palette from 'icon:palette';
import satelliteDish from 'icon:satellite-dish';
import shapes from 'icon:shapes';
import star from 'icon:star';
import towerBroadcast from 'icon:tower-broadcast';
import video from 'icon:video';
import volumeHigh from 'icon:volume-high';
import type { TemplateResult } from 'lit-html';

/**
 * Keys must match the catalogue's names exactly, `fa-` included. They need not match the imported
 * drawing: `fa-signal-stream` shows a satellite dish. A new name takes both an import and an entry
 * here.
 */
const ICONS: Record<string, TemplateResult> = {
  'fa-book-open': bookOpen,
  'fa-broadcast-tower': towerBroadcast,
  'fa-clipboard-check': clipboardCheck,
  'fa-comments': comments,
  'fa-desktop': desktop,
  'fa-droplet': droplet,
  'fa-dumbbell': dumbbell,
  'fa-eye': eye,
  'fa-film': film,
  'fa-gamepad': gamepad,
  'fa-hand-pointer': handPointer,
  'fa-lightbulb': lightbulb,
  'fa-microphone': microphone,
  'fa-microphone-lines': microphoneLines,
  'fa-palette': palette,
  'fa-shapes': shapes,
  'fa-signal-stream': satelliteDish,
  'fa-star': star,
  'fa-video': video,
  'fa-volume-high': volumeHigh,
};

/** The drawing for an icon name of the catalogue. */
export const catalogueIcon = (name = ''): TemplateResult => ICONS[name] ?? flask;
