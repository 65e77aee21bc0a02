import type { TopicSteps } from './content';

/** Lab codes, links and storage keys hold these ids: changing one orphans its records. */
export type TopicId =
  | 'av-capcut'
  | 'av-news-broadcasting'
  | 'av-podcast'
  | 'av-stop-motion'
  | 'av-live-streaming'
  | 'av-color-grading'
  | 'music-karaoke'
  | 'dim-chiptune'
  | 'dim-sfx-studio'
  | 'dim-pixel-art'
  | 'dim-visual-novel';

export interface Topic {
  id: TopicId;
  domain: string;
  domainIcon: string;
  domainColor: string;
  title: string;
  subtitle: string;
  competency: string;
  learningOutcome: string;
  learningObjectives: string[];
  level: 'Beginner' | 'Intermediate' | 'Advanced';
  duration: string;
  mapehArea: 'Music' | 'Arts' | 'PE' | 'Health';
  tool: string;
  materials: string[];
  prerequisites: string[];
  coverImage: string;
  /** a CSS gradient */
  bannerColor: string;
  /** the base name of the topic's picture in `images/mapeh-lab/` */
  coverAnimation: string;
  teacher: { name: string; avatar: string };
  certificate: boolean;
  competencyBadge: string;
  /** empty until the topic is opened and its lessons are fetched */
  steps: Partial<TopicSteps>;
}

export const gradient = (from: string, to: string): string =>
  `linear-gradient(135deg, ${from} 0%, ${to} 100%)`;

export const bannerOf = (topic: Topic): string => topic.bannerColor || gradient(topic.domainColor, '#1e293b');
