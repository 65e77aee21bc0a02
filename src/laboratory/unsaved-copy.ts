import { readJson, removeKey, writeKey } from '../core/device/browser-storage';

/**
 * What a pupil has neither saved nor sent yet. A phone that drops the page keeps the tab's copy; the device's is there
 * also after somebody has closed all apps.
 */
const onDevice = (key: string) => `${key}_unsaved`;

export function keepUnsaved(key: string, record: object): void {
  const text = JSON.stringify(record);
  writeKey('sessionStorage', key, text);
  writeKey('localStorage', onDevice(key), text);
}

export const readUnsaved = (key: string): unknown =>
  readJson('sessionStorage', key) ?? readJson('localStorage', onDevice(key));

export function dropUnsaved(key: string): void {
  removeKey('sessionStorage', key);
  removeKey('localStorage', onDevice(key));
}
