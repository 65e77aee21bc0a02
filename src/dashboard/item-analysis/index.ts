import './item-analysis.css';
import { publish } from '../../core/page';
import { isAnswerCorrect } from '../../domain/reports/item-analysis';
import { showItemAnalysisGuide } from './guide';
import {
  filterItemAnalysis,
  initializeItemAnalysis,
  parseResultAnswers,
  performItemAnalysis,
  populateLessonFilter,
  populateSectionFilter,
  refreshItemAnalysis,
  updateItemAnalysis,
} from './item-analysis';
import { exportItemAnalysisReport } from './report';
import { displayItemAnalysisTable, displayRemedialRecommendations, displaySummaryCards } from './view';

const actions = {
  initializeItemAnalysis,
  refreshItemAnalysis,
  updateItemAnalysis,
  populateLessonFilter,
  populateSectionFilter,
  filterItemAnalysis,
  parseResultAnswers,
  isAnswerCorrect,
  performItemAnalysis,
  displaySummaryCards,
  displayItemAnalysisTable,
  displayRemedialRecommendations,
  showItemAnalysisGuide,
  exportItemAnalysisReport,
};

type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
