/**
 * Guesses whether a message is in English, Filipino or a mix, by counting its words against a
 * fixed list of Tagalog ones.
 */
export type AssistantLanguage = 'English' | 'Taglish' | 'Filipino';

/**
 * Words that English shares, such as "at", "may", "lesson" and "plan", count as Tagalog. Entries
 * must be in lower case, because the text is lowered before the lookup.
 */
const TAGALOG_WORDS = new Set(
  `ako ikaw siya kami kayo sila ang ng sa para kung kapag pag may wala meron mga ito iyan iyon ano sino
  saan kailan paano bakit magkano ilan gusto ayaw kailangan puwede pwede hindi oo opo po ho kumusta
  kamusta salamat walang anuman paumanhin pasensya gawa gawin gagawa ginagawa ginawang tapos tapusin
  simula simulan aral guro titser eskwela paaralan lesson plan magplano plano klase klaseng magklase sige
  tara halika ayos okay oke oho kuya ate manong manang tito tita nanay tatay mama papa lola lolo pinsan
  kapatid bata anak magulang pamilya kaibigan barkada masaya malungkot galit takot gulat pagod busog gutom
  malaki maliit mahaba maikli mataas mababa mabuti masama ngayon bukas kahapon mamaya kanina alam kaya
  dahil kasi pero at o ni din rin naman na pa ba nga raw daw sana yata siguro`.split(/\s+/),
);

/** By the share of common Tagalog words among the words of the text. */
export function detectLanguage(text: string): AssistantLanguage {
  // A hyphen splits a word, so "mag-request" is counted as "mag" and "request".
  const words = text.toLowerCase().match(/\w+/g) ?? [];
  const tagalog = words.filter(word => TAGALOG_WORDS.has(word)).length;
  // Single letters and words with digits count for neither side, unless they are on the list.
  const english = words.filter(word => !TAGALOG_WORDS.has(word) && /^[a-z]{2,}$/.test(word)).length;
  if (!tagalog) return 'English';
  // Filipino needs a clear majority. Two against two is Taglish, and so is a single listed word in
  // a long English text.
  return tagalog > english ? 'Filipino' : 'Taglish';
}
