/*
 * Supplies the invented texts about demo titles and people in the languages of `Texts`. A tagline
 * is picked from a fixed list by the index of its title, while a biography comes from one template
 * per language whose placeholders are filled with facts about the person and two titles. The
 * companies and keywords are plain exported lists, and nothing here keeps state.
 */
import type { Language, Texts } from '../words.ts';
import { type Person, pick, type Title } from '../world.ts';

/**
 * Each entry is one line in all languages, so a title keeps its meaning when the language changes.
 * Adding an entry changes the range given to `pick` and may move titles to other taglines.
 */
const TAGLINES: Texts[] = [
  {
    en: 'Every road leads home.',
    fr: 'Tous les chemins ramènent chez soi.',
    es: 'Todo camino lleva a casa.',
    pt: 'Todo caminho leva a casa.',
    ar: 'كل الطرق تؤدي إلى البيت.',
  },
  {
    en: 'Some secrets will not wait.',
    fr: "Certains secrets n'attendent pas.",
    es: 'Hay secretos que no esperan.',
    pt: 'Há segredos que não esperam.',
    ar: 'بعض الأسرار لا تنتظر.',
  },
  {
    en: 'One night can change everything.',
    fr: 'Une nuit peut tout changer.',
    es: 'Una noche puede cambiarlo todo.',
    pt: 'Uma noite pode mudar tudo.',
    ar: 'ليلة واحدة قد تغيّر كل شيء.',
  },
  {
    en: 'Nobody leaves the way they came.',
    fr: 'Personne ne repart comme il est venu.',
    es: 'Nadie se va como llegó.',
    pt: 'Ninguém parte como chegou.',
    ar: 'لا أحد يرحل كما جاء.',
  },
];

export const taglineOf = (title: Title, language: Language) =>
  TAGLINES[pick(TAGLINES.length, title.index, 81)]![language];

export const COMPANIES = [
  'Monneda Pictures',
  'Tamnemar Films',
  'Salt & Snow Studios',
  'Long Night Productions',
];

/** In English for every viewer, as in the real film database. */
export const KEYWORDS = [
  'family secret',
  'small town',
  'betrayal',
  'lighthouse',
  'road trip',
  'second chance',
  'based on a song',
  'rivalry',
  'winter',
  'lost letter',
  'heist',
  'friendship',
  'island',
  'double life',
  'train',
  'inheritance',
];

/**
 * The placeholders are in capitals because the search for them is case-sensitive: the English word
 * “first” in the same text stays as it is.
 */
const BIOGRAPHY: Texts = {
  en: 'NAME was born in PLACE in YEAR and started out at the town theatre, first behind the scenes and soon in front of them. Wider fame came with “FIRST”.\n\nSince then NAME has moved freely between cinema and television, most notably with “SECOND”, and still returns to PLACE every summer.',
  fr: "NAME naît à PLACE en YEAR et débute au théâtre municipal, d'abord en coulisses puis très vite sur scène. La célébrité arrive avec « FIRST ».\n\nDepuis, NAME passe librement du cinéma à la télévision, notamment avec « SECOND », et revient à PLACE chaque été.",
  es: 'NAME nació en PLACE en YEAR y empezó en el teatro municipal, primero entre bastidores y pronto en escena. La fama llegó con «FIRST».\n\nDesde entonces NAME alterna cine y televisión, sobre todo con «SECOND», y vuelve a PLACE cada verano.',
  pt: 'NAME nasceu em PLACE em YEAR e começou no teatro municipal, primeiro nos bastidores e logo no palco. A fama chegou com «FIRST».\n\nDesde então NAME alterna cinema e televisão, sobretudo com «SECOND», e volta a PLACE todos os verões.',
  ar: 'بدأت حكاية NAME في PLACE عام YEAR، ثم على مسرح البلدة، خلف الكواليس أولًا وسرعان ما على الخشبة. جاءت الشهرة مع «FIRST».\n\nومنذ ذلك الحين تتنقل أعمال NAME بين السينما والتلفزيون، وأبرزها «SECOND».',
};

/**
 * Needs a birthday that starts with a four-digit year: '1974-05-02' gives 1974. The birthplace
 * goes in as it stands, whatever the language.
 */
export function biographyOf(person: Person, birthday: string, [first, second]: Title[], language: Language) {
  // With fewer than two titles, `first` or `second` is undefined and its quotation marks stay
  // empty.
  const facts: Record<string, string | undefined> = {
    NAME: person.name,
    PLACE: person.birthplace,
    YEAR: birthday.slice(0, 4),
    FIRST: first?.names[language],
    SECOND: second?.names[language],
  };
  // One pass replaces repeated placeholders too, and inserted text is not searched again, so a
  // title that contains PLACE survives.
  return BIOGRAPHY[language].replace(/NAME|PLACE|YEAR|FIRST|SECOND/g, (name) => facts[name] ?? '');
}
