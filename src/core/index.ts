import { getUniqueDeviceId } from './browser-storage';
import { cloudSyncManager } from './cloud-sync';
import * as dates from './dates';
import { publish } from './page';
import { APIClient, apiClient, getApiBaseUrl } from './rest';
import { getLocalAssessmentBackup, saveSession } from './save-session';
import { isAssessmentInProgress } from './session';
import { API_BASE_URL } from './settings';
import { storage } from './store';

const operations = {
  parseStartTimeMs: dates.parseStartTimeMs,
  parseLessonStartDate: dates.parseLessonStartDate,
  parseLessonEndDate: dates.parseLessonEndDate,
  isLessonExpired: dates.isLessonExpired,
  formatTime: dates.formatTime,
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
declare module './page' {
  interface PageOperations extends Operations {}
}

publish(operations);
