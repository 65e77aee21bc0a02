/*
 * Publishes the palette's operations on import. Opening goes by the name `ovrOpenCommandPalette`,
 * the other two by their own.
 */
import './palette.css';
import { publish } from '../../core/page';
import { executeCommand, openCommandPalette, toggleCommandPalette } from './palette';

const actions = { executeCommand, toggleCommandPalette, ovrOpenCommandPalette: openCommandPalette };

type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
