/**
 * Well-known titles with their true genres, for judging what a wish finds. A list files each in one category, that of
 * the first word behind its name. "#" marks what the title is about, "@" who made it or plays in it.
 */

export interface KnownTitle {
  kind: 'movie' | 'tv';
  /** In the language of the list, where it has another name there. */
  nameIn: (language: string) => string;
  year: number;
  filedAs: string;
  rating: number;
  /** Genres, and marks with their sign. */
  facts: readonly string[];
  people: readonly string[];
}

const FILMS = `
The Shawshank Redemption (1994) drama crime 8.7 @Tim_Robbins @Morgan_Freeman; fr Les Évadés; es Cadena perpetua
The Godfather (1972) crime drama 8.7 @Marlon_Brando @Al_Pacino; fr Le Parrain; es El padrino; pt O Poderoso Chefão; ar العراب
Schindler's List (1993) drama war 8.6 @Liam_Neeson @Steven_Spielberg; fr La Liste de Schindler
12 Angry Men (1957) drama 8.5; fr 12 hommes en colère
The Green Mile (1999) drama fantasy crime 8.5 @Tom_Hanks; fr La Ligne verte
Forrest Gump (1994) drama comedy romance 8.5 @Tom_Hanks @Robin_Wright
Fight Club (1999) drama thriller 8.4 @Brad_Pitt @Edward_Norton
A Star Is Born (2018) drama romance 7.5 #music @Lady_Gaga
Manchester by the Sea (2016) drama 7.5
Bohemian Rhapsody (2018) drama 8.0 #music @Rami_Malek
Whiplash (2014) drama 8.4 #music @Miles_Teller
Rocky (1976) drama 7.8 #boxing @Sylvester_Stallone
The Dark Knight (2008) action crime thriller 8.5 #superheroes @Christian_Bale @Christopher_Nolan
Gladiator (2000) action drama adventure 8.2 @Russell_Crowe
Heat (1995) action crime drama 7.9 @Al_Pacino @Robert_De_Niro
Die Hard (1988) action thriller 7.8 @Bruce_Willis; fr Piège de cristal; es Jungla de cristal
Mad Max: Fury Road (2015) action adventure scienceFiction 7.6 @Tom_Hardy
John Wick (2014) action thriller 7.4 @Keanu_Reeves
Mission: Impossible - Fallout (2018) action adventure 7.4 @Tom_Cruise
Top Gun: Maverick (2022) action drama 8.2 @Tom_Cruise
The Avengers (2012) action adventure scienceFiction 7.7 #superheroes @Robert_Downey_Jr.
Spider-Man (2002) action scienceFiction 7.3 #superheroes @Tobey_Maguire
Raiders of the Lost Ark (1981) adventure action 7.9 @Harrison_Ford @Steven_Spielberg; fr Les Aventuriers de l'arche perdue
Pirates of the Caribbean: The Curse of the Black Pearl (2003) adventure fantasy action 7.8 #pirates @Johnny_Depp; fr Pirates des Caraïbes : La Malédiction du Black Pearl; es Piratas del Caribe: La maldición de la Perla Negra; pt Piratas do Caribe: A Maldição do Pérola Negra; ar قراصنة الكاريبي
Jurassic Park (1993) adventure scienceFiction 7.9 #dinosaurs @Steven_Spielberg
Jumanji (1995) adventure fantasy family 7.2 @Robin_Williams
The Lord of the Rings: The Fellowship of the Ring (2001) fantasy adventure action 8.4; fr Le Seigneur des anneaux : La Communauté de l'anneau; es El señor de los anillos: La comunidad del anillo; pt O Senhor dos Anéis: A Sociedade do Anel; ar سيد الخواتم
Harry Potter and the Philosopher's Stone (2001) fantasy adventure family 7.9 #magic; fr Harry Potter à l'école des sorciers; es Harry Potter y la piedra filosofal; pt Harry Potter e a Pedra Filosofal; ar هاري بوتر وحجر الفيلسوف
Pan's Labyrinth (2006) fantasy drama war 7.7; fr Le Labyrinthe de Pan; es El laberinto del fauno; pt O Labirinto do Fauno
The Hangover (2009) comedy 7.3 @Bradley_Cooper; fr Very Bad Trip; es Resacón en Las Vegas; pt Se Beber, Não Case!
Superbad (2007) comedy 7.2
The Intouchables (2011) comedy drama 8.3 #french @Omar_Sy; fr Intouchables; es Intocable; pt Intocáveis
Groundhog Day (1993) comedy romance fantasy drama 7.6 @Bill_Murray; fr Un jour sans fin; es Atrapado en el tiempo; pt Feitiço do Tempo
The Grand Budapest Hotel (2014) comedy drama 8.0 @Ralph_Fiennes
Little Miss Sunshine (2006) comedy drama 7.7
Dumb and Dumber (1994) comedy 6.6 @Jim_Carrey
Airplane! (1980) comedy 7.3; fr Y a-t-il un pilote dans l'avion ?; es Aterriza como puedas
School of Rock (2003) comedy family 7.1 #music @Jack_Black
Mrs. Doubtfire (1993) comedy drama family 7.2 @Robin_Williams
Home Alone (1990) family comedy 7.4 #christmas; fr Maman, j'ai raté l'avion; es Solo en casa; pt Esqueceram de Mim
Paddington (2014) family comedy adventure 7.0
Paddington 2 (2017) family comedy adventure 7.5
E.T. the Extra-Terrestrial (1982) family scienceFiction adventure 7.5 #aliens @Steven_Spielberg
Matilda (1996) family comedy fantasy 7.2
Charlie and the Chocolate Factory (2005) family comedy fantasy 7.1 @Johnny_Depp
Marley & Me (2008) family comedy drama 7.2 #dogs; fr Marley et moi; es Una pareja de tres; pt Marley e Eu
Elf (2003) christmas comedy family fantasy 6.6 #christmas @Will_Ferrell
The Polar Express (2004) christmas animation adventure family 6.7 #christmas @Tom_Hanks
Klaus (2019) christmas animation family comedy adventure 8.2 #christmas
Toy Story (1995) animation family comedy adventure 8.0 @Tom_Hanks
The Lion King (1994) animation family drama 8.3; fr Le Roi Lion; es El rey león; pt O Rei Leão; ar الأسد الملك
Coco (2017) animation family comedy adventure 8.2 #music
Finding Nemo (2003) animation family comedy 7.8; fr Le Monde de Nemo; es Buscando a Nemo; pt Procurando Nemo
Shrek (2001) animation comedy family fantasy 7.7
Spirited Away (2001) anime animation family fantasy 8.5 #anime; fr Le Voyage de Chihiro; es El viaje de Chihiro; pt A Viagem de Chihiro
Your Name. (2016) anime animation romance drama 8.5 #anime
Akira (1988) anime animation scienceFiction action 7.9 #anime
Demon Slayer: Mugen Train (2020) anime animation action adventure fantasy 8.2 #anime
The Notebook (2004) romance drama 7.9 @Ryan_Gosling; fr N'oublie jamais; es El diario de Noa; pt Diário de uma Paixão
Titanic (1997) romance drama 7.9 @Leonardo_DiCaprio @Kate_Winslet; ar تايتانيك
Pride & Prejudice (2005) romance drama 8.1 @Keira_Knightley; fr Orgueil et Préjugés; es Orgullo y prejuicio; pt Orgulho e Preconceito
La La Land (2016) romance comedy drama 7.9 #music @Ryan_Gosling @Emma_Stone
Notting Hill (1999) romance comedy drama 7.3 @Julia_Roberts @Hugh_Grant
Love Actually (2003) romance comedy drama 7.1 #christmas @Hugh_Grant
Dirty Dancing (1987) romance drama 7.5 #dance
Before Sunrise (1995) romance drama 7.9
The Exorcist (1973) horror 7.7; fr L'Exorciste; es El exorcista; pt O Exorcista
The Conjuring (2013) horror thriller 7.5
It (2017) horror 7.2; fr Ça
A Nightmare on Elm Street (1984) horror 7.3
Get Out (2017) horror mystery thriller 7.6
Hereditary (2018) horror mystery thriller 7.3
Shaun of the Dead (2004) horror comedy 7.5 #zombies
Bram Stoker's Dracula (1992) horror romance 7.4 #vampires @Keanu_Reeves; fr Dracula; es Drácula de Bram Stoker; ar دراكولا
Interview with the Vampire (1994) horror drama fantasy 7.4 #vampires @Tom_Cruise @Brad_Pitt; fr Entretien avec un vampire; es Entrevista con el vampiro; pt Entrevista com o Vampiro; ar مقابلة مع مصاص الدماء
World War Z (2013) horror action scienceFiction thriller 6.8 #zombies @Brad_Pitt
Zombieland (2009) comedy horror 7.3 #zombies @Emma_Stone; fr Bienvenue à Zombieland; es Bienvenidos a Zombieland; pt Zumbilândia; ar أرض الزومبي
Sharknado (2013) horror scienceFiction 4.0 #sharks
Jaws (1975) thriller horror adventure 7.7 #sharks @Steven_Spielberg; fr Les Dents de la mer; es Tiburón; pt Tubarão; ar الفك المفترس
Psycho (1960) thriller horror 8.4 @Alfred_Hitchcock; fr Psychose; es Psicosis; pt Psicose
Prisoners (2013) thriller drama crime 8.1 @Hugh_Jackman
Gone Girl (2014) thriller mystery drama 7.9 @Ben_Affleck; es Perdida; pt Garota Exemplar
Shutter Island (2010) thriller drama mystery 8.2 @Leonardo_DiCaprio @Martin_Scorsese
Se7en (1995) thriller crime mystery 8.4 @Brad_Pitt @Morgan_Freeman
The Silence of the Lambs (1991) thriller crime drama 8.3 @Jodie_Foster; fr Le Silence des agneaux; es El silencio de los corderos; pt O Silêncio dos Inocentes
Memento (2000) thriller mystery 8.2 @Christopher_Nolan
Guess Who (2005) comedy romance 6.0
Knives Out (2019) mystery comedy crime 7.8 @Daniel_Craig; fr À couteaux tirés; es Puñales por la espalda
Murder on the Orient Express (2017) mystery crime drama 6.7 @Johnny_Depp
Pulp Fiction (1994) crime thriller comedy 8.5 @John_Travolta @Quentin_Tarantino
Goodfellas (1990) crime drama 8.5 @Robert_De_Niro @Martin_Scorsese; fr Les Affranchis; es Uno de los nuestros; pt Os Bons Companheiros
Ocean's Eleven (2001) crime thriller 7.4 @George_Clooney @Brad_Pitt
Catch Me If You Can (2002) crime drama 8.0 @Leonardo_DiCaprio @Tom_Hanks; fr Arrête-moi si tu peux; es Atrápame si puedes
The Usual Suspects (1995) crime thriller drama 8.2 @Kevin_Spacey
Inception (2010) scienceFiction action adventure 8.4 @Leonardo_DiCaprio @Christopher_Nolan; es Origen; pt A Origem
Interstellar (2014) scienceFiction adventure drama 8.4 #space @Matthew_McConaughey @Christopher_Nolan
The Matrix (1999) scienceFiction action 8.2 @Keanu_Reeves
Arrival (2016) scienceFiction drama mystery 7.6 #aliens @Amy_Adams; fr Premier Contact; es La llegada; pt A Chegada
Blade Runner (1982) scienceFiction drama thriller 7.9 #robots @Harrison_Ford
The Martian (2015) scienceFiction drama adventure 7.7 #space @Matt_Damon; fr Seul sur Mars
Back to the Future (1985) scienceFiction adventure comedy 8.3 #timeTravel; fr Retour vers le futur; es Regreso al futuro; pt De Volta para o Futuro
Star Wars (1977) scienceFiction adventure action 8.2 #space @Harrison_Ford
Alien (1979) scienceFiction horror 8.2 #space #aliens @Sigourney_Weaver
Saving Private Ryan (1998) war drama 8.2 @Tom_Hanks @Steven_Spielberg; fr Il faut sauver le soldat Ryan; es Salvar al soldado Ryan; pt O Resgate do Soldado Ryan
1917 (2019) war drama thriller 8.0
Dunkirk (2017) war action drama 7.4 @Christopher_Nolan
The Good, the Bad and the Ugly (1966) western 8.5 @Clint_Eastwood; fr Le Bon, la Brute et le Truand; es El bueno, el feo y el malo; pt Três Homens em Conflito
Django Unchained (2012) western drama 8.2 @Jamie_Foxx @Leonardo_DiCaprio @Quentin_Tarantino
Parasite (2019) korean comedy thriller drama 8.5 #korean
Oldboy (2003) korean drama thriller mystery action 8.2 #korean
Train to Busan (2016) korean horror thriller action 7.7 #korean #zombies; fr Dernier train pour Busan; es Tren a Busan; pt Invasão Zumbi
Free Solo (2018) documentary adventure 7.9 #sport
March of the Penguins (2005) documentary family 7.0 #animals; fr La Marche de l'empereur; es El viaje del emperador; pt A Marcha dos Pinguins
Bowling for Columbine (2002) documentary 7.6`;

const SERIES = `
Breaking Bad (2008) crime drama 8.9
The Sopranos (1999) crime drama 8.7; fr Les Soprano; es Los Soprano
True Detective (2014) crime drama mystery 8.3
Sherlock (2010) crime drama mystery 8.5
Narcos (2015) crime drama 8.0
Money Heist (2017) crime drama action 8.2 #spanish; fr La casa de papel; es La casa de papel; pt La Casa de Papel
Lupin (2021) crime drama mystery 7.8 #french @Omar_Sy
Friends (1994) comedy 8.4 @Jennifer_Aniston
The Office (2005) comedy 8.6
Brooklyn Nine-Nine (2013) comedy crime 8.2
Modern Family (2009) comedy 7.9
Stranger Things (2016) scienceFiction drama mystery 8.6
Black Mirror (2011) scienceFiction drama 8.3
Game of Thrones (2011) fantasy drama action 8.5; fr Le Trône de fer; es Juego de tronos
The Crown (2016) drama 8.2
Chernobyl (2019) drama 8.7
The Walking Dead (2010) horror drama action 8.1 #zombies
Squid Game (2021) korean drama action mystery 7.8 #korean
Attack on Titan (2013) anime animation action scienceFiction 8.7 #anime
One Piece (1999) anime animation action adventure comedy 8.7 #anime #pirates
Death Note (2006) anime animation mystery 8.6 #anime
Planet Earth (2006) documentary 8.5 #animals`;

const ROW = /^(?<title>.+?) \((?<year>\d{4})\) (?<facts>[^;]+?) (?<rating>\d\.\d)(?<more>[^;]*)(?<names>.*)$/;

const readRows = (text: string, kind: KnownTitle['kind']) =>
  text
    .trim()
    .split('\n')
    .map((row): KnownTitle => {
      const { title = '', year, facts = '', rating, more = '', names = '' } = ROW.exec(row)!.groups!;
      const nameIn = new Map(
        names
          .split('; ')
          .slice(1)
          .map((each) => [each.slice(0, 2), each.slice(3)]),
      );
      const genres = facts.split(' ');
      const marks = more.split(' ').filter(Boolean);
      return {
        kind,
        nameIn: (language) => nameIn.get(language) ?? title,
        year: Number(year),
        filedAs: genres[0]!,
        rating: Number(rating),
        facts: [...genres, ...marks],
        people: marks
          .filter((mark) => mark.startsWith('@'))
          .map((mark) => mark.slice(1).replaceAll('_', ' ')),
      };
    });

export const KNOWN_TITLES = [...readRows(FILMS, 'movie'), ...readRows(SERIES, 'tv')];

/** How lists call the categories, by language. Some put two genres into one. */
const CATEGORIES: Record<string, readonly [film: string, series: string, names: Record<string, string>]> = {
  en: [
    'EN | *',
    'EN | SERIES *',
    {
      ...{
        action: 'ACTION',
        adventure: 'ADVENTURE',
        animation: 'ANIMATION',
        anime: 'ANIME',
        comedy: 'COMEDY',
      },
      ...{ christmas: 'CHRISTMAS', crime: 'CRIME', documentary: 'DOCUMENTARIES', drama: 'DRAMA' },
      ...{
        family: 'KIDS & FAMILY',
        fantasy: 'FANTASY',
        horror: 'HORROR',
        korean: 'KOREAN',
        mystery: 'MYSTERY',
      },
      ...{
        romance: 'ROMANCE',
        scienceFiction: 'SCI-FI',
        thriller: 'THRILLER',
        war: 'WAR',
        western: 'WESTERN',
      },
    },
  ],
  fr: [
    'VOD FR *',
    'FR| SERIES *',
    {
      ...{ action: 'ACTION/AVENTURE', adventure: 'ACTION/AVENTURE', animation: 'ANIMATION', anime: 'MANGAS' },
      ...{ comedy: 'COMEDIE', christmas: 'NOËL', crime: 'POLICIER', documentary: 'DOCUMENTAIRES' },
      ...{
        drama: 'DRAME',
        family: 'FAMILLE / ENFANTS',
        fantasy: 'FANTASTIQUE',
        horror: 'HORREUR / EPOUVANTE',
      },
      ...{ korean: 'COREENS', mystery: 'THRILLER', romance: 'ROMANCE', scienceFiction: 'SCIENCE FICTION' },
      ...{ thriller: 'THRILLER', war: 'GUERRE', western: 'WESTERN' },
    },
  ],
  es: [
    'PELICULAS *',
    'SERIES *',
    {
      ...{
        action: 'ACCION',
        adventure: 'AVENTURAS',
        animation: 'ANIMACION',
        anime: 'ANIME',
        comedy: 'COMEDIA',
      },
      ...{ christmas: 'NAVIDAD', crime: 'CRIMEN', documentary: 'DOCUMENTALES', drama: 'DRAMA' },
      ...{
        family: 'INFANTIL',
        fantasy: 'FANTASIA',
        horror: 'TERROR',
        korean: 'COREANAS',
        mystery: 'SUSPENSO',
      },
      ...{ romance: 'ROMANCE', scienceFiction: 'CIENCIA FICCION', thriller: 'SUSPENSO', war: 'BELICAS' },
      western: 'WESTERN',
    },
  ],
  pt: [
    'FILMES | *',
    'SÉRIES | *',
    {
      ...{ action: 'AÇÃO', adventure: 'AVENTURA', animation: 'ANIMAÇÃO E INFANTIL', anime: 'ANIMES' },
      ...{
        comedy: 'COMÉDIA',
        christmas: 'NATAL',
        crime: 'CRIME',
        documentary: 'DOCUMENTÁRIOS',
        drama: 'DRAMA',
      },
      ...{ family: 'ANIMAÇÃO E INFANTIL', fantasy: 'FANTASIA', horror: 'TERROR', korean: 'COREANOS' },
      ...{
        mystery: 'SUSPENSE',
        romance: 'ROMANCE',
        scienceFiction: 'FICÇÃO CIENTÍFICA',
        thriller: 'SUSPENSE',
      },
      ...{ war: 'GUERRA', western: 'FAROESTE' },
    },
  ],
  ar: [
    'أفلام *',
    'مسلسلات *',
    {
      ...{ action: 'أكشن', adventure: 'مغامرات', animation: 'كرتون', anime: 'أنمي', comedy: 'كوميديا' },
      ...{ christmas: 'الكريسماس', crime: 'جريمة', documentary: 'وثائقية', drama: 'دراما', family: 'عائلية' },
      ...{ fantasy: 'فانتازيا', horror: 'رعب', korean: 'كورية', mystery: 'غموض', romance: 'رومانسية' },
      ...{ scienceFiction: 'خيال علمي', thriller: 'إثارة وتشويق', war: 'حرب', western: 'ويسترن' },
    },
  ],
};

export function categoryIn(language: string, { kind, filedAs }: KnownTitle) {
  const [film, series, names] = CATEGORIES[language]!;
  return (kind === 'tv' ? series : film).replace('*', names[filedAs]!);
}
