export type FilmQuote = readonly [line: string, film: string, year: number];

const ENGLISH: readonly FilmQuote[] = [
  ['May the Force be with you.', 'Star Wars', 1977],
  ['I’ll be back.', 'The Terminator', 1984],
  ['Hasta la vista, baby.', 'Terminator 2', 1991],
  ['Life is like a box of chocolates.', 'Forrest Gump', 1994],
  ['I’m gonna make him an offer he can’t refuse.', 'The Godfather', 1972],
  ['Why so serious?', 'The Dark Knight', 2008],
  ['I see dead people.', 'The Sixth Sense', 1999],
  ['You talkin’ to me?', 'Taxi Driver', 1976],
  ['No, I am your father.', 'The Empire Strikes Back', 1980],
  ['Keep your friends close, but your enemies closer.', 'The Godfather Part II', 1974],
  ['Here’s looking at you, kid.', 'Casablanca', 1942],
  ['After all, tomorrow is another day!', 'Gone with the Wind', 1939],
  ['I’m the king of the world!', 'Titanic', 1997],
  ['Houston, we have a problem.', 'Apollo 13', 1995],
  ['Do, or do not. There is no try.', 'The Empire Strikes Back', 1980],
  ['There is no spoon.', 'The Matrix', 1999],
  ['You do not talk about Fight Club.', 'Fight Club', 1999],
  ['You shall not pass!', 'The Lord of the Rings', 2001],
  ['With great power comes great responsibility.', 'Spider-Man', 2002],
  ['I love you 3000.', 'Avengers: Endgame', 2019],
  ['I am Iron Man.', 'Iron Man', 2008],
];
const FRENCH: readonly FilmQuote[] = [
  ['Que la Force soit avec toi.', 'Star Wars', 1977],
  ['Je reviendrai.', 'Terminator', 1984],
  ['Hasta la vista, baby.', 'Terminator 2', 1991],
  ['La vie, c’est comme une boîte de chocolats.', 'Forrest Gump', 1994],
  ['Je vais lui faire une offre qu’il ne pourra pas refuser.', 'Le Parrain', 1972],
  ['Pourquoi cet air si sérieux ?', 'The Dark Knight', 2008],
  ['Je vois des gens qui sont morts.', 'Sixième Sens', 1999],
  ['C’est à moi que tu parles ?', 'Taxi Driver', 1976],
  ['Je suis ton père.', 'L’Empire contre-attaque', 1980],
  ['Garde tes amis près de toi, et tes ennemis plus près encore.', 'Le Parrain 2', 1974],
  ['Après tout, demain est un autre jour !', 'Autant en emporte le vent', 1939],
  ['Je suis le maître du monde !', 'Titanic', 1997],
  ['Houston, on a un problème.', 'Apollo 13', 1995],
  ['Fais-le, ou ne le fais pas. Il n’y a pas d’essai.', 'L’Empire contre-attaque', 1980],
  ['La cuillère n’existe pas.', 'Matrix', 1999],
  ['Il est interdit de parler du Fight Club.', 'Fight Club', 1999],
  ['Vous ne passerez pas !', 'Le Seigneur des Anneaux', 2001],
  ['Un grand pouvoir implique de grandes responsabilités.', 'Spider-Man', 2002],
  ['Je t’aime plus que trois fois mille.', 'Avengers: Endgame', 2019],
  ['Je suis Iron Man.', 'Iron Man', 2008],
];

/** In a new random order at each call. */
export const filmQuotes = (language: string) =>
  (language === 'fr' ? FRENCH : ENGLISH)
    .map((quote) => ({ quote, rank: Math.random() }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ quote }) => quote);
