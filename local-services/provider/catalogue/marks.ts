import type { Language } from '../../words.ts';
import type { Theme } from '../../world.ts';

export type Quality = 'SD' | 'HD' | 'FHD' | '4K';

/** The provider's country prefixes, deliberately inconsistent. */
export const COUNTRY_MARKS: Record<string, { name: string; mark: string }> = {
  FR: { name: 'FRANCE', mark: 'FR| ' },
  GB: { name: 'UNITED KINGDOM', mark: '|UK| ' },
  US: { name: 'USA', mark: 'US: ' },
  ES: { name: 'ESPAÑA', mark: 'ES - ' },
  PT: { name: 'PORTUGAL', mark: 'PT | ' },
  BR: { name: 'BRASIL', mark: 'BR: ' },
  MA: { name: 'ARABIC', mark: 'AR | ' },
  DE: { name: 'DEUTSCHLAND', mark: 'DE: ' },
  IT: { name: 'ITALIA', mark: 'IT| ' },
  BE: { name: 'BELGIQUE', mark: '|BE| ' },
  AE: { name: 'ARABIC VIP', mark: 'AR - ' },
  CA: { name: 'CANADA', mark: 'CA: ' },
};

export const THEME_WORDS: Record<string, Record<Theme, string>> = {
  fr: words('GÉNÉRALISTES|INFO|SPORTS ᴴᴰ|CINÉMA ★|ENFANTS|DOCUMENTAIRES|MUSIQUE'),
  en: words('ENTERTAINMENT|NEWS|SPORTS FHD|MOVIES ★|KIDS|DOCUMENTARY|MUSIC'),
  es: words('GENERAL|NOTICIAS|DEPORTES ᶠᴴᴰ|CINE|INFANTIL|DOCUMENTALES|MÚSICA'),
  pt: words('ABERTOS|NOTÍCIAS|ESPORTES HD|FILMES & SÉRIES|INFANTIL|DOCUMENTÁRIOS|MÚSICA'),
  ar: words(
    'عام | General|أخبار | News|رياضة | Sports|أفلام | Cinema|أطفال | Kids|وثائقي | Documentary|موسيقى | Music',
    /(?<! )\|(?! )/,
  ),
  de: words('VOLLPROGRAMM|NACHRICHTEN|SPORT HEVC|KINO|KINDER|DOKU|MUSIK'),
  it: words('INTRATTENIMENTO|NOTIZIE|SPORT|CINEMA (HD)|BAMBINI|DOCUMENTARI|MUSICA'),
};

function words(text: string, between: string | RegExp = '|'): Record<Theme, string> {
  const [general, news, sport, film, kids, documentary, music] = text.split(between) as [
    ...[string, string, string, string, string, string, string],
  ];
  return { general, news, sport, film, kids, documentary, music };
}

export const LIVE_QUALITY_MARKS: Record<Quality, readonly string[]> = {
  SD: ['', ' SD', ' LOW', ''],
  HD: [' HD', ' ᴴᴰ', ' 720p', ' HD ◉'],
  FHD: [' FHD', ' ᶠᴴᴰ', ' 1080p', ' FHD 50 FPS'],
  '4K': [' 4K', ' 4K ᵁᴴᴰ', ' UHD', ' 4K HDR'],
};
export const FILM_QUALITY_MARKS: Record<Quality, readonly string[]> = {
  SD: ['', ''],
  HD: ['', ' HD'],
  FHD: [' FHD', ' 1080p'],
  '4K': [' [4K]', ' 4K HDR'],
};

export const FILM_LANGUAGES: readonly Language[] = ['fr', 'en', 'es', 'pt', 'ar'];
export const LANGUAGE_MARKS: Record<Language, readonly string[]> = {
  fr: ['FR - ', '|FR| ', '', 'VF | '],
  en: ['EN - ', '|EN| ', '', 'EN: '],
  es: ['ES - ', '|ES| ', 'ES| ', ''],
  pt: ['PT - ', '|PT| ', 'BR - ', ''],
  ar: ['AR - ', '|AR| ', 'AR| ', 'AR: '],
};

/** Lists come with section heads that look like channels. */
export const sectionHead = (text: string) => `##### ${text} #####`;
