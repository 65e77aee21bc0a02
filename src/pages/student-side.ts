// With `eager`, Vite turns the pattern into static imports, so these folders come with this
// module.
import.meta.glob('../{student,student/lesson,assessment,results}/index.ts', { eager: true });
