/** The order matters, because a name can contain the words of several countries. */
const FLAGS: readonly (readonly [flag: string, ...words: string[]])[] = [
  ['🇦🇿', 'azerbaijan', 'азербайджан'],
  ['🇦🇲', 'armenia', 'հայկական', 'армения'],
  ['🇧🇾', 'belarus', 'беларус', 'белорус'],
  ['🇧🇬', 'bulgaria', 'болгар'],
  ['🇨🇿', 'czech', 'чеш'],
  ['🇩🇪', 'deutsch', 'german', 'germany', 'немец'],
  ['🇬🇪', 'georgia', 'грузи'],
  ['🇭🇺', 'hungary', 'венгр'],
  ['🇮🇱', 'israel', 'израил'],
  ['🇮🇹', 'italy', 'italian', 'italia', 'итали'],
  ['🇰🇿', 'kazakh', 'казах'],
  ['🇰🇬', 'kyrgyz', 'кыргыз', 'киргиз'],
  ['🇱🇻', 'baltic', 'балти', 'latvia', 'lithuania', 'estonia'],
  ['🇲🇩', 'moldova', 'молдов'],
  ['🇳🇱', 'netherlands', 'dutch', 'hollan', 'нидерланд'],
  ['🇵🇱', 'polska', 'poland', 'polish', 'польск'],
  ['🇷🇴', 'romania', 'румын'],
  ['🇷🇺', 'russia', 'россия', 'русск', 'ussr', 'ссср'],
  ['🇹🇯', 'tajikistan', 'таджик'],
  ['🇹🇷', 'turkish', 'turkey', 'türk', 'турец'],
  ['🇺🇦', 'ukrain', 'украин', 'українськ'],
  ['🇺🇿', 'uzbek', 'узбек'],
  ['🇫🇷', 'france', 'french', 'français', 'francais'],
  ['🇬🇧', 'uk', 'united kingdom', 'british', 'britain', 'england'],
  ['🇺🇸', 'usa', 'united states', 'america', 'american'],
  ['🇪🇸', 'spain', 'spanish', 'español', 'espana'],
  ['🇵🇹', 'portugal', 'portuguese'],
  ['🇧🇷', 'brazil', 'brasil'],
  ['🇯🇵', 'japan', 'japanese', '日本'],
  ['🇰🇷', 'korea', 'korean', '한국'],
  ['🇨🇳', 'china', 'chinese', '中国'],
  ['🇮🇳', 'india', 'indian', 'hindi', 'bollywood'],
  ['🇦🇷', 'argentina'],
  ['🇲🇽', 'mexico', 'mexican'],
  ['🇬🇷', 'greece', 'greek'],
  ['🇷🇸', 'serbia'],
  ['🇭🇷', 'croatia'],
  ['🇸🇰', 'slovakia'],
  ['🇸🇮', 'slovenia'],
  ['🇷🇸', 'yugoslavia', 'balkan'],
  ['🇸🇪', 'sweden', 'swedish'],
  ['🇳🇴', 'norway', 'norwegian'],
  ['🇩🇰', 'denmark', 'danish'],
  ['🇫🇮', 'finland', 'finnish'],
  ['🇨🇦', 'canada', 'canadian'],
  ['🇦🇺', 'australia', 'australian'],
  ['🇿🇦', 'south africa'],
  ['🇦🇪', 'emirates', 'uae', 'dubai'],
  ['🇸🇦', 'saudi', 'arabia'],
  ['🇲🇦', 'morocco', 'maroc'],
  ['🇩🇿', 'algeria', 'algérie'],
  ['🇹🇳', 'tunisia', 'tunisie'],
  ['🇪🇬', 'egypt'],
];
const WORLD = '🌍';
const MOST_FLAGS = 6;

/** The flag of the country that a category of channels is about. */
export function categoryFlag(name: string) {
  const wanted = name.trim().toLowerCase();
  return FLAGS.find(([, ...words]) => words.some((word) => wanted.includes(word)))?.[0] ?? WORLD;
}

/** A few categories, of as many countries as possible. */
export function sampleCategoryFlags<Category extends { name: string }>(categories: readonly Category[]) {
  const byFlag = new Map<string, Category>();
  for (const category of categories) {
    const flag = categoryFlag(category.name);
    if (!byFlag.has(flag)) byFlag.set(flag, category);
    if (byFlag.size === MOST_FLAGS) break;
  }
  const sample = [...byFlag.values()];
  const others = categories.filter((category) => !sample.includes(category));
  return [...sample, ...others].slice(0, MOST_FLAGS);
}
