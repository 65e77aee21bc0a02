/*
 * Draws the list of laboratories, with the cycle's steps above it, and opens the one that is
 * chosen. A card reads its progress when the list is drawn, and its button leads through
 * selectTopic to openTopic, which puts the topic's page in place of the list. A teacher's preview
 * goes the same way, but also notes which lab code it belongs to.
 */
import arrowRight from 'icon:arrow-right';
import chevronRight from 'icon:chevron-right';
import clock from 'icon:clock';
import flask from 'icon:flask';
import heart from 'icon:heart';
import music from 'icon:music';
import palette from 'icon:palette';
import personRunning from 'icon:person-running';
import signal from 'icon:signal';
import { html, nothing } from 'lit-html';
import { findTopic, MAPEH_TOPICS } from '../../domain/laboratory/catalogue';
import { type CycleStep, ZERIN_STEPS } from '../../domain/laboratory/cycle';
import { bannerOf, type Topic } from '../../domain/laboratory/topic';
import { focusHeading } from '../../ui/focus-heading';
import { getTopicProgress } from '../progress';
import { drawRoot } from '../screen';
import { state } from '../state';
import { teacherView } from '../teacher-view';
import { catalogueIcon } from './catalogue-icons';
import { backBar, openTopic } from './topic-page';

const AREA_ICONS = { Music: music, Arts: palette, PE: personRunning, Health: heart };

/**
 * The arrow stands before a chip, not after it, so index 0 goes without one and nine steps get
 * eight arrows.
 */
const cycleChip = ({ icon, label, color }: CycleStep, index: number) => html`
  <li class="row">
    ${index ? chevronRight : nothing}
    <span class="mlab-chip mlab-tinted" .style=${`--step: ${color}`}>${catalogueIcon(icon)} ${label}</span>
  </li>
`;

/**
 * With nothing done, both the badge and the bar are left out, so an untouched topic shows no 0%.
 */
function topicCard(topic: Topic) {
  const { done, percent } = getTopicProgress(topic.id);
  return html`
    <button class="mlab-topic-card card" type="button" @click=${() => selectTopic(topic.id)}>
      <span class="mlab-banner row nowrap small" .style=${`--banner: ${bannerOf(topic)}`}>
        ${catalogueIcon(topic.domainIcon)} ${topic.domain}
        ${done ? html`<span class="badge">${percent}%</span>` : nothing}
      </span>
      <span class="mlab-topic-card-body">
        <strong>${topic.title}</strong>
        <span class="soft">${topic.subtitle}</span>
        <span class="mlab-facts row soft small">
          <span>${signal} ${topic.level}</span>
          <span>${clock} ${topic.duration}</span>
          <span>${AREA_ICONS[topic.mapehArea] ?? heart} ${topic.mapehArea}</span>
        </span>
        ${done ? html`<span class="progress"><span .style=${`width: ${percent}%`}></span></span>` : nothing}
        <span class="mlab-topic-call">Start Laboratory ${arrowRight}</span>
      </span>
    </button>
  `;
}

const topicList = () => html`
  <div class="stack">
    ${state.teacherMode ? backBar() : nothing}
    <div class="mlab-header row nowrap">
      <span class="symbol mlab-emblem">${flask}</span>
      <div>
        <h2>Laboratory</h2>
        <p class="soft">Interactive Learning-by-Doing Virtual Laboratory</p>
      </div>
    </div>
    <ol class="mlab-cycle row">${ZERIN_STEPS.map(cycleChip)}</ol>
    <h3>Available Laboratories</h3>
    <div class="columns">${MAPEH_TOPICS.map(topicCard)}</div>
  </div>
`;

export const renderTopicList = (): void => focusHeading(drawRoot(topicList()));

/**
 * Ignores an id that the catalogue does not know. For a teacher the lab code is set before the
 * topic opens, because the preview edits the assessment of that code and must not start with the
 * code of the topic seen before.
 */
export function selectTopic(topicId: string): void {
  const topic = findTopic(topicId);
  if (!topic) return;
  if (state.teacherMode) state.exploreLabCodeId = teacherView.codeIdOf(topic.id);
  openTopic(topic);
}
