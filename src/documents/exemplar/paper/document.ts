/*
 * Puts the whole printed exemplar together from its parts, in the order of the paper: cover,
 * notice page, curriculum, resources, procedures, evaluation and signatures. `meta` is split off
 * because the front pages, the bar and the signature draw on it, while each table gets just its
 * own section.
 */
import { html, type TemplateResult } from 'lit-html';
import { nameOfTeacher } from '../../../core/device/owners';
import type { LessonExemplar } from '../../../domain/documents/exemplar';
import { curriculumTable, resourcesTable } from './curriculum';
import { plain } from './display';
import { evaluationTable } from './evaluation';
import { cover, noticePage } from './front-matter';
import { proceduresTable } from './procedures';

const signature = (name: string, caption: string) =>
  html`<div><strong>${name}</strong><div>${caption}</div></div>`;

/**
 * The signature takes the teacher named in the exemplar first, then the one known to the device,
 * and last a general title, so the line is not left blank.
 */
export const exemplarDocument = ({ meta, ...exemplar }: LessonExemplar): TemplateResult => html`
  <div class="exemplar-container">
    ${cover(meta)}
    ${noticePage(meta)}
    <div class="ex-bar exemplar-break-before">${plain(meta.subject)} / <span data-copy="meta.quarter">${plain(meta.quarter)}</span> / GRADE ${meta.gradeLevelBadge}</div>
    ${curriculumTable(exemplar.section1_curriculum)}
    ${resourcesTable(exemplar.section2_resources)}
    ${proceduresTable(exemplar.section3_procedures)}
    ${evaluationTable(exemplar.section4_evaluation)}
    <div class="ex-signatures">
      ${signature(plain(meta.teacher, nameOfTeacher() || 'Subject Teacher'), 'Prepared by')}
      ${signature('Master Teacher / School Head', 'Checked & Verified')}
    </div>
  </div>`;
