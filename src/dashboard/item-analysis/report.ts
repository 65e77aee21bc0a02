import { shownUsername } from '../../core/class-data/shown-username';
import { fileDate } from '../../core/files/download';
import { listSheet, type Sheet, type SheetColumn, saveWorkbook } from '../../core/files/spreadsheets';
import { serverNow } from '../../core/platform-time';
import { messageOf } from '../../domain/basics/errors';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { fileNamePart } from '../../domain/basics/text';
import type { ItemAnalysisData, ItemStatistic } from '../../domain/reports/item-analysis';
import { percentage } from '../../domain/results/grading';
import { unscoredEssays } from '../results/summaries';
import { currentAnalysisData, filterItemAnalysis, selectedResults } from './item-analysis';
import { noItems, reasonOf } from './view';

function summary(analysis: ItemAnalysisData, lesson: string, section: string): Sheet {
  const percent = (index: number) => `${Math.round(index * 100)}%`;
  const count = (level: ItemStatistic['difficultyLevel'] | ItemStatistic['discriminationLevel']) =>
    analysis.items.filter(item => item.difficultyLevel === level || item.discriminationLevel === level)
      .length;
  const rows = [
    ['DIAGNOSTIC ITEM ANALYSIS REPORT'],
    [''],
    ['Lesson:', lesson],
    ['Section:', section],
    ['Date Generated:', formatDateTime(serverNow())],
    ...(analysis.totalItems ? [] : [['Note:', noItems(analysis)]]),
    [''],
    ['--- OVERVIEW ---'],
    ['Total Students:', analysis.totalStudents],
    ['Total Items:', analysis.totalItems],
    ['Average Difficulty Index:', percent(analysis.averageDifficulty)],
    ['Average Discrimination Index:', percent(analysis.averageDiscrimination)],
    ['Items Needing Remedial Teaching:', analysis.remedialItems.length],
    [''],
    ['--- DIFFICULTY DISTRIBUTION ---'],
    ['Very Easy (p > 0.80):', count('Very Easy')],
    ['Average (0.26 - 0.80):', count('Average')],
    ['Difficult (p < 0.26):', count('Difficult')],
    [''],
    ['--- DISCRIMINATION DISTRIBUTION ---'],
    ['Excellent (D >= 0.40):', count('Excellent')],
    ['Good (0.30 - 0.39):', count('Good')],
    ['Fair (0.20 - 0.29):', count('Fair')],
    ['Poor (D < 0.20):', count('Poor')],
  ];
  return { name: 'Summary', widths: [35, 50], rows };
}

const toFourDecimals = (index: number) => Math.round(index * 10_000) / 10_000;

const ITEM_COLUMNS: SheetColumn<ItemStatistic>[] = [
  ['Item #', 8, item => item.itemNumber],
  ['Question', 50, item => item.question],
  ['Key', 6, item => item.correctLetter || item.correctAnswer],
  ['Correct Count', 14, item => item.correctCount],
  ['Total Responses', 16, item => item.totalResponses],
  ['Success Rate %', 14, item => item.successRate],
  ['Difficulty Index', 16, item => toFourDecimals(item.difficultyIndex)],
  ['Difficulty Level', 16, item => item.difficultyLevel],
  ['Discrimination Index', 18, item => toFourDecimals(item.discriminationIndex)],
  ['Discrimination Level', 20, item => item.discriminationLevel],
  ['Needs Remedial', 14, item => (item.needsRemedial ? 'YES' : 'NO')],
];

const LIMITS = { mastery: ' (<60%)', discrimination: ' (<0.20)' };

const REMEDIAL_COLUMNS: SheetColumn<ItemStatistic>[] = [
  ...ITEM_COLUMNS.filter(([heading]) => !/Key|Index|Remedial/.test(heading)),
  ['Reason', 40, item => reasonOf(item, LIMITS)],
];

function remedial(analysis: ItemAnalysisData): Sheet {
  const sheet = listSheet('Remedial Items', REMEDIAL_COLUMNS, analysis.remedialItems);
  const reason = analysis.totalItems ? 'No items need remedial teaching.' : noItems(analysis);
  if (!analysis.remedialItems.length) sheet.rows.push(['', reason, '', '', '', '', '', '']);
  return sheet;
}

const STUDENT_COLUMNS: SheetColumn<ItemAnalysisData['studentDetails'][number]>[] = [
  ['Student Name', 25, student => student.name],
  ['Username', 15, student => shownUsername(student.lrn)],
  ['Grade Level', 12, student => student.gradeLevel],
  ['Section', 15, student => student.section],
  ['Score', 8, student => student.score],
  ['Total', 8, student => student.total],
  ['Percentage', 12, ({ score, total }) => `${percentage(score, total)}%`],
];

const selected = (id: string) =>
  (document.getElementById(id) as HTMLSelectElement | null)?.selectedOptions[0];

export async function exportItemAnalysisReport(): Promise<void> {
  // The page may have stood open since yesterday.
  filterItemAnalysis();
  const analysis = currentAnalysisData;
  if (!analysis) {
    alert('⚠️ No analysis data available. Please select a lesson first.');
    return;
  }
  const lesson = selected('ia-lesson-filter');
  if (!lesson?.value) {
    alert('⚠️ Please select a lesson first.');
    return;
  }
  const section = selected('ia-section-filter')?.value || 'All Sections';
  const sheets = [
    summary(analysis, lesson.text, section),
    listSheet('Item Analysis', ITEM_COLUMNS, analysis.items),
    remedial(analysis),
    listSheet('Student Scores', STUDENT_COLUMNS, analysis.studentDetails),
  ];
  try {
    const name = fileNamePart(lesson.text);
    await saveWorkbook(`Item_Analysis_${name}_${fileDate()}.xlsx`, sheets);
    const essays = unscoredEssays(selectedResults()).trim();
    if (essays) alert(essays);
  } catch (error) {
    alert(`❌ Export failed: ${messageOf(error)}`);
  }
}
