import type { IconType } from 'react-icons';
import {
  MdAnimation,
  MdAutoFixHigh,
  MdBolt,
  MdEmojiEvents,
  MdExplore,
  MdFavorite,
  MdFingerprint,
  MdLocalMovies,
  MdMovieCreation,
  MdNightsStay,
  MdPerson,
  MdPublic,
  MdRocketLaunch,
  MdSentimentVerySatisfied,
  MdSportsSoccer,
  MdTheaterComedy,
} from 'react-icons/md';
import { genreKeyOf } from '#features/metadata';

const ARTWORK: readonly [tags: readonly string[], icon: IconType, colour: string][] = [
  [['Action'], MdBolt, '#ffb627'],
  [['Acteur', 'Actor'], MdPerson, '#f4a988'],
  [['Animation'], MdAnimation, '#5eead4'],
  [['Aventure', 'Adventure'], MdExplore, '#86efac'],
  [['Classiques', 'Classics'], MdLocalMovies, '#e7d3a7'],
  [['Comédie', 'Comedy'], MdSentimentVerySatisfied, '#fde047'],
  [['Documentaire', 'Documentary'], MdPublic, '#7dd3fc'],
  [['Drame', 'Drama'], MdTheaterComedy, '#c4b5fd'],
  [['Fantastique', 'Fantasy'], MdAutoFixHigh, '#f0abfc'],
  [['Horreur', 'Horror'], MdNightsStay, '#f87171'],
  [['Romance'], MdFavorite, '#ff6b9d'],
  [['Réalisateur', 'Director'], MdMovieCreation, '#d7dae7'],
  [['Sci-Fi'], MdRocketLaunch, '#67e8f9'],
  [['Sport', 'Sports'], MdSportsSoccer, '#6ee7b7'],
  [['Thriller'], MdFingerprint, '#fda4af'],
  [['Top 10'], MdEmojiEvents, '#ffd166'],
];

/**
 * The small picture of a well-known tag or genre, as large as the text around it
 * allows. Other tags have none.
 */
export function TagArtwork({ tag }: { tag: string }) {
  const genre = genreKeyOf(tag);
  const isOf = (known: string) => known === tag || (genre !== null && genreKeyOf(known) === genre);
  const [, Icon, colour] = ARTWORK.find(([tags]) => tags.some(isOf)) ?? [];
  return Icon && <Icon aria-hidden size="1.35em" style={{ color: colour }} />;
}
