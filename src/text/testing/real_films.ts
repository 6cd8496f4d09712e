/**
 * Film rows as public lists name them, with what must be read from each. Invented names hide most of these habits.
 * `FILMS` holds the facts that a film database knows of them, namesakes and near misses included.
 */

export interface FilmFacts {
  readonly id: number;
  readonly title: string;
  readonly year: number;
  /** Language of the original, and the names in other languages. */
  readonly language: string;
  readonly names: Readonly<Record<string, string>>;
  readonly votes: number;
}

const film = (
  id: number,
  title: string,
  year: number,
  votes: number,
  names: Record<string, string> = {},
  language = 'en',
): FilmFacts => ({ id, title, year, votes, names, language });

export const FILMS = {
  dune1984: film(841, 'Dune', 1984, 3100, { es: 'Duna', ar: 'كثيب' }),
  dune2021: film(438631, 'Dune', 2021, 13000, {
    es: 'Duna',
    pt: 'Duna',
    ar: 'كثيب',
    fr: 'Dune : Première partie',
  }),
  dune2: film(693134, 'Dune: Part Two', 2024, 7000, {
    fr: 'Dune : Deuxième partie',
    es: 'Duna: Parte dos',
    pt: 'Duna: Parte 2',
    ar: 'كثيب: الجزء الثاني',
  }),
  inception: film(27205, 'Inception', 2010, 37000, { es: 'Origen', pt: 'A Origem', ar: 'استهلال' }),
  frenchDispatch: film(542178, 'The French Dispatch', 2021, 2600, { es: 'La crónica francesa' }),
  frenchKiss: film(397, 'French Kiss', 1995, 1000),
  kiss: film(90001, 'Kiss', 1998, 20),
  ultraviolet: film(9707, 'Ultraviolet', 2006, 1900, { fr: 'Ultra Violet' }),
  summer: film(19913, '(500) Days of Summer', 2009, 10000, { fr: '(500) jours ensemble' }),
  bladeRunner: film(78, 'Blade Runner', 1982, 14000),
  bladeRunner2049: film(335984, 'Blade Runner 2049', 2017, 14000),
  war1917: film(530915, '1917', 2019, 12000),
  y2012: film(14161, '2012', 2009, 12000),
  odyssey: film(62, '2001: A Space Odyssey', 1968, 12000, { fr: "2001 : L'Odyssée de l'espace" }),
  wonderWoman: film(297762, 'Wonder Woman', 2017, 20000),
  wonderWoman1984: film(464052, 'Wonder Woman 1984', 2020, 8000),
  deathRace: film(13282, 'Death Race 2000', 1975, 600, { fr: "La Course à la mort de l'an 2000" }),
  insideOut: film(150540, 'Inside Out', 2015, 23000, { fr: 'Vice-versa' }),
  insideOut2: film(1022789, 'Inside Out 2', 2024, 6000, { fr: 'Vice-versa 2' }),
  maverick: film(361743, 'Top Gun: Maverick', 2022, 10000),
  topGun: film(744, 'Top Gun', 1986, 8000),
  noWayHome: film(634649, 'Spider-Man: No Way Home', 2021, 21000),
  spiderMan: film(557, 'Spider-Man', 2002, 19000),
  wick4: film(603692, 'John Wick: Chapter 4', 2023, 7000, { fr: 'John Wick : Chapitre 4' }),
  wick: film(245891, 'John Wick', 2014, 19000),
  amelie: film(194, 'Amélie', 2001, 11000, { fr: "Le Fabuleux Destin d'Amélie Poulain" }, 'fr'),
  alien: film(348, 'Alien', 1979, 14000),
  alien3: film(8077, 'Alien³', 1992, 5500),
  f9: film(385128, 'F9', 2021, 7000, { fr: 'Fast & Furious 9', xx: 'F9: The Fast Saga' }),
  it: film(346364, 'It', 2017, 19000, { fr: 'Ça' }),
  it2: film(474350, 'It Chapter Two', 2019, 9000, { fr: 'Ça : Chapitre 2' }),
  us: film(458723, 'Us', 2019, 7500),
  rec: film(8329, '[REC]', 2007, 4000, {}, 'es'),
  rec2: film(10664, '[REC]²', 2009, 2000, {}, 'es'),
  wallE: film(10681, 'WALL·E', 2008, 19000),
  seven: film(807, 'Se7en', 1995, 21000, { fr: 'Seven' }),
  et: film(601, 'E.T. the Extra-Terrestrial', 1982, 11500, { fr: "E.T., l'extra-terrestre" }),
  swat: film(9257, 'S.W.A.T.', 2003, 2800),
  avatar: film(19995, 'Avatar', 2009, 32000),
  godfather2: film(240, 'The Godfather Part II', 1974, 12500, { fr: 'Le Parrain, 2ᵉ partie' }),
  intouchables: film(77338, 'The Intouchables', 2011, 17000, { fr: 'Intouchables', es: 'Intocable' }, 'fr'),
  oppenheimer: film(872585, 'Oppenheimer', 2023, 9500, { ar: 'أوبنهايمر' }),
  barbie: film(346698, 'Barbie', 2023, 9500),
  johnnyEnglish: film(9486, 'Johnny English', 2003, 4800),
  goodGerman: film(182, 'The Good German', 2006, 400),
  uncutGems: film(473033, 'Uncut Gems', 2019, 6000),
  cam: film(540901, 'Cam', 2018, 1300),
  brother2: film(20992, 'Brother 2', 2000, 500, { ru: 'Брат 2' }, 'ru'),
  drMad: film(90002, 'The Back-up Plan', 2010, 1700),
  lotr: film(120, 'The Lord of the Rings: The Fellowship of the Ring', 2001, 25000, {
    fr: "Le Seigneur des anneaux : La Communauté de l'anneau",
    de: 'Der Herr der Ringe - Die Gefährten',
  }),
  lifeIsBeautiful: film(637, 'Life Is Beautiful', 1997, 13000, { it: 'La vita è bella' }, 'it'),
  joker: film(475557, 'Joker', 2019, 25000),
  redNotice: film(512195, 'Red Notice', 2021, 5500, { ar: 'إشعار أحمر' }),
  encanto: film(568124, 'Encanto', 2021, 9500, { fr: 'Encanto, la fantastique famille Madrigal' }),
  killers: film(466420, 'Killers of the Flower Moon', 2023, 3700),
  grinch: film(360920, 'The Grinch', 2018, 4200, { fr: 'Le Grinch' }),
  grinch2000: film(8871, 'How the Grinch Stole Christmas', 2000, 7000, { fr: 'Le Grinch' }),
  saw3d: film(41439, 'Saw 3D', 2010, 3000),
  saw: film(176, 'Saw', 2004, 9000),
  argentina: film(714888, 'Argentina, 1985', 2022, 900, {}, 'es'),
  coda: film(776503, 'CODA', 2021, 2300),
  pk: film(297222, 'PK', 2014, 1500, {}, 'hi'),
  oldboy: film(670, 'Oldboy', 2003, 9000, {}, 'ko'),
  oldboy2013: film(87516, 'Oldboy', 2013, 2400),
  // Two films of one name that are about equally well known.
  deadlyNight: film(90003, 'Crash', 1996, 1500),
  crash: film(1640, 'Crash', 2004, 3400),
  // Two of one name, one of them French.
  taxi: film(2330, 'Taxi', 1998, 2900, {}, 'fr'),
  taxi2004: film(11045, 'Taxi', 2004, 1600),
} as const;

export type FilmKey = keyof typeof FILMS;

export interface FilmRow {
  readonly name: string;
  readonly title: string;
  readonly year: number | null;
  readonly languages: readonly string[];
  /** Null when the name gives none. */
  readonly quality: string | null;
  /** Null when the name fits several films equally well. */
  readonly film: FilmKey | null;
}

const row = (
  film: FilmKey | null,
  name: string,
  title: string,
  year: number | null = null,
  languages = '',
  quality: string | null = null,
): FilmRow => ({ name, title, year, languages: languages.split(' ').filter(Boolean), quality, film });

export const FILM_ROWS: readonly FilmRow[] = [
  // Languages in front
  row('inception', '|FR| Inception (2010) [4K]', 'Inception', 2010, 'fr', '4K'),
  row('inception', 'FR - Inception 4K HDR', 'Inception', null, 'fr', '4K'),
  row('inception', 'EN: Inception FHD', 'Inception', null, 'en', 'FHD'),
  row('inception', '[FR] Inception [2010]', 'Inception', 2010, 'fr'),
  row('inception', 'VOD FR | Inception', 'Inception', null, 'fr'),
  row('inception', 'FR| INCEPTION VOSTFR', 'INCEPTION', null, 'fr vostfr'),
  row('inception', '🇫🇷 Inception (2010)', 'Inception', 2010, 'fr'),
  row('inception', 'fr - Inception', 'Inception', null, 'fr'),
  row('dune2021', '4K-FR - Dune (2021)', 'Dune', 2021, 'fr', '4K'),
  row('dune2021', '┃FR┃ Dune - 2021', 'Dune', 2021, 'fr'),
  row('dune2021', 'FR ✪ Dune 2021', 'Dune', 2021, 'fr'),
  row('dune2021', 'EN • Dune 2021 ᴴᴰ', 'Dune', 2021, 'en', 'HD'),
  row('dune2021', 'AR - كثيب 2021', 'كثيب', 2021, 'ar'),
  row('dune2021', 'ES| Duna (2021) [CASTELLANO]', 'Duna', 2021, 'es'),
  row('dune2021', 'DE: Dune (2021) GERMAN', 'Dune', 2021, 'de'),
  row('brother2', 'RU - Брат 2 (2000)', 'Брат 2', 2000, 'ru'),
  row(
    'lotr',
    'DE - Der Herr der Ringe - Die Gefährten (2001)',
    'Der Herr der Ringe - Die Gefährten',
    2001,
    'de',
  ),
  row('lifeIsBeautiful', 'IT - La vita è bella (1997)', 'La vita è bella', 1997, 'it'),
  row('oppenheimer', 'EN - FR - Oppenheimer (2023)', 'Oppenheimer', 2023, 'en fr'),
  // Platforms in front
  row('encanto', 'D+ - Encanto (2021)', 'Encanto', 2021),
  row('redNotice', 'NF - Red Notice', 'Red Notice'),
  row('redNotice', '[NETFLIX] Red Notice', 'Red Notice'),
  row('redNotice', 'NF| Red Notice 4K', 'Red Notice', null, '', '4K'),
  row('redNotice', '4K-NF - Red Notice (2021)', 'Red Notice', 2021, '', '4K'),
  row('joker', 'SC - Joker (2019)', 'Joker', 2019),
  row('joker', 'NORDIC | Joker (2019)', 'Joker', 2019, 'sv'),
  row('oppenheimer', 'TOP | Oppenheimer IMDB 8.3', 'Oppenheimer'),
  row('killers', 'A+ - Killers of the Flower Moon (2023)', 'Killers of the Flower Moon', 2023),
  // Years without brackets
  row('insideOut2', 'Inside Out 2 2024', 'Inside Out 2', 2024),
  row('insideOut2', 'FR - Vice-versa 2 - 2024 MULTI', 'Vice-versa 2', 2024, 'fr multi'),
  row('barbie', 'Barbie | 2023 | 1080p', 'Barbie', 2023, '', 'FHD'),
  row('bladeRunner2049', 'Blade Runner 2049', 'Blade Runner 2049'),
  row('bladeRunner2049', 'Blade Runner 2049 2017 4K', 'Blade Runner 2049', 2017, '', '4K'),
  row('bladeRunner', 'Blade Runner (1982)', 'Blade Runner', 1982),
  row('war1917', '1917', '1917'),
  row('war1917', 'EN - 1917 (2019) FHD', '1917', 2019, 'en', 'FHD'),
  row('y2012', '2012 2009 MULTI', '2012', 2009, 'multi'),
  row('odyssey', "FR - 2001 : L'Odyssée de l'espace (1968)", "2001 : L'Odyssée de l'espace", 1968, 'fr'),
  row('wonderWoman1984', 'Wonder Woman 1984', 'Wonder Woman 1984'),
  row('wonderWoman1984', 'Wonder Woman 1984 (2020) 4K', 'Wonder Woman 1984', 2020, '', '4K'),
  row('deathRace', 'Death Race 2000', 'Death Race 2000'),
  row('argentina', 'Argentina, 1985', 'Argentina, 1985'),
  // Names of files
  row('dune2', 'Dune.Part.Two.2024.1080p.BluRay.x264', 'Dune Part Two', 2024, '', 'FHD'),
  row(
    'dune2',
    'Dune.Part.Two.2024.MULTi.2160p.WEB-DL.DDP5.1.Atmos.H.265-GRP.mkv',
    'Dune Part Two',
    2024,
    'multi',
    '4K',
  ),
  row('barbie', 'Barbie.2023.TRUEFRENCH.HDLight.1080p', 'Barbie', 2023, 'fr', 'FHD'),
  row('barbie', 'Barbie_2023_FRENCH_720p', 'Barbie', 2023, 'fr', 'HD'),
  row('swat', 'S.W.A.T.2003.1080p.BluRay', 'S.W.A.T.', 2003, '', 'FHD'),
  row('et', 'E.T.the.Extra-Terrestrial.1982.1080p', 'E.T. the Extra-Terrestrial', 1982, '', 'FHD'),
  row('bladeRunner2049', 'Blade.Runner.2049.2017.MULTi.1080p', 'Blade Runner 2049', 2017, 'multi', 'FHD'),
  row('joker', 'Joker [2019] [1080p] [WEBRip] [5.1]', 'Joker', 2019, '', 'FHD'),
  row('joker', 'Joker 2019 BDRip x265 10bit AC3', 'Joker', 2019),
  row('dune2', 'Dune.Part.Two.2024.German.DL.1080p.WEB.x264', 'Dune Part Two', 2024, 'de', 'FHD'),
  // Quality and language behind
  row('maverick', 'Top Gun: Maverick (2022) HDLight', 'Top Gun: Maverick', 2022),
  row('maverick', 'Top Gun Maverick TRUEFRENCH 1080p', 'Top Gun Maverick', null, 'fr', 'FHD'),
  row('maverick', 'Top Gun: Maverick ⁴ᴷ', 'Top Gun: Maverick', null, '', '4K'),
  row('maverick', 'Top Gun: Maverick ᴜʜᴅ', 'Top Gun: Maverick', null, '', '4K'),
  row(
    'noWayHome',
    'Spider-Man: No Way Home 2021 MULTI 1080p',
    'Spider-Man: No Way Home',
    2021,
    'multi',
    'FHD',
  ),
  row('noWayHome', 'Spider-Man No Way Home (2021) (VOSTFR)', 'Spider-Man No Way Home', 2021, 'vostfr'),
  row('wick4', 'John Wick: Chapter 4 [MULTI-SUB] (2023)', 'John Wick: Chapter 4', 2023, 'multi'),
  row('wick4', 'FR - John Wick : Chapitre 4 VFF', 'John Wick : Chapitre 4', null, 'fr'),
  row('dune2', 'PT - Duna: Parte 2 (2024) Legendado', 'Duna: Parte 2', 2024, 'pt'),
  row('intouchables', 'Intouchables (2011) FR', 'Intouchables', 2011, 'fr'),
  row('intouchables', 'ES - Intocable (2011) LATINO', 'Intocable', 2011, 'es'),
  row('joker', 'Joker (2019) Türkçe Dublaj', 'Joker', 2019, 'tr'),
  row('joker', 'AR - Joker مترجم (2019)', 'Joker', 2019, 'ar'),
  row('joker', 'Joker (2019) [Hindi Dubbed]', 'Joker', 2019, 'hi'),
  row('joker', 'Joker 2019 Hindi Dubbed 1080p', 'Joker', 2019, 'hi', 'FHD'),
  row('joker', 'Joker (2019) SWESUB', 'Joker', 2019),
  row('joker', '🔥 Joker (2019)', 'Joker', 2019),
  row('avatar', 'Avatar (2009) 3D', 'Avatar', 2009, '', '3D'),
  row('avatar', 'Avatar (2009) 3D SBS', 'Avatar', 2009, '', '3D'),
  row('avatar', 'Avatar IMAX 4K', 'Avatar', null, '', 'IMAX 4K'),
  row('avatar', 'Avatar (2009) Backup', 'Avatar', 2009),
  // Words that look like marks
  row('frenchDispatch', 'The French Dispatch', 'The French Dispatch'),
  row('frenchDispatch', 'THE FRENCH DISPATCH (2021) 4K', 'THE FRENCH DISPATCH', 2021, '', '4K'),
  row('frenchKiss', 'FR - French Kiss', 'French Kiss', null, 'fr'),
  row('kiss', 'FR - Kiss', 'Kiss', null, 'fr'),
  row('ultraviolet', 'FR - Ultra Violet (2006)', 'Ultra Violet', 2006, 'fr'),
  row('summer', '(500) Days of Summer', '(500) Days of Summer'),
  row('summer', 'EN - (500) Days of Summer (2009) [1080]', '(500) Days of Summer', 2009, 'en', 'FHD'),
  row('godfather2', 'The Godfather (Part II) (1974)', 'The Godfather (Part II)', 1974),
  row('us', 'US (2019)', 'US', 2019),
  row('us', 'FR - Us (2019)', 'Us', 2019, 'fr'),
  row('it', 'It (2017)', 'It', 2017),
  row('it2', 'IT: Chapter Two (2019)', 'IT: Chapter Two', 2019),
  row('rec', '[REC] (2007)', '[REC]', 2007),
  row('rec2', 'ES - [REC] 2 (2009)', '[REC] 2', 2009, 'es'),
  row('johnnyEnglish', 'Johnny English 4K', 'Johnny English', null, '', '4K'),
  row('goodGerman', 'The Good German HD', 'The Good German', null, '', 'HD'),
  row('uncutGems', 'NF - Uncut Gems', 'Uncut Gems'),
  row('cam', 'Cam (2018) HD', 'Cam', 2018, '', 'HD'),
  row('drMad', 'The Back-up Plan (2010)', 'The Back-up Plan', 2010),
  row('saw3d', 'Saw 3D (2010)', 'Saw 3D', 2010),
  row('coda', 'CODA (2021)', 'CODA', 2021),
  row('pk', 'Hindi | PK', 'PK', null, 'hi'),
  row('pk', 'IN - PK (2014)', 'PK', 2014, 'hi'),
  // Punctuation
  row('wallE', 'WALL-E (2008)', 'WALL-E', 2008),
  row('et', "FR - E.T. l'extra-terrestre (1982)", "E.T. l'extra-terrestre", 1982, 'fr'),
  row('alien3', 'Alien 3 (1992)', 'Alien 3', 1992),
  row('f9', 'F9 The Fast Saga (2021)', 'F9 The Fast Saga', 2021),
  row(
    'amelie',
    'FR - Le Fabuleux Destin d&#039;Amelie Poulain',
    "Le Fabuleux Destin d'Amelie Poulain",
    null,
    'fr',
  ),
  row('godfather2', 'FR - Le Parrain, 2e partie (1974)', 'Le Parrain, 2e partie', 1974, 'fr'),
  row('seven', 'FR - Seven (1995)', 'Seven', 1995, 'fr'),
  // Films of one name
  row('dune1984', 'Dune (1984)', 'Dune', 1984),
  row('oldboy', 'Oldboy', 'Oldboy'),
  row('taxi', 'FR - Taxi', 'Taxi', null, 'fr'),
  row(null, 'Crash', 'Crash'),
  row('crash', 'Crash (2004)', 'Crash', 2004),
  row('grinch', 'FR - Le Grinch (2018)', 'Le Grinch', 2018, 'fr'),
];
