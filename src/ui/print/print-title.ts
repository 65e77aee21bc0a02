import { publish } from '../../core/page';

/** No file system takes much longer names, and Chrome then saves nothing, without a word. */
const MAX_LENGTH = 120;

/** Browsers offer a document's title as the name of its PDF, and print it above each sheet. */
export function showPrintTitle(target: Document, title: string): void {
  target.title = title.slice(0, MAX_LENGTH);
}

/** For as long as a print of this page lasts, its title says what is printed: what `nameOfPrint` answers, if anything. */
export function namePrints(nameOfPrint: () => string | null | undefined): void {
  const { title } = document;
  const showName = () => showPrintTitle(document, nameOfPrint() || title);
  // Phones and Firefox report the end of a print before they read the title. The next press here is surely later.
  const restore = ({ ctrlKey, metaKey, key }: Partial<KeyboardEvent>) => {
    // For a print by this key, Firefox reads the title before it reports the print.
    if ((ctrlKey || metaKey) && /^p$/i.test(key!)) showName();
    else if (document.title !== title) document.title = title;
  };
  for (const event of ['focus', 'pointerdown', 'keydown']) addEventListener(event, restore);
  addEventListener('beforeprint', showName);
  // Safari reads the title before that event.
  const { print } = window;
  publish({
    print: () => {
      showName();
      print();
    },
  });
}
