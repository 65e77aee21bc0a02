/*
 * Puts the core operations on the page, where other folders reach them by name. One object is both
 * the list to publish and the source of their types, so an entry added to it is typed for callers
 * as well.
 */
import { formatTime } from '../domain/basics/clock';
import * as dates from '../domain/basics/dates';
import { APIClient, apiClient, getApiBaseUrl } from './api/client';
import { getUniqueDeviceId } from './device/browser-storage';
import { cloudSyncManager } from './outbox/cloud-sync';
import { publish } from './page';
import { isLessonExpired } from './platform-time';
import { getLocalAssessmentBackup, saveSession } from './session/save-session';
import { isAssessmentInProgress } from './session/session';
import { API_BASE_URL } from './settings';
import { storage } from './store';

const operations = {
  parseStartTimeMs: dates.parseStartTimeMs,
  parseLessonStartDate: dates.parseLessonStartDate,
  parseLessonEndDate: dates.parseLessonEndDate,
  isLessonExpired,
  formatTime,
  isAssessmentInProgress,
  getUniqueDeviceId,
  saveSession,
  getLocalAssessmentBackup,
  getApiBaseUrl,
  API_BASE_URL,
  APIClient,
  apiClient,
  storage,
  cloudSyncManager,
};

type Operations = typeof operations;
/**
 * Merging into the interface of page.ts gives whoever calls through `page` these types.
 */
declare module './page' {
  interface PageOperations extends Operations {}
}

publish(operations);
