/*
 * Merges the account modules' exports into one object and publishes it, so that sign-in and
 * registration can call `page.showTeacherDashboard()` without importing it. It also hands
 * resolveTeacherId to the API client.
 */
import { onTemporaryTeacher } from '../core/api/client';
import { publish } from '../core/page';
import * as account from './account';
import * as cards from './cards';
import * as dashboardEntry from './dashboard-entry';
import * as emailLink from './email-link';
import { SupabaseD1Sync, supabaseD1Sync } from './link-service';
import * as mailDialogs from './mail-dialogs';
import * as newPassword from './new-password';
import * as register from './register';
import * as signIn from './sign-in';
import * as signOut from './sign-out';
import { SupabaseAuth, supabaseAuth } from './supabase-auth';
import { resolveTeacherId } from './teacher-record';

const actions = {
  ...signIn,
  ...dashboardEntry,
  ...signOut,
  ...cards,
  ...register,
  ...mailDialogs,
  ...newPassword,
  ...account,
  ...emailLink,
  resolveTeacherId,
  SupabaseAuth,
  supabaseAuth,
  SupabaseD1Sync,
  supabaseD1Sync,
};

/**
 * Drawn from the object itself, so a function newly exported by a spread module is typed on `page`
 * too.
 */
type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
onTemporaryTeacher(resolveTeacherId);
