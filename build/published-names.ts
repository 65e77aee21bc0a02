/*
 * Opens the project with the TypeScript API, walks each given file for calls of `publish`, and
 * collects the property names in the type of the first argument.
 */
import type { Node } from 'typescript/ast';
import { isCallExpression, isIdentifier } from 'typescript/ast/is';
import { API } from 'typescript/sync';

/** What the folders of these files offer to the page, by the compiler's own reading. */
export function publishedNames(files: string[]): Set<string> {
  const api = new API();
  const [{ program, checker }] = api.createSnapshot({ openProjects: ['tsconfig.json'] }).getProjects();
  const names = new Set<string>();
  const visit = (node: Node): void => {
    if (isCallExpression(node) && isIdentifier(node.expression) && node.expression.text === 'publish') {
      const actions = checker.getTypeAtLocation(node.arguments[0]);
      for (const { name } of checker.getPropertiesOfType(actions)) names.add(name);
    }
    node.forEachChild(visit);
  };
  // Each path has to belong to the project of `tsconfig.json`, as the `!` takes its source file
  // for granted.
  for (const file of files) visit(program.getSourceFile(file)!);
  api.close();
  return names;
}
