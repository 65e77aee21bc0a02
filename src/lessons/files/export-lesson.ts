import { downloadJson, fileDate } from '../../core/files/download';
import { storage } from '../../core/store';
import type { Lesson } from '../../domain/lessons/lesson';
import {
  flatLessonFile,
  flatLessonFileName,
  wrappedLessonFile,
  wrappedLessonFileName,
} from '../../domain/lessons/lesson-file';
import { lessonById } from '../listed-lessons';

const counts = ({ videos, documents, questions, questionPages }: Lesson) => ({
  videos: videos.length,
  materials: documents.length,
  questions: questions.length,
  pages: questionPages?.length ?? 0,
});

/** The whole lesson, to be moved to another device or teacher. */
export function exportLessonJSON(id: number): void {
  const lesson = lessonById(id);
  if (!lesson) {
    alert('Lesson not found!');
    return;
  }
  const name = flatLessonFileName(lesson);
  downloadJson(flatLessonFile(lesson), name);
  const { videos, materials, questions, pages } = counts(lesson);
  alert(`✅ Lesson exported as JSON successfully!

File: ${name}
Title: ${lesson.title}
Questions: ${questions}
Pages: ${pages}
Videos: ${videos}
Materials: ${materials}

You can use this file to import on another device or share with other teachers.`);
}

/** The content alone, without code, dates and status. */
export function exportLessonToJSON(id: number): void {
  const lesson = lessonById(id);
  if (!lesson) {
    alert('⚠️ Lesson not found.');
    return;
  }
  const exportedBy = storage.currentTeacher?.email || 'Unknown';
  const file = wrappedLessonFile(lesson, exportedBy, new Date().toISOString());
  downloadJson(file, wrappedLessonFileName(lesson, fileDate()));
  const { videos, materials, questions, pages } = counts(lesson);
  alert(`✅ LESSON EXPORTED SUCCESSFULLY!

Title: ${lesson.title}
Videos: ${videos}
Materials/Links: ${materials}
Questions: ${questions}
Assessment Pages: ${pages}

📁 All content (videos, links, pages, text, questions) has been exported.

📤 You can share this file with other teachers.`);
}
