import { render, type TemplateResult } from 'lit-html';
import { keepWhileHidden } from '../../core/device/keep-while-hidden';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { copyToClipboard } from '../../core/files/clipboard';
import { downloadCsv } from '../../core/files/download';
import { serverNow } from '../../core/platform-time';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { seededShuffle } from '../../domain/basics/seeded-random';
import {
  type Arrangement,
  arrangementCsv,
  arrangementText,
  dealGroups,
  fillSeats,
} from '../../domain/tools/groups';
import { parseNames } from '../../domain/tools/pasted-names';
import { DOUBLE_CLICK_MS } from '../../ui/accidental-input';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { byId, field, fieldValue } from '../../ui/elements';
import { focusHeading } from '../../ui/focus-heading';
import { namePrints } from '../../ui/print/print-title';
import { markChosen, showModeSettings } from '../controls';
import { groupsView, picksView, seatsView } from './result-views';

type Mode = 'groups' | 'seats' | 'random';

let currentMode: Mode = 'groups';
let generatedResult: Arrangement | undefined;
/** Picks and resets take it off the screen. */
let isResultShown = false;
/** Not the names still to pick: the list may have become that of the next class. */
const pickedNames = new Set<string>();

const setting = (name: string) => Number(fieldValue(`gg-${name}`));
const isBySize = () => fieldValue('gg-rule') === 'size';
const shuffle = (names: string[]) => seededShuffle(names, Math.random);

function showOutput(heading: string, view: TemplateResult): void {
  byId('gg-heading').textContent = heading;
  render(view, byId('gg-result'));
  // Picks can't be exported.
  for (const id of ['gg-export', 'gg-copy']) byId<HTMLButtonElement>(id).disabled = !isResultShown;
  const output = byId('gg-output');
  output.hidden = false;
  // A seat plan is made to fill the screen.
  output.scrollIntoView({ block: currentMode === 'seats' ? 'start' : 'nearest' });
  // A long result pushes the button that holds the focus out of view. The picker needs it for the next pick.
  if (currentMode === 'random') document.querySelector('.gg-buttons')?.scrollIntoView({ block: 'nearest' });
  else if (output.getBoundingClientRect().top < innerHeight / 4) focusHeading(output);
}

/** The groups or the seat plan that was made last. */
function showArrangement(): void {
  isResultShown = Boolean(generatedResult);
  if (generatedResult?.mode === 'groups') {
    const { groups } = generatedResult;
    showOutput(`${groups.length} Groups — ${groups.flat().length} Students`, groupsView(generatedResult));
  } else if (generatedResult) {
    const seats = generatedResult.grid.flat();
    const filled = seats.filter(Boolean).length;
    showOutput(`Seat Plan — ${filled} of ${seats.length} Seats Filled`, seatsView(generatedResult));
  }
}

function ggGenerateGroups(names: string[]): void {
  generatedResult = dealGroups(
    names,
    isBySize() ? Math.ceil(names.length / setting('size')) : setting('count'),
  );
  showArrangement();
}

function ggGenerateSeats(names: string[]): void {
  const [rows, cols] = [setting('rows'), setting('cols')];
  const seats = rows * cols;
  const standing = names.length - seats;
  const question = `${names.length} students but only ${seats} seats. ${standing} students will not have seats. Continue?`;
  if (standing > 0 && !confirm(question)) return;
  generatedResult = fillSeats(names, rows, cols);
  showArrangement();
}

function ggPickRandom(names: string[]): void {
  const remaining = names.filter(name => !pickedNames.has(name));
  const picked = remaining.splice(0, setting('picks'));
  for (const name of picked) pickedNames.add(name);
  if (picked.length) {
    isResultShown = false;
    showOutput('Picked Students', picksView(picked, remaining.length));
  } else alert('All students have been picked! Click Reset to start over.');
}

/** Two pupils can have one name, and the second would be in no group. */
function tellLeftOut({ repeated, joinedName, copiedRow }: ReturnType<typeof parseNames>): void {
  const notes = [
    repeated.length &&
      `In the list more than once, but taken once: ${repeated.map(name => `"${name}"`).join(', ')}. Two students with one name need an initial or a number.`,
    joinedName && `Surname and first name were put together: "${joinedName}".`,
    copiedRow && `Only the name was taken from each copied row: "${copiedRow[0]}", not "${copiedRow[1]}".`,
  ].filter(Boolean);
  byId('gg-left-out').hidden = !notes.length;
  byId('gg-left-out').textContent = notes.join(' ');
}

export function ggGenerate(): void {
  const list = parseNames(fieldValue('gg-names'));
  const names = shuffle(list.names);
  tellLeftOut(list);
  if (names.length < 2) alert('Please enter at least 2 student names.');
  else if (currentMode === 'random') ggPickRandom(names);
  else if (currentMode === 'seats') ggGenerateSeats(names);
  else ggGenerateGroups(names);
}

export function ggSetMode(mode: Mode): void {
  currentMode = mode;
  markChosen('ggSetMode', mode);
  showModeSettings(mode);
  // Generating anew would shuffle the names again.
  if (generatedResult?.mode === mode && !isResultShown) showArrangement();
}

export function ggReset(): void {
  // One class uses both at a time: it stands in its groups, or sits by the plan, while the picker calls.
  if (currentMode === 'random') pickedNames.clear();
  else generatedResult = undefined;
  isResultShown = false;
  byId('gg-output').hidden = true;
}

export function ggExportCSV(): void {
  if (generatedResult) downloadCsv(arrangementCsv(generatedResult), 'groups-seats.csv');
}

export async function ggCopyText(): Promise<void> {
  if (!generatedResult) return;
  alert((await copyToClipboard(arrangementText(generatedResult))) ? 'Copied!' : 'Copy failed.');
}

export function startGroups(): void {
  const showSizeField = () => {
    byId('gg-size-field').hidden = !isBySize();
  };
  byId('gg-rule').addEventListener('change', showSizeField);
  showSizeField();
  let pressedAt = -Infinity;
  // The second press of a double click would call other pupils before anybody has seen the first ones.
  document.querySelector('[data-action="ggGenerate"]')!.addEventListener('click', event => {
    if (currentMode === 'random' && event.timeStamp - pressedAt < DOUBLE_CLICK_MS) event.stopPropagation();
    else pressedAt = event.timeStamp;
  });
  const work = () => {
    const names = fieldValue('gg-names');
    return (
      (names.trim() !== '' || generatedResult !== undefined || pickedNames.size > 0) && {
        mode: currentMode,
        names,
        arrangement: generatedResult,
        picked: [...pickedNames],
      }
    );
  };
  // The next class may have as many students.
  namePrints(() =>
    byId('gg-output').hidden
      ? undefined
      : `${byId('gg-heading').textContent} - ${formatDateTime(serverNow())}`,
  );
  askBeforeLeaving(() => Boolean(work()));
  const kept = keepWhileHidden(TEACHER_KEYS.groups, work);
  if (!kept) return;
  if (kept.names) field('gg-names').value = kept.names;
  ggSetMode(kept.mode);
  generatedResult = kept.arrangement;
  for (const name of kept.picked) pickedNames.add(name);
  showArrangement();
}
