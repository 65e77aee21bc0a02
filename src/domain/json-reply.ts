/**
 * The first JSON record or list in a model's text, which often puts a code fence or a few words around it. One that writes
 * "\sqrt" forgets to double the backslash.
 */
export function jsonIn(text: string): string {
  const start = text.search(/\{\s*["}]|\[\s*[[{\]]/);
  if (start < 0) return text;
  const json = text
    .slice(start)
    .replace(/\\(["\\/bfnrt]|u[\da-f]{4})?/gi, (found, known) => (known ? found : '\\\\'));
  let depth = 0;
  for (const { 0: token, index } of json.matchAll(/"[^"\\]*(?:\\.[^"\\]*)*"|[[\]{}]/gs)) {
    if (token.startsWith('"')) continue;
    depth += token === '{' || token === '[' ? 1 : -1;
    if (!depth) return json.slice(0, index + 1);
  }
  return json;
}
