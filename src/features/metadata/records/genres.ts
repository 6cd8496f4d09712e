import type { TFunction } from 'i18next';

/** For each genre, its TMDB ids and then its names in the supported languages. */
const GENRES = {
  action:
    '28|10759|action|action & adventure|action & aventure|ação|ação & aventura|acción|acción & aventura|حركة',
  adventure: '12|adventure|aventure|aventura|مغامرة',
  animation: '16|animation|animação|animación|رسوم متحركة',
  comedy: '35|comedy|comédie|comédia|comedia|كوميديا',
  crime: '80|crime|policier|crimen|جريمة',
  documentary: '99|documentary|documentaire|documentário|documental|وثائقي',
  drama: '18|drama|drame|دراما',
  family: '10751|10762|family|familial|famille|família|familia|عائلي',
  fantasy: '14|fantasy|fantastique|fantasia|fantasía|فانتازيا',
  history: '36|history|histoire|história|historia|تاريخ',
  horror: '27|horror|horreur|terror|رعب',
  music: '10402|music|musique|música|موسيقى',
  mystery: '9648|mystery|mystère|mistério|misterio|غموض',
  romance: '10749|romance|رومانسي',
  sciFi:
    '878|10765|science fiction|sci-fi|sci-fi & fantasy|science-fiction|science-fiction & fantastique|ficção científica|ficcao cientifica|ficção científica & fantasia|ciencia ficción|ciencia ficción & fantasía|خيال علمي',
  tvMovie: '10770|tv movie|téléfilm|telefilme|filme de tv|película de tv|pelicula de tv|فيلم تلفزيوني',
  thriller: '53|thriller|suspense|إثارة',
  war: '10752|10768|war|war & politics|guerre|guerre & politique|bélico|belico|guerra & política|حرب',
  western: '37|western|faroeste|غربي',
  biography: 'biography|biographie|biografia|biografía|السيرة',
  musical: 'musical|موسيقي',
  sport: 'sport|sports|desporto|esporte|deporte|رياضة',
  superhero: 'superhero|super-héros|super-heros|super-herói|super-heroi|superhéroe|superheroe|بطل خارق',
};
export type GenreKey = keyof typeof GENRES;

const KEYS = new Map(
  Object.entries(GENRES).flatMap(([key, names]) => names.split('|').map((name) => [name, key as GenreKey])),
);

/** Recognises a genre by its TMDB id (28 or "28") or by its name in any supported language. */
export const genreKeyOf = (genre: string | number) => KEYS.get(String(genre).trim().toLowerCase()) ?? null;

/** Translates a genre. An unknown name is returned as it is; an unknown id gives an empty text. */
export function genreLabel(t: TFunction, genre: string | number) {
  const key = genreKeyOf(genre);
  if (key) return t(`genre.${key}`);
  return /^\d+$/.test(String(genre)) ? '' : String(genre);
}

/** The labels to show for a title's genres, without repeats or blanks. */
export const genreLabels = (t: TFunction, genres: readonly (string | number)[]) =>
  [...new Set(genres.map((genre) => genreLabel(t, genre)))].filter((label) => label !== '');
