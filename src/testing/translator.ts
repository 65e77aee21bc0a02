/** Does what the page translation of a browser does to every text: <font> elements take the place of its node. */
export function translatePage(root: Node = document.body): void {
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  const found: Text[] = [];
  while (texts.nextNode()) found.push(texts.currentNode as Text);
  for (const node of found) {
    if (!node.data.trim() || node.parentElement?.closest('font, script, style, textarea')) continue;
    const outer = document.createElement('font');
    outer.append(document.createElement('font'));
    outer.firstElementChild!.append(node.data);
    node.replaceWith(outer);
  }
}
