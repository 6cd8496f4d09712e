/**
 * Well-known titles with what is true of them, for judging what a wish finds. Each list has those of its own country,
 * too, and files each title in the category that the first word behind its year names. "#" marks what a title is about,
 * "@" who made it or plays in it, "from:" a country other than the United States.
 */

export interface KnownTitle {
  /**
   * The rows themselves don't say which kind they are: `titlesIn` hands 'movie' to `readRow` for
   * what stands in `FILMS` and 'tv' for what stands in `SERIES`, so moving a row between the two
   * tables changes its kind. `categoryIn` tests for 'tv' alone and takes anything else for a film,
   * so a third kind added here would be filed among the films until that test is changed too. The
   * kind also tells apart works that share a story, such as the film Pride & Prejudice (2005) and
   * the series Pride and Prejudice (1995).
   */
  readonly kind: 'movie' | 'tv';
  /**
   * Takes the key of a list, such as 'fr' or 'pt-BR', and gives the name under which that list
   * would show the title; a list that the row doesn't mention gets the name at the start of the
   * row. The Godfather gives "Le Parrain" for 'fr', and for 'en', which the rows don't tag, "The
   * Godfather". Different titles can come out alike: Prisoners (2013) and The Usual Suspects
   * (1995) are both "Os Suspeitos" for 'pt-BR', so a name alone doesn't identify a title.
   */
  readonly nameIn: (list: string) => string;
  /**
   * The four digits in the brackets after the name, as a number. It is needed to tell apart titles
   * that share a name in one list: "O Pátio das Cantigas" stands in the Portuguese films once with
   * 1942 and once with 2015, and "O Leão da Estrela" with 1947 and 2015. Digits in the name don't
   * get in here: for "2012 (2009)" the name is "2012" and the year 2009, and for "Argentina, 1985
   * (2022)" the year is 2022.
   */
  readonly year: number;
  /**
   * The first word behind the year, which `categoryIn` turns into the name of a category. It is
   * either a word of `FILED_AS`, such as 'crime', 'new' or 'korean', or a country such as
   * 'from:gb' that `COUNTRIES` has for the list. The same word also stays in `facts`. Filing is
   * separate from what a title is about: Elf begins with 'christmas' and is filed there, while
   * Home Alone begins with 'comedy' and is a Christmas title by its '#christmas' mark alone.
   */
  readonly filedAs: string;
  /**
   * Read from the number that closes the genres, with one decimal at most: "8.7" becomes 8.7 and
   * "8" becomes 8, so a comparison such as "at least 8" works on plain numbers. The rows run from
   * 2.9 for "Plus belle la vie" up to 9.2, and weak titles such as Sharknado with 4 are there as
   * well, so a wish for something good has titles that it should leave out.
   */
  readonly rating: number;
  /** Genres, and marks with their sign. */
  readonly facts: readonly string[];
  readonly people: readonly string[];
}

/**
 * One film a line: name, year in brackets, genres and country, rating, marks, then other names
 * behind semicolons, each led by the lists that use it. `ROW` depends on that order and on single
 * spaces. `titlesIn` joins 'everywhere' with one further key, and the newline that opens each text
 * is all that parts the two, so the texts open with a newline and don't close with one. Rows under
 * 'everywhere' reach every list and so begin with a genre, because a country has a category in
 * some lists only. Rows of a single list carry just their own name.
 */
const FILMS: Record<string, string> = {
  everywhere: `
The Shawshank Redemption (1994) drama crime 8.7 #prison @Tim_Robbins @Morgan_Freeman; fr Les Évadés; es Cadena perpetua; pt-BR Um Sonho de Liberdade; pt-PT Os Condenados de Shawshank
The Godfather (1972) crime drama 8.7 #mafia @Marlon_Brando @Al_Pacino @Francis_Ford_Coppola; fr Le Parrain; es El padrino; pt-BR O Poderoso Chefão; pt-PT O Padrinho; ar العراب
Schindler's List (1993) drama history war 8.6 #ww2 #true @Liam_Neeson @Steven_Spielberg; fr La Liste de Schindler; es La lista de Schindler; pt-BR/pt-PT A Lista de Schindler
12 Angry Men (1957) drama 8.5 #law @Henry_Fonda @Sidney_Lumet; fr 12 hommes en colère; es 12 hombres sin piedad; pt-BR 12 Homens e uma Sentença; pt-PT Doze Homens em Fúria
The Green Mile (1999) drama fantasy crime 8.5 #prison @Tom_Hanks @Michael_Clarke_Duncan; fr La Ligne verte; es La milla verde; pt-BR/pt-PT À Espera de um Milagre
Forrest Gump (1994) drama comedy romance 8.5 @Tom_Hanks @Robin_Wright @Robert_Zemeckis
Fight Club (1999) drama thriller 8.4 @Brad_Pitt @Edward_Norton @David_Fincher; es El club de la lucha; pt-BR Clube da Luta; pt-PT Clube de Combate
Good Will Hunting (1997) drama 8.2 #school @Matt_Damon @Robin_Williams; es El indomable Will Hunting; pt-BR Gênio Indomável; pt-PT O Bom Rebelde
Dead Poets Society (1989) drama 8.3 #school #teachers @Robin_Williams @Peter_Weir; fr Le Cercle des poètes disparus; es El club de los poetas muertos; pt-BR Sociedade dos Poetas Mortos; pt-PT Clube dos Poetas Mortos
The Pursuit of Happyness (2006) drama 7.9 #true @Will_Smith @Jaden_Smith; fr À la recherche du bonheur; es En busca de la felicidad; pt-BR À Procura da Felicidade; pt-PT Em Busca da Felicidade
A Beautiful Mind (2001) drama 7.9 #true @Russell_Crowe @Ron_Howard; fr Un homme d'exception; es Una mente maravillosa; pt-BR/pt-PT Uma Mente Brilhante
The Social Network (2010) drama 7.4 #true @Jesse_Eisenberg @David_Fincher; es La red social; pt-BR/pt-PT A Rede Social
Spotlight (2015) drama thriller 7.8 #true #journalists @Mark_Ruffalo @Michael_Keaton; pt-BR Spotlight: Segredos Revelados; pt-PT O Caso Spotlight
Erin Brockovich (2000) drama 7.4 #true #law @Julia_Roberts @Steven_Soderbergh; pt-BR Erin Brockovich: Uma Mulher de Talento
Philadelphia (1993) drama 7.7 #law @Tom_Hanks @Denzel_Washington; pt-BR/pt-PT Filadélfia
Million Dollar Baby (2004) drama 8 #boxing #sport @Clint_Eastwood @Hilary_Swank @Morgan_Freeman; pt-BR Menina de Ouro; pt-PT Sonhos Vencidos
Rocky (1976) drama 7.8 #boxing #sport @Sylvester_Stallone; pt-BR Rocky: Um Lutador
Raging Bull (1980) drama 8 #boxing #sport #true @Robert_De_Niro @Martin_Scorsese; es Toro salvaje; pt-BR Touro Indomável; pt-PT O Touro Enraivecido
Moneyball (2011) drama 7.2 #sport #true @Brad_Pitt @Jonah_Hill; fr Le Stratège; pt-BR O Homem que Mudou o Jogo; pt-PT Moneyball - Jogada de Risco
Remember the Titans (2000) drama 7.6 #sport #football @Denzel_Washington; fr Le Plus Beau des combats; es Titanes, hicieron historia; pt-BR Duelo de Titãs
Rush (2013) drama action 7.7 #cars #sport #true @Chris_Hemsworth @Daniel_Brühl @Ron_Howard; pt-BR Rush: No Limite da Emoção
A Star Is Born (2018) drama romance 7.5 #music @Lady_Gaga @Bradley_Cooper; es Ha nacido una estrella; pt-BR Nasce Uma Estrela; pt-PT Assim Nasce Uma Estrela
Bohemian Rhapsody (2018) drama 8 #music #true @Rami_Malek
Whiplash (2014) drama 8.4 #music #teachers @Miles_Teller @J.K._Simmons @Damien_Chazelle; pt-BR Whiplash: Em Busca da Perfeição; pt-PT Whiplash - Nos Limites
The Pianist (2002) drama war from:fr 8.4 #ww2 #music #true @Adrien_Brody @Roman_Polanski; fr Le Pianiste; es El pianista; pt-BR/pt-PT O Pianista; ar عازف البيانو
Black Swan (2010) drama thriller horror 7.7 #dance @Natalie_Portman @Darren_Aronofsky; es Cisne negro; pt-BR/pt-PT Cisne Negro
Billy Elliot (2000) drama comedy from:gb 7.6 #dance @Jamie_Bell @Stephen_Daldry; es Billy Elliot (Quiero bailar)
Manchester by the Sea (2016) drama 7.5 @Casey_Affleck
Marriage Story (2019) drama romance 7.7 @Scarlett_Johansson @Adam_Driver; es Historia de un matrimonio; pt-BR História de um Casamento; pt-PT Marriage Story
The Father (2020) drama from:gb 8.2 @Anthony_Hopkins @Olivia_Colman; es El padre; pt-BR Meu Pai; pt-PT O Pai
Hachi: A Dog's Tale (2009) drama family 8.1 #dogs #animals @Richard_Gere; fr Hatchi; es Siempre a tu lado, Hachiko; pt-BR Sempre ao Seu Lado; pt-PT Hachiko - Amigo para Sempre
Nomadland (2020) drama 7.3 #travel @Frances_McDormand
The King's Speech (2010) drama history from:gb 7.7 #kings #true @Colin_Firth @Geoffrey_Rush; fr Le Discours d'un roi; es El discurso del rey; pt-BR/pt-PT O Discurso do Rei
Oppenheimer (2023) new drama history 8.1 #ww2 #true @Cillian_Murphy @Christopher_Nolan
Lincoln (2012) drama history 6.8 #true #presidents @Daniel_Day-Lewis @Steven_Spielberg
The Imitation Game (2014) drama history thriller from:gb 8 #ww2 #true @Benedict_Cumberbatch @Keira_Knightley; es Descifrando Enigma; pt-BR/pt-PT O Jogo da Imitação
Braveheart (1995) action drama history war 7.9 #medieval @Mel_Gibson; pt-BR Coração Valente; pt-PT Braveheart - O Desafio do Guerreiro; ar قلب شجاع
The Dark Knight (2008) action crime thriller 8.5 #superheroes @Christian_Bale @Heath_Ledger @Christopher_Nolan; fr The Dark Knight : Le Chevalier noir; es El caballero oscuro; pt-BR Batman: O Cavaleiro das Trevas; pt-PT O Cavaleiro das Trevas; ar فارس الظلام
Gladiator (2000) action drama adventure 8.2 #rome #revenge @Russell_Crowe @Ridley_Scott; pt-BR/pt-PT Gladiador; ar المصارع
Heat (1995) action crime drama 7.9 #heist @Al_Pacino @Robert_De_Niro @Michael_Mann; pt-BR Fogo Contra Fogo; pt-PT Heat - Cidade Sob Pressão
Die Hard (1988) action thriller 7.8 #christmas @Bruce_Willis @Alan_Rickman; fr Piège de cristal; es Jungla de cristal; pt-BR Duro de Matar; pt-PT Assalto ao Arranha-Céus
Mad Max: Fury Road (2015) action adventure scienceFiction from:au 7.6 #cars #desert @Tom_Hardy @Charlize_Theron @George_Miller; es Mad Max: Furia en la carretera; pt-BR/pt-PT Mad Max: Estrada da Fúria
John Wick (2014) action thriller 7.4 #revenge @Keanu_Reeves; pt-BR John Wick: De Volta ao Jogo
Kill Bill: Vol. 1 (2003) action crime 8 #revenge #martialArts @Uma_Thurman @Quentin_Tarantino
Taken (2008) action thriller from:fr 7.4 #revenge @Liam_Neeson; es Venganza; pt-BR/pt-PT Busca Implacável
Mission: Impossible - Fallout (2018) action adventure 7.4 #spies @Tom_Cruise @Henry_Cavill; es Misión: Imposible - Fallout; pt-BR Missão: Impossível - Efeito Fallout; pt-PT Missão: Impossível - Fallout
The Bourne Identity (2002) action thriller 7.5 #spies @Matt_Damon; fr La Mémoire dans la peau; es El caso Bourne; pt-BR A Identidade Bourne; pt-PT Identidade Desconhecida
Casino Royale (2006) action adventure thriller from:gb 7.5 #spies #bond @Daniel_Craig @Eva_Green; pt-BR 007: Cassino Royale; pt-PT 007: Casino Royale
Skyfall (2012) action adventure thriller from:gb 7.2 #spies #bond @Daniel_Craig @Judi_Dench @Sam_Mendes; pt-BR 007: Operação Skyfall; pt-PT 007: Skyfall
GoldenEye (1995) action adventure thriller from:gb 6.9 #spies #bond @Pierce_Brosnan; pt-BR 007 Contra GoldenEye; pt-PT 007: GoldenEye
Top Gun: Maverick (2022) action drama 8.2 #planes @Tom_Cruise @Miles_Teller; pt-BR Top Gun: Maverick
Fast & Furious 7 (2015) action thriller 7.2 #cars @Vin_Diesel @Paul_Walker; es Fast & Furious 7; pt-BR Velozes e Furiosos 7; pt-PT Velocidade Furiosa 7
Speed (1994) action thriller 7.1 @Keanu_Reeves @Sandra_Bullock; pt-BR Velocidade Máxima; pt-PT Speed - Perigo a Alta Velocidade
The Avengers (2012) action adventure scienceFiction 7.7 #superheroes #marvel @Robert_Downey_Jr. @Chris_Evans; es Los Vengadores; pt-BR/pt-PT Os Vingadores; ar المنتقمون
Iron Man (2008) action scienceFiction adventure 7.6 #superheroes #marvel @Robert_Downey_Jr.; pt-BR/pt-PT Homem de Ferro
Black Panther (2018) action adventure scienceFiction 7.4 #superheroes #marvel @Chadwick_Boseman; pt-BR Pantera Negra; pt-PT Black Panther
Spider-Man (2002) action scienceFiction 7.3 #superheroes #marvel @Tobey_Maguire @Sam_Raimi; pt-BR/pt-PT Homem-Aranha; ar سبايدرمان
Deadpool (2016) action comedy 7.6 #superheroes #marvel @Ryan_Reynolds
Jumanji: Welcome to the Jungle (2017) action adventure comedy family 6.8 @Dwayne_Johnson @Kevin_Hart @Jack_Black; fr Jumanji : Bienvenue dans la jungle; es Jumanji: Bienvenidos a la jungla; pt-BR Jumanji: Bem-vindo à Selva; pt-PT Jumanji: Bem-Vindos à Selva
San Andreas (2015) action thriller 6.2 #disaster @Dwayne_Johnson; pt-BR Terremoto: A Falha de San Andreas; pt-PT San Andreas
2012 (2009) action scienceFiction adventure 5.8 #disaster @John_Cusack
The Day After Tomorrow (2004) action scienceFiction thriller 6.5 #disaster #snow @Dennis_Quaid @Jake_Gyllenhaal; fr Le Jour d'après; es El día de mañana; pt-BR/pt-PT O Dia Depois de Amanhã
The Karate Kid (1984) action family drama 7.2 #martialArts #sport @Ralph_Macchio; pt-BR Karatê Kid: A Hora da Verdade; pt-PT Momento da Verdade
Crouching Tiger, Hidden Dragon (2000) action adventure drama romance from:cn 7.4 #martialArts @Chow_Yun-fat @Michelle_Yeoh @Ang_Lee; fr Tigre et Dragon; es Tigre y dragón; pt-BR/pt-PT O Tigre e o Dragão
Ip Man (2008) action drama from:hk 7.7 #martialArts #true @Donnie_Yen; pt-BR O Grande Mestre
The Northman (2022) action drama adventure 7.1 #vikings #revenge @Alexander_Skarsgård; es El hombre del norte; pt-BR/pt-PT O Homem do Norte
Raiders of the Lost Ark (1981) adventure action 7.9 @Harrison_Ford @Steven_Spielberg; fr Les Aventuriers de l'arche perdue; es En busca del arca perdida; pt-BR Os Caçadores da Arca Perdida; pt-PT Os Salteadores da Arca Perdida
Pirates of the Caribbean: The Curse of the Black Pearl (2003) adventure fantasy action 7.8 #pirates #sea @Johnny_Depp @Orlando_Bloom; fr Pirates des Caraïbes : La Malédiction du Black Pearl; es Piratas del Caribe: La maldición de la Perla Negra; pt-BR Piratas do Caribe: A Maldição do Pérola Negra; pt-PT Piratas das Caraíbas: A Maldição do Pérola Negra; ar قراصنة الكاريبي
Jurassic Park (1993) adventure scienceFiction 7.9 #dinosaurs @Sam_Neill @Steven_Spielberg; pt-BR Jurassic Park: O Parque dos Dinossauros; pt-PT Parque Jurássico; ar الحديقة الجوراسية
Jumanji (1995) adventure fantasy family 7.2 @Robin_Williams
Cast Away (2000) adventure drama 7.7 #survival #sea @Tom_Hanks @Robert_Zemeckis; fr Seul au monde; es/pt-BR Náufrago; pt-PT O Náufrago
Life of Pi (2012) adventure drama 7.4 #survival #sea #animals @Suraj_Sharma @Ang_Lee; fr L'Odyssée de Pi; es La vida de Pi; pt-BR As Aventuras de Pi; pt-PT A Vida de Pi; ar حياة باي
The Revenant (2015) adventure drama western 7.5 #survival #snow #revenge #bears @Leonardo_DiCaprio @Tom_Hardy; es El renacido; pt-BR O Regresso; pt-PT The Revenant: O Renascido
Into the Wild (2007) adventure drama 7.8 #travel #survival #true @Emile_Hirsch @Sean_Penn; es Hacia rutas salvajes; pt-BR Na Natureza Selvagem; pt-PT O Lado Selvagem
Everest (2015) adventure drama thriller 6.8 #mountains #snow #survival #true @Jake_Gyllenhaal @Jason_Clarke; pt-BR/pt-PT Evereste
Master and Commander (2003) adventure war drama 7.1 #sea @Russell_Crowe @Peter_Weir; fr Master and Commander : De l'autre côté du monde; pt-BR Mestre dos Mares; pt-PT Master and Commander - O Lado Longínquo do Mundo
In the Heart of the Sea (2015) adventure drama 6.7 #sea #survival #true @Chris_Hemsworth @Ron_Howard; fr Au cœur de l'océan; es En el corazón del mar; pt-BR/pt-PT No Coração do Mar
Indiana Jones and the Last Crusade (1989) adventure action 7.9 @Harrison_Ford @Sean_Connery @Steven_Spielberg; fr Indiana Jones et la Dernière Croisade; es Indiana Jones y la última cruzada; pt-BR Indiana Jones e a Última Cruzada; pt-PT Indiana Jones e a Grande Cruzada
The Lord of the Rings: The Fellowship of the Ring (2001) fantasy adventure action from:nz 8.4 #magic @Elijah_Wood @Ian_McKellen @Peter_Jackson; fr Le Seigneur des anneaux : La Communauté de l'anneau; es El señor de los anillos: La comunidad del anillo; pt-BR O Senhor dos Anéis: A Sociedade do Anel; pt-PT O Senhor dos Anéis - A Irmandade do Anel; ar سيد الخواتم
The Hobbit: An Unexpected Journey (2012) fantasy adventure from:nz 7.4 #dragons #magic @Martin_Freeman @Peter_Jackson; fr Le Hobbit : Un voyage inattendu; es El hobbit: Un viaje inesperado; pt-BR O Hobbit: Uma Jornada Inesperada; pt-PT O Hobbit: Uma Viagem Inesperada
Harry Potter and the Philosopher's Stone (2001) fantasy adventure family from:gb 7.9 #magic #harryPotter #school @Daniel_Radcliffe @Emma_Watson; fr Harry Potter à l'école des sorciers; es Harry Potter y la piedra filosofal; pt-BR/pt-PT Harry Potter e a Pedra Filosofal; ar هاري بوتر وحجر الفيلسوف
Harry Potter and the Prisoner of Azkaban (2004) fantasy adventure family from:gb 8 #magic #harryPotter #school @Daniel_Radcliffe @Emma_Watson; fr Harry Potter et le Prisonnier d'Azkaban; es Harry Potter y el prisionero de Azkaban; pt-BR/pt-PT Harry Potter e o Prisioneiro de Azkaban; ar هاري بوتر وسجين أزكابان
Pan's Labyrinth (2006) fantasy drama war from:es 7.7 @Ivana_Baquero @Guillermo_del_Toro; fr Le Labyrinthe de Pan; es El laberinto del fauno; pt-BR/pt-PT O Labirinto do Fauno
Big Fish (2003) fantasy drama adventure 7.7 @Ewan_McGregor @Tim_Burton; pt-BR Peixe Grande; pt-PT O Grande Peixe
Edward Scissorhands (1990) fantasy romance drama 7.7 @Johnny_Depp @Winona_Ryder @Tim_Burton; fr Edward aux mains d'argent; es Eduardo Manostijeras; pt-BR Edward Mãos de Tesoura; pt-PT Eduardo Mãos de Tesoura
The Shape of Water (2017) fantasy romance drama 7.2 @Sally_Hawkins @Guillermo_del_Toro; fr La Forme de l'eau; es La forma del agua; pt-BR/pt-PT A Forma da Água
The Hangover (2009) comedy 7.3 #wedding @Bradley_Cooper @Zach_Galifianakis; fr Very Bad Trip; es Resacón en Las Vegas; pt-BR Se Beber, Não Case!; pt-PT A Ressaca
Superbad (2007) comedy 7.2 #school @Jonah_Hill @Michael_Cera; fr SuperGrave; es Supersalidos; pt-BR Superbad: É Hoje; pt-PT Super Baldas
Dumb and Dumber (1994) comedy 6.6 #travel @Jim_Carrey @Jeff_Daniels; es Dos tontos muy tontos; pt-BR Debi & Lóide; pt-PT Doidos à Solta
The Mask (1994) comedy fantasy 7 @Jim_Carrey @Cameron_Diaz; es La máscara; pt-BR O Máskara; pt-PT A Máscara; ar القناع
Mrs. Doubtfire (1993) comedy family drama 7.2 @Robin_Williams; fr Madame Doubtfire; es Señora Doubtfire; pt-BR Uma Babá Quase Perfeita; pt-PT Papá Para Sempre
School of Rock (2003) comedy family 7.1 #music #school #teachers @Jack_Black; fr Rock Academy; es Escuela de rock; pt-BR/pt-PT Escola de Rock
The Grand Budapest Hotel (2014) comedy drama 8 @Ralph_Fiennes @Wes_Anderson; es El gran hotel Budapest; pt-BR O Grande Hotel Budapeste; pt-PT Grand Budapest Hotel
Little Miss Sunshine (2006) comedy drama 7.7 #travel @Steve_Carell @Toni_Collette; es Pequeña Miss Sunshine; pt-BR Pequena Miss Sunshine; pt-PT Uma Família à Beira de um Ataque de Nervos
Groundhog Day (1993) comedy fantasy romance 7.7 #timeTravel #snow @Bill_Murray; fr Un jour sans fin; es Atrapado en el tiempo; pt-BR Feitiço do Tempo; pt-PT O Feitiço do Tempo
Monty Python and the Holy Grail (1975) comedy adventure from:gb 7.8 #medieval @John_Cleese; fr Monty Python : Sacré Graal !; es Los caballeros de la mesa cuadrada; pt-BR Monty Python em Busca do Cálice Sagrado; pt-PT Monty Python e o Cálice Sagrado
Some Like It Hot (1959) comedy romance 8.1 #music @Marilyn_Monroe @Tony_Curtis @Billy_Wilder; fr Certains l'aiment chaud; es Con faldas y a lo loco; pt-BR/pt-PT Quanto Mais Quente Melhor
Bridesmaids (2011) comedy romance 6.6 #wedding @Kristen_Wiig @Melissa_McCarthy; fr Mes meilleures amies; es La boda de mi mejor amiga; pt-BR Missão Madrinha de Casamento; pt-PT A Melhor Despedida de Solteira
Mean Girls (2004) comedy 7.2 #school @Lindsay_Lohan @Rachel_McAdams; fr Lolita malgré moi; es Chicas malas; pt-BR Meninas Malvadas; pt-PT Giras e Terríveis
The Devil Wears Prada (2006) comedy drama 7.4 #fashion @Meryl_Streep @Anne_Hathaway; fr Le Diable s'habille en Prada; es El diablo viste de Prada; pt-BR/pt-PT O Diabo Veste Prada
Mamma Mia! (2008) comedy romance 6.8 #music #wedding @Meryl_Streep @Pierce_Brosnan; pt-BR Mamma Mia!
Jerry Maguire (1996) comedy romance drama 7 #sport @Tom_Cruise @Renée_Zellweger; pt-BR Jerry Maguire: A Grande Virada
Bend It Like Beckham (2002) comedy drama from:gb 6.6 #football #sport @Keira_Knightley @Parminder_Nagra; fr Joue-la comme Beckham; es Quiero ser como Beckham; pt-BR Driblando o Destino; pt-PT Joga Como Beckham
Shaolin Soccer (2001) comedy action from:hk 7 #football #sport #martialArts @Stephen_Chow; pt-BR Kung-Fu Futebol Clube; pt-PT Shaolin Soccer
Chef (2014) comedy drama 7.1 #cooking #travel @Jon_Favreau; fr #Chef; pt-BR Chef; pt-PT O Chef
Julie & Julia (2009) comedy drama 7 #cooking #true @Meryl_Streep @Amy_Adams; es Julie y Julia; pt-BR Julie & Julia
Sideways (2004) comedy drama 7.2 #wine #travel @Paul_Giamatti @Alexander_Payne; es Entre copas; pt-BR Sideways: Entre Umas e Outras; pt-PT Sideways
Home Alone (1990) comedy family 7.4 #christmas @Macaulay_Culkin @Chris_Columbus; fr Maman, j'ai raté l'avion !; es Solo en casa; pt-BR Esqueceram de Mim; pt-PT Sozinho em Casa; ar وحدي في المنزل
Elf (2003) christmas comedy family fantasy 6.7 #christmas @Will_Ferrell; fr Elfe; pt-BR Um Duende em Nova York; pt-PT Elf - O Falso Duende
The Grinch (2018) christmas animation family comedy 6.8 #christmas @Benedict_Cumberbatch; fr Le Grinch; es El Grinch; pt-BR O Grinch; pt-PT Grinch
Klaus (2019) animation family comedy from:es 8.2 #christmas #snow @Jason_Schwartzman; fr La Légende de Klaus
The Polar Express (2004) christmas animation family adventure 6.7 #christmas #trains @Tom_Hanks @Robert_Zemeckis; fr Le Pôle Express; pt-BR O Expresso Polar; pt-PT Polar Express
Toy Story (1995) animation family comedy 8 #disney #pixar @Tom_Hanks @John_Lasseter; pt-BR Toy Story: Um Mundo de Aventuras; pt-PT Toy Story: Os Rivais; ar حكاية لعبة
The Lion King (1994) animation family drama 8.3 #disney #animals @James_Earl_Jones; fr Le Roi lion; es El rey león; pt-BR/pt-PT O Rei Leão; ar الأسد الملك
Finding Nemo (2003) animation family adventure 7.8 #disney #pixar #sea #animals @Ellen_DeGeneres; fr Le Monde de Nemo; es Buscando a Nemo; pt-BR Procurando Nemo; pt-PT À Procura de Nemo; ar البحث عن نيمو
Coco (2017) animation family music 8.2 #disney #pixar #music @Anthony_Gonzalez; pt-BR Viva: A Vida é uma Festa; ar كوكو
Inside Out (2015) animation family comedy 7.9 #disney #pixar @Amy_Poehler; fr Vice-versa; es Del revés; pt-BR Divertida Mente; pt-PT Divertida-Mente
Up (2009) animation family adventure 7.9 #disney #pixar @Ed_Asner; fr Là-haut; pt-BR Up: Altas Aventuras; pt-PT Up - Altamente
WALL·E (2008) animation family scienceFiction 8.1 #disney #pixar #robots #space @Andrew_Stanton
Ratatouille (2007) animation family comedy 7.8 #disney #pixar #cooking #animals @Patton_Oswalt @Brad_Bird; pt-PT Ratatui
Monsters, Inc. (2001) animation family comedy 7.8 #disney #pixar @John_Goodman; fr Monstres & Cie; es Monstruos, S.A.; pt-BR Monstros S.A.; pt-PT Monstros e Companhia; ar شركة المرعبين المحدودة
Frozen (2013) animation family fantasy 7.3 #disney #princess #snow @Idina_Menzel; fr La Reine des neiges; es Frozen: El reino del hielo; pt-BR Frozen: Uma Aventura Congelante; pt-PT Frozen - O Reino do Gelo; ar ملكة الثلج
Aladdin (1992) animation family fantasy romance 7.7 #disney #princess #magic @Robin_Williams; ar علاء الدين
Beauty and the Beast (1991) animation family fantasy romance 7.7 #disney #princess #magic @Paige_O'Hara; fr La Belle et la Bête; es La bella y la bestia; pt-BR A Bela e a Fera; pt-PT A Bela e o Monstro
Moana (2016) animation family adventure 7.6 #disney #sea #princess @Dwayne_Johnson @Auli'i_Cravalho; fr Vaiana : La Légende du bout du monde; es/pt-PT Vaiana; pt-BR Moana: Um Mar de Aventuras
Zootopia (2016) animation family comedy 7.7 #disney #animals @Ginnifer_Goodwin; fr Zootopie; es/pt-PT Zootrópolis; pt-BR Zootopia: Essa Cidade é o Bicho; ar زوتوبيا
Shrek (2001) animation family comedy 7.7 #princess #dragons @Mike_Myers @Eddie_Murphy; ar شريك
Kung Fu Panda (2008) animation family action 7.3 #martialArts #animals @Jack_Black; pt-BR/pt-PT O Panda do Kung Fu
How to Train Your Dragon (2010) animation family fantasy adventure 7.8 #dragons #vikings @Jay_Baruchel; fr Dragons; es Cómo entrenar a tu dragón; pt-BR Como Treinar o seu Dragão; pt-PT Como Treinares o Teu Dragão; ar كيف تروض تنينك
Despicable Me (2010) animation family comedy 7.2 @Steve_Carell; fr Moi, moche et méchant; es Gru, mi villano favorito; pt-BR Meu Malvado Favorito; pt-PT Gru - O Maldisposto; ar أنا الحقير
Ice Age (2002) animation family comedy 7.4 #snow #animals @Ray_Romano; fr L'Âge de glace; es Ice Age: La edad de hielo; pt-BR A Era do Gelo; pt-PT A Idade do Gelo; ar العصر الجليدي
Chicken Run (2000) animation family comedy from:gb 6.8 #animals @Mel_Gibson; es Chicken Run: Evasión en la granja; pt-BR/pt-PT A Fuga das Galinhas
Paddington (2014) family comedy adventure from:gb 7.1 #bears #animals @Ben_Whishaw @Hugh_Bonneville; pt-BR As Aventuras de Paddington
E.T. the Extra-Terrestrial (1982) family scienceFiction adventure 7.5 #aliens @Henry_Thomas @Steven_Spielberg; fr E.T. l'extra-terrestre; es E.T., el extraterrestre; pt-BR E.T.: O Extraterrestre; pt-PT E.T. - O Extraterrestre
Babe (1995) family comedy drama from:au 6.3 #animals @James_Cromwell; fr Babe, le cochon devenu berger; es Babe, el cerdito valiente; pt-BR Babe: O Porquinho Atrapalhado; pt-PT Um Porquinho Chamado Babe
Matilda (1996) family comedy fantasy 7.2 #school @Mara_Wilson @Danny_DeVito
The Parent Trap (1998) family comedy romance 7.1 @Lindsay_Lohan @Dennis_Quaid; fr À nous quatre; es Tú a Londres y yo a California; pt-BR Operação Cupido; pt-PT Pai para Mim... Mãe para Ti
Charlie and the Chocolate Factory (2005) family comedy fantasy 7 @Johnny_Depp @Tim_Burton; fr Charlie et la Chocolaterie; es Charlie y la fábrica de chocolate; pt-BR A Fantástica Fábrica de Chocolate; pt-PT Charlie e a Fábrica de Chocolate
Black Beauty (1994) family drama from:gb 6.6 #horses #animals @Sean_Bean; fr Prince noir; pt-BR Beleza Negra
Marley & Me (2008) family comedy drama 7.1 #dogs #animals @Owen_Wilson @Jennifer_Aniston; fr Marley et moi; es Una pareja de tres; pt-BR Marley & Eu; pt-PT Marley e Eu
Spirited Away (2001) anime animation family fantasy from:jp 8.5 #anime #ghibli @Hayao_Miyazaki; fr Le Voyage de Chihiro; es El viaje de Chihiro; pt-BR/pt-PT A Viagem de Chihiro; ar المخطوفة
My Neighbor Totoro (1988) anime animation family fantasy from:jp 8.1 #anime #ghibli @Hayao_Miyazaki; fr Mon voisin Totoro; es Mi vecino Totoro; pt-BR Meu Amigo Totoro; pt-PT O Meu Vizinho Totoro
Princess Mononoke (1997) anime animation fantasy adventure from:jp 8.3 #anime #ghibli @Hayao_Miyazaki; fr Princesse Mononoké; es La princesa Mononoke; pt-BR Princesa Mononoke; pt-PT A Princesa Mononoke
Your Name. (2016) anime animation romance drama from:jp 8.5 #anime @Makoto_Shinkai
Akira (1988) anime animation scienceFiction action from:jp 7.9 #anime @Katsuhiro_Otomo
Demon Slayer: Mugen Train (2020) anime animation action adventure fantasy from:jp 8.2 #anime #trains @Natsuki_Hanae
The Notebook (2004) romance drama 7.9 @Ryan_Gosling @Rachel_McAdams; fr N'oublie jamais; es El diario de Noa; pt-BR Diário de uma Paixão; pt-PT O Diário da Nossa Paixão
Titanic (1997) romance drama 7.9 #sea #disaster @Leonardo_DiCaprio @Kate_Winslet @James_Cameron; ar تايتانيك
Pride & Prejudice (2005) romance drama from:gb 8.1 #history @Keira_Knightley; fr Orgueil et Préjugés; es Orgullo y prejuicio; pt-BR/pt-PT Orgulho e Preconceito
La La Land (2016) romance comedy drama 7.9 #music #dance @Ryan_Gosling @Emma_Stone @Damien_Chazelle; es La ciudad de las estrellas; pt-BR La La Land: Cantando Estações; pt-PT La La Land: Melodia de Amor
Notting Hill (1999) romance comedy from:gb 7.3 @Julia_Roberts @Hugh_Grant; fr Coup de foudre à Notting Hill; pt-BR Um Lugar Chamado Notting Hill
Pretty Woman (1990) romance comedy 7.4 @Julia_Roberts @Richard_Gere; pt-BR Uma Linda Mulher; pt-PT Pretty Woman - Um Sonho de Mulher; ar امرأة جميلة
Love Actually (2003) romance comedy drama from:gb 7.1 #christmas @Hugh_Grant @Emma_Thompson; pt-BR Simplesmente Amor; pt-PT O Amor Acontece
When Harry Met Sally... (1989) romance comedy 7.4 @Billy_Crystal @Meg_Ryan; fr Quand Harry rencontre Sally; es Cuando Harry encontró a Sally; pt-BR Harry e Sally: Feitos um para o Outro; pt-PT Um Amor Inevitável
Dirty Dancing (1987) romance drama 7.5 #dance @Patrick_Swayze @Jennifer_Grey; pt-BR Dirty Dancing: Ritmo Quente
Before Sunrise (1995) romance drama 7.9 #trains @Ethan_Hawke @Julie_Delpy @Richard_Linklater; es Antes del amanecer; pt-BR/pt-PT Antes do Amanhecer
Eternal Sunshine of the Spotless Mind (2004) romance scienceFiction drama 8.1 @Jim_Carrey @Kate_Winslet; es ¡Olvídate de mí!; pt-BR Brilho Eterno de uma Mente sem Lembranças; pt-PT O Despertar da Mente
My Big Fat Greek Wedding (2002) romance comedy 6.3 #wedding @Nia_Vardalos; fr Mariage à la grecque; es Mi gran boda griega; pt-BR Casamento Grego; pt-PT Viram-se Gregos para Casar
Crazy Rich Asians (2018) romance comedy 7 #wedding @Constance_Wu; es Locamente millonarios; pt-BR Podres de Ricos; pt-PT Asiáticos Doidos e Ricos
The Proposal (2009) romance comedy 7.1 @Sandra_Bullock @Ryan_Reynolds; fr La Proposition; es La proposición; pt-BR/pt-PT A Proposta
The Exorcist (1973) horror 7.7 #ghosts @Linda_Blair @William_Friedkin; fr L'Exorciste; es El exorcista; pt-BR/pt-PT O Exorcista; ar طارد الأرواح الشريرة
The Conjuring (2013) horror thriller 7.5 #ghosts #true @Vera_Farmiga @Patrick_Wilson; fr Conjuring : Les Dossiers Warren; es Expediente Warren: The Conjuring; pt-BR Invocação do Mal; pt-PT The Conjuring - A Evocação; ar الشعوذة
It (2017) horror 7.2 @Bill_Skarsgård; fr Ça; pt-BR It: A Coisa
The Shining (1980) horror thriller 8.2 #snow #ghosts @Jack_Nicholson @Stanley_Kubrick; es El resplandor; pt-BR O Iluminado; pt-PT Shining
A Nightmare on Elm Street (1984) horror 7.3 @Robert_Englund; fr Les Griffes de la nuit; es Pesadilla en Elm Street; pt-BR A Hora do Pesadelo; pt-PT Pesadelo em Elm Street
Halloween (1978) horror thriller 7.6 #halloween #serialKiller @Jamie_Lee_Curtis @John_Carpenter; fr La Nuit des masques; pt-BR Halloween: A Noite do Terror
Get Out (2017) horror mystery thriller 7.6 @Daniel_Kaluuya @Jordan_Peele; es Déjame salir; pt-BR Corra!; pt-PT Foge
Hereditary (2018) horror mystery thriller 7.3 @Toni_Collette; fr Hérédité; pt-BR/pt-PT Hereditário
A Quiet Place (2018) horror scienceFiction drama 7.4 #aliens @Emily_Blunt @John_Krasinski; fr Sans un bruit; es Un lugar tranquilo; pt-BR/pt-PT Um Lugar Silencioso; ar مكان هادئ
Saw (2004) horror mystery thriller 7.4 @Cary_Elwes; pt-BR Jogos Mortais; pt-PT Saw - Enigma Mortal
Shaun of the Dead (2004) horror comedy from:gb 7.5 #zombies @Simon_Pegg @Edgar_Wright; es Zombies Party; pt-BR Todo Mundo Quase Morto; pt-PT Zombies Party - Uma Noite... de Morte
Bram Stoker's Dracula (1992) horror romance 7.4 #vampires @Gary_Oldman @Keanu_Reeves @Francis_Ford_Coppola; fr Dracula; es/pt-BR/pt-PT Drácula de Bram Stoker; ar دراكولا
Interview with the Vampire (1994) horror drama fantasy 7.4 #vampires @Tom_Cruise @Brad_Pitt; fr Entretien avec un vampire; es Entrevista con el vampiro; pt-BR/pt-PT Entrevista com o Vampiro; ar مقابلة مع مصاص الدماء
World War Z (2013) horror action scienceFiction thriller 6.8 #zombies @Brad_Pitt; es/pt-BR Guerra Mundial Z; pt-PT WWZ: Guerra Mundial; ar الحرب العالمية زد
Zombieland (2009) comedy horror 7.3 #zombies @Emma_Stone @Woody_Harrelson; fr Bienvenue à Zombieland; es Bienvenidos a Zombieland; pt-BR Zumbilândia; pt-PT Zombieland; ar أرض الزومبي
The Blair Witch Project (1999) horror mystery 6.3 #magic @Heather_Donahue; fr Le Projet Blair Witch; es El proyecto de la bruja de Blair; pt-BR A Bruxa de Blair; pt-PT O Projecto Blair Witch
Sharknado (2013) horror scienceFiction 4 #sharks #disaster @Ian_Ziering
Jaws (1975) thriller horror adventure 7.7 #sharks #sea @Roy_Scheider @Steven_Spielberg; fr Les Dents de la mer; es Tiburón; pt-BR/pt-PT Tubarão; ar الفك المفترس
Psycho (1960) thriller horror 8.4 #serialKiller @Anthony_Perkins @Alfred_Hitchcock; fr Psychose; es Psicosis; pt-BR Psicose; pt-PT Psico; ar سايكو
Rear Window (1954) thriller mystery 8.3 @James_Stewart @Grace_Kelly @Alfred_Hitchcock; fr Fenêtre sur cour; es La ventana indiscreta; pt-BR/pt-PT Janela Indiscreta
Vertigo (1958) thriller mystery romance 8.1 @James_Stewart @Kim_Novak @Alfred_Hitchcock; fr Sueurs froides; es Vértigo; pt-BR Um Corpo que Cai; pt-PT A Mulher que Viveu Duas Vezes
Prisoners (2013) thriller drama crime 8.1 @Hugh_Jackman @Jake_Gyllenhaal @Denis_Villeneuve; es Prisioneros; pt-BR Os Suspeitos; pt-PT Raptadas
Gone Girl (2014) thriller mystery drama 7.9 @Ben_Affleck @Rosamund_Pike @David_Fincher; es Perdida; pt-BR Garota Exemplar; pt-PT Em Parte Incerta
Shutter Island (2010) thriller drama mystery 8.2 @Leonardo_DiCaprio @Martin_Scorsese; pt-BR Ilha do Medo; ar جزيرة شاتر
Se7en (1995) thriller crime mystery 8.4 #serialKiller @Brad_Pitt @Morgan_Freeman @David_Fincher; es Seven; pt-BR Se7en: Os Sete Crimes Capitais; pt-PT Sete Pecados Mortais
Zodiac (2007) thriller crime mystery 7.5 #serialKiller #journalists #true @Jake_Gyllenhaal @David_Fincher; pt-BR Zodíaco; pt-PT Zodiac
The Silence of the Lambs (1991) thriller crime drama 8.3 #serialKiller @Jodie_Foster @Anthony_Hopkins; fr Le Silence des agneaux; es El silencio de los corderos; pt-BR/pt-PT O Silêncio dos Inocentes; ar صمت الحملان
The Sixth Sense (1999) thriller mystery drama 7.9 #ghosts @Bruce_Willis @M._Night_Shyamalan; fr Sixième Sens; es El sexto sentido; pt-BR/pt-PT O Sexto Sentido; ar الحاسة السادسة
Memento (2000) thriller mystery 8.2 @Guy_Pearce @Christopher_Nolan; pt-BR Amnésia
The Prestige (2006) thriller mystery drama 8.2 #magic @Hugh_Jackman @Christian_Bale @Christopher_Nolan; fr Le Prestige; es El truco final; pt-BR O Grande Truque; pt-PT O Terceiro Passo
The Girl with the Dragon Tattoo (2011) thriller mystery crime 7.4 #serialKiller #journalists #snow @Daniel_Craig @Rooney_Mara @David_Fincher; fr Millénium : Les hommes qui n'aimaient pas les femmes; es Millennium: Los hombres que no amaban a las mujeres; pt-BR Millennium: Os Homens que Não Amavam as Mulheres; pt-PT Os Homens Que Odeiam as Mulheres
Argo (2012) thriller drama history 7.2 #true #spies @Ben_Affleck
Guess Who (2005) comedy romance 6 @Ashton_Kutcher
Knives Out (2019) mystery comedy crime 7.8 @Daniel_Craig @Ana_de_Armas @Rian_Johnson; fr À couteaux tirés; es Puñales por la espalda; pt-BR Entre Facas e Segredos; pt-PT Knives Out: Todos São Suspeitos
Murder on the Orient Express (2017) mystery crime drama 6.7 #trains #snow @Kenneth_Branagh @Johnny_Depp; fr Le Crime de l'Orient-Express; es Asesinato en el Orient Express; pt-BR Assassinato no Expresso do Oriente; pt-PT Um Crime no Expresso do Oriente; ar جريمة في قطار الشرق السريع
Pulp Fiction (1994) crime thriller comedy 8.5 @John_Travolta @Uma_Thurman @Quentin_Tarantino; pt-BR Pulp Fiction: Tempo de Violência
Goodfellas (1990) crime drama 8.5 #mafia #true @Robert_De_Niro @Ray_Liotta @Martin_Scorsese; fr Les Affranchis; es Uno de los nuestros; pt-BR Os Bons Companheiros; pt-PT Tudo Bons Rapazes
Scarface (1983) crime drama 8.2 #mafia @Al_Pacino @Brian_De_Palma; es El precio del poder; pt-BR Scarface; pt-PT Scarface, A Força do Poder
Casino (1995) crime drama 8 #mafia @Robert_De_Niro @Sharon_Stone @Martin_Scorsese; pt-BR Cassino
Ocean's Eleven (2001) crime thriller comedy 7.4 #heist @George_Clooney @Brad_Pitt @Steven_Soderbergh; es Ocean's Eleven: Hagan juego; pt-BR Onze Homens e um Segredo; pt-PT Ocean's Eleven - Façam as Vossas Apostas
Baby Driver (2017) crime action 7.5 #heist #cars #music @Ansel_Elgort @Edgar_Wright; pt-BR Em Ritmo de Fuga; pt-PT Baby Driver - Alta Velocidade
Catch Me If You Can (2002) crime drama 8 #true #planes @Leonardo_DiCaprio @Tom_Hanks @Steven_Spielberg; fr Arrête-moi si tu peux; es Atrápame si puedes; pt-BR Prenda-me se for Capaz; pt-PT Apanha-me se Puderes
The Usual Suspects (1995) crime thriller drama 8.2 @Kevin_Spacey; es Sospechosos habituales; pt-BR Os Suspeitos; pt-PT Os Suspeitos do Costume
The Wolf of Wall Street (2013) crime comedy drama 8 #true @Leonardo_DiCaprio @Margot_Robbie @Martin_Scorsese; fr Le Loup de Wall Street; es El lobo de Wall Street; pt-BR/pt-PT O Lobo de Wall Street; ar ذئب وول ستريت
Inception (2010) scienceFiction action adventure 8.4 @Leonardo_DiCaprio @Christopher_Nolan; es Origen; pt-BR/pt-PT A Origem; ar استهلال
Interstellar (2014) scienceFiction adventure drama 8.4 #space @Matthew_McConaughey @Anne_Hathaway @Christopher_Nolan; pt-BR Interestelar; ar بين النجوم
The Matrix (1999) scienceFiction action 8.2 #robots @Keanu_Reeves @Carrie-Anne_Moss; fr/es/pt-BR/pt-PT Matrix; ar المصفوفة
Arrival (2016) scienceFiction drama mystery 7.6 #aliens @Amy_Adams @Denis_Villeneuve; fr Premier Contact; es La llegada; pt-BR A Chegada; pt-PT O Primeiro Encontro; ar الوصول
Dune (2021) scienceFiction adventure 7.8 #desert #space @Timothée_Chalamet @Zendaya @Denis_Villeneuve; pt-BR/pt-PT Duna; ar كثيب
Blade Runner (1982) scienceFiction drama thriller 7.9 #robots @Harrison_Ford @Ridley_Scott; pt-BR Blade Runner: O Caçador de Androides; pt-PT Blade Runner - Perigo Iminente
The Terminator (1984) scienceFiction action thriller 7.7 #robots #timeTravel @Arnold_Schwarzenegger @James_Cameron; es Terminator; pt-BR O Exterminador do Futuro; pt-PT O Exterminador Implacável
The Martian (2015) scienceFiction drama adventure 7.7 #space #survival @Matt_Damon @Ridley_Scott; fr Seul sur Mars; es Marte; pt-BR/pt-PT Perdido em Marte; ar المريخي
Gravity (2013) scienceFiction thriller drama 7.2 #space #survival @Sandra_Bullock @George_Clooney @Alfonso_Cuarón; pt-BR/pt-PT Gravidade
Back to the Future (1985) scienceFiction adventure comedy 8.3 #timeTravel #cars @Michael_J._Fox @Robert_Zemeckis; fr Retour vers le futur; es Regreso al futuro; pt-BR De Volta para o Futuro; pt-PT Regresso ao Futuro; ar العودة إلى المستقبل
Edge of Tomorrow (2014) scienceFiction action 7.6 #timeTravel #aliens @Tom_Cruise @Emily_Blunt; es Al filo del mañana; pt-BR/pt-PT No Limite do Amanhã
Star Wars (1977) scienceFiction adventure action 8.2 #space #robots @Mark_Hamill @Harrison_Ford @George_Lucas; fr Star Wars : Un nouvel espoir; es Star Wars: Una nueva esperanza; pt-BR/pt-PT Star Wars: Uma Nova Esperança; ar حرب النجوم
Alien (1979) scienceFiction horror 8.2 #space #aliens @Sigourney_Weaver @Ridley_Scott; pt-BR Alien: O Oitavo Passageiro; pt-PT Alien - O Oitavo Passageiro
Her (2013) scienceFiction romance drama 7.8 #robots @Joaquin_Phoenix @Scarlett_Johansson; pt-BR Ela; pt-PT Uma História de Amor
Saving Private Ryan (1998) war drama 8.2 #ww2 @Tom_Hanks @Matt_Damon @Steven_Spielberg; fr Il faut sauver le soldat Ryan; es Salvar al soldado Ryan; pt-BR/pt-PT O Resgate do Soldado Ryan; ar إنقاذ الجندي رايان
1917 (2019) war drama thriller from:gb 8 @George_MacKay @Sam_Mendes
Dunkirk (2017) war action drama from:gb 7.4 #ww2 #sea #true @Fionn_Whitehead @Christopher_Nolan; fr/es Dunkerque; ar دنكيرك
Full Metal Jacket (1987) war drama 8.1 #vietnam @Matthew_Modine @Stanley_Kubrick; es La chaqueta metálica; pt-BR Nascido para Matar; pt-PT Nascido Para Matar
Apocalypse Now (1979) war drama 8.3 #vietnam @Martin_Sheen @Marlon_Brando @Francis_Ford_Coppola
Hacksaw Ridge (2016) war drama 8.2 #ww2 #true @Andrew_Garfield @Mel_Gibson; fr Tu ne tueras point; es Hasta el último hombre; pt-BR Até o Último Homem; pt-PT O Herói de Hacksaw Ridge
Das Boot (1981) war drama from:de 8.1 #submarine #sea #ww2 @Jürgen_Prochnow; fr Le Bateau; es El submarino; pt-BR O Barco: Inferno no Mar; pt-PT A Odisseia do Submarino 96
Inglourious Basterds (2009) war comedy drama 8.2 #ww2 @Brad_Pitt @Christoph_Waltz @Quentin_Tarantino; es Malditos bastardos; pt-BR Bastardos Inglórios; pt-PT Sacanas Sem Lei
The Good, the Bad and the Ugly (1966) western from:it 8.5 @Clint_Eastwood @Sergio_Leone; fr Le Bon, la Brute et le Truand; es El bueno, el feo y el malo; pt-BR Três Homens em Conflito; pt-PT O Bom, o Mau e o Vilão; ar الطيب والشرس والقبيح
Unforgiven (1992) western drama 7.9 #revenge @Clint_Eastwood @Gene_Hackman; fr Impitoyable; es Sin perdón; pt-BR Os Imperdoáveis; pt-PT Imperdoável
Django Unchained (2012) western drama 8.2 #revenge @Jamie_Foxx @Leonardo_DiCaprio @Quentin_Tarantino; es Django desencadenado; pt-BR Django Livre; pt-PT Django Libertado
True Grit (2010) western drama 7.2 #revenge #horses @Jeff_Bridges @Matt_Damon; es Valor de ley; pt-BR Bravura Indômita; pt-PT Indomável
Once Upon a Time in the West (1968) western from:it 8.3 #trains #revenge @Henry_Fonda @Claudia_Cardinale @Sergio_Leone; fr Il était une fois dans l'Ouest; es Hasta que llegó su hora; pt-BR Era uma Vez no Oeste; pt-PT Aconteceu no Oeste
Parasite (2019) korean thriller comedy drama from:kr 8.5 @Song_Kang-ho @Bong_Joon-ho; es Parásitos; pt-BR Parasita; pt-PT Parasitas; ar طفيلي
Oldboy (2003) korean thriller drama mystery action from:kr 8.2 #revenge @Choi_Min-sik @Park_Chan-wook
Train to Busan (2016) korean horror thriller action from:kr 7.7 #zombies #trains @Gong_Yoo; fr Dernier train pour Busan; es Tren a Busan; pt-BR Invasão Zumbi; pt-PT Train to Busan; ar قطار إلى بوسان
Seven Samurai (1954) action drama adventure from:jp 8.4 #martialArts @Toshiro_Mifune @Akira_Kurosawa; fr Les Sept Samouraïs; es Los siete samuráis; pt-BR/pt-PT Os Sete Samurais
Life Is Beautiful (1997) comedy drama romance from:it 8.4 #ww2 @Roberto_Benigni; fr La vie est belle; es La vida es bella; pt-BR/pt-PT A Vida é Bela; ar الحياة جميلة
Cinema Paradiso (1988) drama romance from:it 8.4 @Philippe_Noiret @Giuseppe_Tornatore; pt-BR Cinema Paradiso
Dangal (2016) drama action family from:in 8.1 #sport #true @Aamir_Khan; ar دانغال
3 Idiots (2009) comedy drama from:in 8 #school @Aamir_Khan
RRR (2022) action drama from:in 7.7 #history @N.T._Rama_Rao_Jr.
Another Round (2020) drama comedy from:dk 7.7 #teachers @Mads_Mikkelsen; fr Drunk; es Otra ronda; pt-BR Druk: Mais uma Rodada; pt-PT Mais uma Rodada
The Hunt (2012) drama from:dk 8.1 #teachers @Mads_Mikkelsen; fr La Chasse; es La caza; pt-BR/pt-PT A Caça
A Separation (2011) drama from:ir 7.9 @Asghar_Farhadi; fr Une séparation; es Nader y Simin, una separación; pt-BR A Separação; pt-PT Uma Separação; ar انفصال
Good Bye Lenin! (2003) comedy drama from:de 7.5 @Daniel_Brühl; pt-BR Adeus, Lenin!; pt-PT Adeus, Lenine!
Free Solo (2018) documentary adventure 7.9 #sport #mountains @Alex_Honnold
March of the Penguins (2005) documentary family from:fr 7 #animals #snow @Luc_Jacquet; fr La Marche de l'empereur; es El viaje del emperador; pt-BR/pt-PT A Marcha dos Pinguins; ar مسيرة البطاريق
Bowling for Columbine (2002) documentary 7.6 @Michael_Moore; pt-BR Tiros em Columbine
My Octopus Teacher (2020) documentary from:za 8 #sea #animals @Craig_Foster; fr La Sagesse de la pieuvre; es Lo que el pulpo me enseñó; pt-BR Professor Polvo; pt-PT A Sabedoria do Polvo
Apollo 11 (2019) documentary 7.9 #space #history @Neil_Armstrong
Searching for Sugar Man (2012) documentary music from:se 8 #music @Sixto_Rodriguez; pt-BR Procurando Sugar Man
Amy (2015) documentary music from:gb 7.7 #music @Amy_Winehouse; pt-BR Amy
Senna (2010) documentary from:gb 8 #cars #sport @Ayrton_Senna; pt-BR Senna
Blackfish (2013) documentary 8 #sea #animals @Gabriela_Cowperthwaite; pt-BR Blackfish: Fúria Animal
Ferrari (2023) new drama history 6.4 #cars #sport @Adam_Driver @Michael_Mann
Barbie (2023) new comedy adventure 7.1 @Margot_Robbie @Ryan_Gosling @Greta_Gerwig; ar باربي
Wonka (2023) new comedy family fantasy 7.1 @Timothée_Chalamet; ar وونكا
Dune: Part Two (2024) new scienceFiction adventure 8.2 #desert #space @Timothée_Chalamet @Zendaya @Denis_Villeneuve; fr Dune : Deuxième partie; es Dune: Parte Dos; pt-BR/pt-PT Duna: Parte Dois
Inside Out 2 (2024) new animation family comedy 7.6 #disney #pixar @Amy_Poehler; fr Vice-versa 2; es Del revés 2; pt-BR Divertida Mente 2; pt-PT Divertida-Mente 2
The Holdovers (2023) new comedy drama 7.8 #christmas #school #teachers #snow @Paul_Giamatti @Alexander_Payne; fr Winter Break; es Los que se quedan; pt-BR Os Rejeitados; pt-PT Os Excluídos
Anatomy of a Fall (2023) new thriller drama mystery from:fr 7.6 #law #snow @Sandra_Hüller @Justine_Triet; fr Anatomie d'une chute; es Anatomía de una caída; pt-BR/pt-PT Anatomia de uma Queda`,
  en: `
Four Weddings and a Funeral (1994) romance comedy from:gb 7 #wedding @Hugh_Grant @Andie_MacDowell
Trainspotting (1996) from:gb drama comedy 8.1 @Ewan_McGregor @Danny_Boyle
The Full Monty (1997) comedy drama from:gb 7.1 #dance @Robert_Carlyle
Lock, Stock and Two Smoking Barrels (1998) from:gb crime comedy 8.1 #heist @Jason_Statham @Guy_Ritchie
Snatch (2000) crime comedy from:gb 8.2 #boxing @Jason_Statham @Brad_Pitt @Guy_Ritchie
Hot Fuzz (2007) from:gb comedy action crime 7.8 #police @Simon_Pegg @Nick_Frost @Edgar_Wright
In Bruges (2008) comedy crime drama from:gb 7.9 @Colin_Farrell @Brendan_Gleeson @Martin_McDonagh
Bridget Jones's Diary (2001) from:gb romance comedy 6.8 @Renée_Zellweger @Colin_Firth
About Time (2013) romance comedy fantasy from:gb 7.8 #timeTravel #wedding @Domhnall_Gleeson @Rachel_McAdams
Yesterday (2019) from:gb comedy romance music 6.8 #music @Himesh_Patel @Danny_Boyle
Calendar Girls (2003) comedy drama from:gb 6.9 #true @Helen_Mirren
The Theory of Everything (2014) from:gb drama romance 7.7 #true @Eddie_Redmayne
Shakespeare in Love (1998) romance comedy drama from:gb 7.1 #history @Gwyneth_Paltrow
28 Days Later (2002) horror thriller from:gb 7.5 #zombies @Cillian_Murphy @Danny_Boyle
The Descent (2005) horror adventure from:gb 7.2 @Shauna_Macdonald
The Woman in Black (2012) horror drama from:gb 6.4 #ghosts @Daniel_Radcliffe
Wallace & Gromit: The Curse of the Were-Rabbit (2005) animation family comedy from:gb 7.5 #dogs #animals @Peter_Sallis
Shaun the Sheep Movie (2015) animation family comedy from:gb 7.3 #animals @Justin_Fletcher
Nanny McPhee (2005) family comedy fantasy from:gb 6.7 #magic @Emma_Thompson
Lawrence of Arabia (1962) from:gb adventure drama history war 8.3 #desert #true @Peter_O'Toole @David_Lean
The Bridge on the River Kwai (1957) war drama from:gb 8.1 #prison @Alec_Guinness @David_Lean
Zulu (1964) from:gb war drama history 7.7 #true @Michael_Caine
The Italian Job (1969) crime action comedy from:gb 7.2 #heist #cars @Michael_Caine
Get Carter (1971) from:gb crime thriller 7.3 #revenge @Michael_Caine
Chariots of Fire (1981) drama history from:gb 7.1 #sport #true @Ben_Cross
Touching the Void (2003) documentary adventure from:gb 8 #mountains #snow #survival @Joe_Simpson
Philomena (2013) drama comedy from:gb 7.6 #true #journalists @Judi_Dench @Steve_Coogan
The Banshees of Inisherin (2022) from:gb comedy drama 7.7 @Colin_Farrell @Brendan_Gleeson @Martin_McDonagh
Belfast (2021) drama from:gb 7.2 @Jamie_Dornan @Kenneth_Branagh
Once (2007) from:gb music romance drama 7.8 #music @Glen_Hansard`,
  fr: `
Intouchables (2011) comedy drama from:fr 8.5 #true @Omar_Sy @François_Cluzet
Le Fabuleux Destin d'Amélie Poulain (2001) from:fr romance comedy 8 @Audrey_Tautou @Jean-Pierre_Jeunet
Bienvenue chez les Ch'tis (2008) comedy from:fr 7.1 @Dany_Boon @Kad_Merad
Le Dîner de cons (1998) from:fr comedy 7.7 @Thierry_Lhermitte @Jacques_Villeret @Francis_Veber
La Grande Vadrouille (1966) comedy war from:fr 7.9 #ww2 @Louis_de_Funès @Bourvil @Gérard_Oury
Les Aventures de Rabbi Jacob (1973) from:fr comedy 7.4 #wedding @Louis_de_Funès @Gérard_Oury
L'Aile ou la Cuisse (1976) comedy from:fr 7.1 #cooking @Louis_de_Funès @Coluche
Le Gendarme de Saint-Tropez (1964) from:fr comedy 6.8 #police @Louis_de_Funès
Les Bronzés font du ski (1979) comedy from:fr 7.1 #snow #mountains @Michel_Blanc @Thierry_Lhermitte
Le Père Noël est une ordure (1982) christmas comedy from:fr 7.2 #christmas @Thierry_Lhermitte @Josiane_Balasko
Les Visiteurs (1993) comedy fantasy from:fr 7 #timeTravel #medieval @Jean_Reno @Christian_Clavier
Astérix & Obélix : Mission Cléopâtre (2002) from:fr comedy adventure family 6.7 #rome @Jamel_Debbouze @Alain_Chabat
OSS 117 : Le Caire, nid d'espions (2006) comedy from:fr 7 #spies @Jean_Dujardin @Bérénice_Bejo
Qu'est-ce qu'on a fait au Bon Dieu ? (2014) from:fr comedy 6.9 #wedding @Christian_Clavier
Le Sens de la fête (2017) comedy from:fr 6.9 #wedding @Jean-Pierre_Bacri
Taxi (1998) from:fr action comedy 7 #cars #police @Samy_Naceri
Léon (1994) action thriller crime from:fr 8.3 #revenge @Jean_Reno @Natalie_Portman @Luc_Besson
Le Professionnel (1981) from:fr action thriller 7.4 #spies #revenge @Jean-Paul_Belmondo
Les Tontons flingueurs (1963) comedy crime from:fr 7.8 #mafia @Lino_Ventura
Un prophète (2009) from:fr crime drama 7.8 #prison @Tahar_Rahim @Jacques_Audiard
La Haine (1995) drama crime from:fr 8.1 @Vincent_Cassel @Mathieu_Kassovitz
Les Choristes (2004) from:fr drama music 7.8 #music #school #teachers @Gérard_Jugnot
Le Grand Bleu (1988) drama adventure from:fr 7.5 #sea @Jean_Reno @Luc_Besson
Cyrano de Bergerac (1990) from:fr drama romance history 7.5 @Gérard_Depardieu
La Vie d'Adèle (2013) drama romance from:fr 7.7 @Adèle_Exarchopoulos
La Famille Bélier (2014) from:fr comedy drama 7.3 #music @Louane_Emera
La Môme (2007) drama music from:fr 7.5 #music #true @Marion_Cotillard
Jeux d'enfants (2003) from:fr romance drama comedy 7.4 @Guillaume_Canet @Marion_Cotillard
Le Comte de Monte-Cristo (2024) adventure drama from:fr 7.8 #revenge #prison @Pierre_Niney
Les Trois Mousquetaires : D'Artagnan (2023) from:fr adventure action history 6.7 @François_Civil @Vincent_Cassel
Ne le dis à personne (2006) thriller mystery from:fr 7.5 @François_Cluzet @Guillaume_Canet
Les Rivières pourpres (2000) from:fr thriller crime 6.9 #police #mountains #snow @Jean_Reno @Vincent_Cassel
BAC Nord (2021) thriller crime action from:fr 7.2 #police #true @Gilles_Lellouche
La Nuit du 12 (2022) from:fr thriller crime drama 7.1 #police @Bastien_Bouillon
Martyrs (2008) horror from:fr 7.1 @Morjana_Alaoui
Grave (2016) horror drama from:fr 6.9 @Garance_Marillier @Julia_Ducournau
Kirikou et la Sorcière (1998) animation family adventure from:fr 7.5 #magic @Michel_Ocelot
Ernest et Célestine (2012) animation family comedy from:fr 7.8 #bears #animals @Lambert_Wilson
Le Petit Nicolas (2009) family comedy from:fr 7.1 #school @Maxime_Godart
Belle et Sébastien (2013) family adventure from:fr 6.9 #dogs #animals #mountains @Félix_Bossuet
Microcosmos (1996) documentary from:fr 7.9 #animals @Claude_Nuridsany
Demain (2015) documentary from:fr 7.9 @Mélanie_Laurent
Le Chant du loup (2019) thriller action war from:fr 7 #submarine #sea @François_Civil @Omar_Sy
En eaux profondes (2022) from:fr thriller drama 5.9 @Ben_Affleck
Ce qui nous lie (2017) drama from:fr 6.9 #wine @Pio_Marmaï @Cédric_Klapisch
Tout sur ma mère (1999) drama from:es 7.8 @Cecilia_Roth @Pedro_Almodóvar`,
  es: `
Volver (2006) drama comedy from:es 7.6 @Penélope_Cruz @Pedro_Almodóvar
Todo sobre mi madre (1999) from:es drama 7.8 @Cecilia_Roth @Pedro_Almodóvar
Mujeres al borde de un ataque de nervios (1988) comedy drama from:es 7.5 @Carmen_Maura @Pedro_Almodóvar
Ocho apellidos vascos (2014) from:es comedy romance 6.5 @Dani_Rovira @Clara_Lago
Campeones (2018) comedy drama from:es 7.2 #sport @Javier_Gutiérrez
Perfectos desconocidos (2017) from:es comedy drama 7 @Belén_Rueda @Álex_de_la_Iglesia
El día de la bestia (1995) comedy horror from:es 7.3 #christmas @Santiago_Segura @Álex_de_la_Iglesia
Torrente, el brazo tonto de la ley (1998) from:es comedy crime 6.9 #police @Santiago_Segura
Padre no hay más que uno (2019) comedy family from:es 5.9 @Santiago_Segura
Bienvenido, Mister Marshall (1953) from:es comedy 7.9 @José_Isbert
Mar adentro (2004) drama from:es 8 #true @Javier_Bardem @Alejandro_Amenábar
Abre los ojos (1997) from:es thriller scienceFiction drama 7.7 @Eduardo_Noriega @Alejandro_Amenábar
Los otros (2001) horror mystery thriller from:es 7.6 #ghosts @Nicole_Kidman @Alejandro_Amenábar
El orfanato (2007) horror mystery thriller from:es 7.4 #ghosts @Belén_Rueda
[REC] (2007) horror from:es 7.4 #zombies #journalists @Manuela_Velasco
Celda 211 (2009) from:es thriller action crime 7.6 #prison @Luis_Tosar
La isla mínima (2014) thriller crime mystery from:es 7.2 #police @Raúl_Arévalo
Contratiempo (2016) from:es thriller mystery crime 8 #law @Mario_Casas
Tesis (1996) thriller horror mystery from:es 7.4 @Ana_Torrent @Alejandro_Amenábar
As bestas (2022) from:es thriller drama 7.5 @Denis_Ménochet
Lo imposible (2012) drama thriller from:es 7.5 #disaster #survival #true @Naomi_Watts @J.A._Bayona
La sociedad de la nieve (2023) from:es drama thriller adventure 7.8 #survival #snow #mountains #planes #true @Enzo_Vogrincic @J.A._Bayona
Los amantes del Círculo Polar (1998) romance drama from:es 7.6 #snow @Najwa_Nimri
Tres metros sobre el cielo (2010) from:es romance drama 7 @Mario_Casas
El secreto de sus ojos (2009) from:ar drama mystery thriller romance 8.2 #law @Ricardo_Darín
Relatos salvajes (2014) from:ar comedy drama thriller 8.1 #revenge #wedding @Ricardo_Darín @Damián_Szifron
Nueve reinas (2000) from:ar crime thriller 7.9 #heist @Ricardo_Darín
El hijo de la novia (2001) from:ar comedy drama romance 7.8 #cooking @Ricardo_Darín
Metegol (2013) animation family comedy from:ar 6.6 #football @Juan_José_Campanella
Argentina, 1985 (2022) from:ar drama history 7.6 #law #true @Ricardo_Darín
Roma (2018) from:mx drama 7.7 @Yalitza_Aparicio @Alfonso_Cuarón
Amores perros (2000) from:mx drama thriller 8 #dogs @Gael_García_Bernal @Alejandro_González_Iñárritu
Y tu mamá también (2001) from:mx drama romance 7.7 #travel @Gael_García_Bernal @Diego_Luna @Alfonso_Cuarón
Como agua para chocolate (1992) from:mx romance drama 7.1 #cooking @Lumi_Cavazos
No se aceptan devoluciones (2013) from:mx comedy drama 7.5 @Eugenio_Derbez
Nosotros los Nobles (2013) from:mx comedy 7.3 @Gonzalo_Vega
Ahí está el detalle (1940) from:mx comedy 7.9 #law @Cantinflas
El libro de la vida (2014) animation family adventure from:mx 7.3 @Diego_Luna
Diarios de motocicleta (2004) from:ar adventure drama 7.7 #travel #true @Gael_García_Bernal
Las aventuras de Tadeo Jones (2012) animation family adventure from:es 6 @Óscar_Barberán
El Cid: La leyenda (2003) animation family history from:es 5.6 #medieval @Natalia_Verbeke
Zipi y Zape y el club de la canica (2013) family adventure comedy from:es 6.1 #school @Javier_Fesser
Messi (2014) documentary from:es 7.1 #football #sport @Lionel_Messi
El silencio de otros (2018) documentary history from:es 8 @Almudena_Carracedo
La piel fría (2017) horror adventure from:es 6.1 @Ray_Stevenson`,
  'pt-BR': `
Cidade de Deus (2002) crime drama from:br 8.4 #mafia @Alexandre_Rodrigues @Fernando_Meirelles
Tropa de Elite (2007) from:br action crime drama 8 #police @Wagner_Moura @José_Padilha
Central do Brasil (1998) drama from:br 8 #travel @Fernanda_Montenegro @Walter_Salles
Ainda Estou Aqui (2024) from:br drama history 8.1 #true @Fernanda_Torres @Walter_Salles
O Auto da Compadecida (2000) comedy adventure from:br 8.4 @Matheus_Nachtergaele @Selton_Mello
Minha Mãe é uma Peça (2013) from:br comedy 7.3 @Paulo_Gustavo
Minha Mãe é uma Peça 2 (2016) comedy from:br 7.2 @Paulo_Gustavo
De Pernas pro Ar (2010) from:br comedy 6.3 @Ingrid_Guimarães
Se Eu Fosse Você (2006) comedy from:br 6.4 @Tony_Ramos @Glória_Pires
Até que a Sorte nos Separe (2012) from:br comedy 6 @Leandro_Hassum
O Candidato Honesto (2014) comedy from:br 6 #presidents @Leandro_Hassum
Vai que Cola (2015) from:br comedy 5.8 @Paulo_Gustavo
Que Horas Ela Volta? (2015) drama comedy from:br 7.8 @Regina_Casé
Bicho de Sete Cabeças (2000) from:br drama 7.7 @Rodrigo_Santoro
Carandiru (2003) drama crime from:br 7.6 #prison #true @Rodrigo_Santoro
Olga (2004) from:br drama history war 7.2 #ww2 #true @Camila_Morgado
Dois Filhos de Francisco (2005) drama music from:br 7.1 #music #true @Ângelo_Antônio
Elis (2016) from:br drama music 7.2 #music #true @Andréia_Horta
Nosso Lar (2010) drama fantasy from:br 6.9 @Renato_Prieto
Bacurau (2019) from:br thriller western 7.3 #revenge @Sônia_Braga @Kleber_Mendonça_Filho
O Lobo Atrás da Porta (2013) thriller crime drama from:br 7.4 #police @Leandra_Leal
Assalto ao Banco Central (2011) from:br crime thriller 6.2 #heist #true @Milhem_Cortaz
As Boas Maneiras (2017) horror fantasy from:br 6.8 @Marjorie_Estiano
Morto Não Fala (2018) horror thriller from:br 6.3 @Daniel_de_Oliveira
Hoje Eu Quero Voltar Sozinho (2014) romance drama from:br 7.8 #school @Ghilherme_Lobo
Lisbela e o Prisioneiro (2003) from:br romance comedy 7.7 @Selton_Mello
Eduardo e Mônica (2020) romance drama from:br 6.9 @Alice_Braga
O Palhaço (2011) from:br comedy drama 7.4 @Selton_Mello
Turma da Mônica: Laços (2019) family comedy adventure from:br 7.2 #dogs @Giulia_Benite
O Menino e o Mundo (2013) animation family adventure from:br 7.5 @Alê_Abreu
Rio (2011) animation family comedy from:br 6.9 #animals @Rodrigo_Santoro
Detetives do Prédio Azul: O Filme (2017) family adventure from:br 6.4 #magic @Letícia_Braga
Xuxa e os Duendes (2001) family fantasy from:br 4 #magic @Xuxa_Meneghel
Pelé Eterno (2004) documentary from:br 7.6 #football #sport @Pelé
Pelé: O Nascimento de uma Lenda (2016) drama from:br 7.2 #football #sport #true @Kevin_de_Paula
Heleno (2011) from:br drama 6.9 #football #true @Rodrigo_Santoro
Democracia em Vertigem (2019) documentary from:br 7.2 #presidents @Petra_Costa
Ilha das Flores (1989) documentary from:br 8.4 @Jorge_Furtado
Jogo de Cena (2007) documentary from:br 8 @Eduardo_Coutinho
Carlota Joaquina, Princesa do Brazil (1995) from:br comedy history 6.8 #kings @Marieta_Severo
Cine Holliúdy (2012) comedy from:br 7 @Edmilson_Filho
Faroeste Caboclo (2013) from:br action drama romance 6.9 #mafia @Fabrício_Boliveira
Bingo: O Rei das Manhãs (2017) drama comedy from:br 7.5 #true @Vladimir_Brichta
Ó Paí, Ó (2007) from:br comedy music 6.8 #music @Lázaro_Ramos
Gabriela, Cravo e Canela (1983) romance comedy from:br 6.3 #cooking @Sônia_Braga`,
  'pt-PT': `
A Canção de Lisboa (1933) comedy music from:pt 7.6 #music @Vasco_Santana @Beatriz_Costa
O Pai Tirano (1941) from:pt comedy 8 @Vasco_Santana @Ribeirinho
O Pátio das Cantigas (1942) comedy music from:pt 7.9 #music @Vasco_Santana
O Leão da Estrela (1947) from:pt comedy 7.5 #football @António_Silva
O Pátio das Cantigas (2015) comedy from:pt 5 @Miguel_Guilherme
O Leão da Estrela (2015) from:pt comedy 4.6 #football @Miguel_Guilherme
A Gaiola Dourada (2013) comedy from:pt 7.2 @Rita_Blanco @Joaquim_de_Almeida
Balas & Bolinhos (2001) from:pt comedy crime 6.6 #heist @Luís_Ismael
Sorte Nula (2004) comedy thriller from:pt 6.5 @António_Feio
Bem Bom (2020) from:pt music drama comedy 6.5 #music #true @Bárbara_Branco
Variações (2019) drama music from:pt 7.2 #music #true @Sérgio_Praia
Amália (2008) from:pt drama music 6.5 #music #true @Sandra_Barata_Belo
Capitães de Abril (2000) drama history war from:pt 7 #true @Maria_de_Medeiros
Os Mutantes (1998) from:pt drama 6.9 @Ana_Moreira @Teresa_Villaverde
Call Girl (2007) thriller crime drama from:pt 6.2 #police @Soraia_Chaves @António-Pedro_Vasconcelos
O Crime do Padre Amaro (2005) from:pt drama romance 5.9 @Soraia_Chaves
Os Maias (2014) drama romance history from:pt 6.6 @Graciano_Dias @João_Botelho
Mistérios de Lisboa (2010) from:pt drama romance mystery 7.4 @Adriano_Luz @Raúl_Ruiz
Aniki Bóbó (1942) family drama from:pt 7.6 #school @Manoel_de_Oliveira
Tabu (2012) from:pt drama romance 7.2 @Teresa_Madruga @Miguel_Gomes
São Jorge (2016) drama from:pt 6.9 #boxing @Nuno_Lopes
Listen (2020) from:pt drama 7.1 @Lúcia_Moniz
Soldado Milhões (2018) war drama from:pt 6.6 #true @João_Arrais
Alice (2005) from:pt drama mystery 7.2 @Nuno_Lopes
Coisa Ruim (2006) horror mystery from:pt 5.9 #ghosts @Adriano_Luz
Diamantino (2018) from:pt comedy fantasy 6.7 #football @Carloto_Cotta
Parque Mayer (2018) drama comedy from:pt 6.9 #dance @Francisco_Froes
Ruth (2018) from:pt drama 6 #football #true @Igor_Regalla
Eusébio: História de uma Lenda (2017) documentary from:pt 7.4 #football #sport @Eusébio
Ronaldo (2015) documentary from:pt 6.3 #football #sport @Cristiano_Ronaldo
Fado (2007) documentary music from:pt 7.3 #music @Carlos_Saura
José e Pilar (2010) documentary from:pt 8.2 #writers @José_Saramago
A Ovelha Choné: O Filme (2015) animation family comedy from:gb 7.3 #animals @Justin_Fletcher
Nayola (2022) animation drama war from:pt 7 @José_Miguel_Ribeiro
O Fim da Inocência (2017) drama from:pt 5.5 @Oksana_Tkach
Snu (2019) from:pt romance drama 6.3 #true @Inês_Castel-Branco
Terra Nova (2020) drama adventure from:pt 6.2 #sea #snow @Vítor_Norte
Índice Médio de Felicidade (2017) from:pt comedy drama 6.5 #travel @Marco_D'Almeida
Curral de Moinas: Os Banqueiros do Povo (2022) comedy from:pt 5.6 @João_Paulo_Rodrigues
Carga (2018) from:pt thriller drama 6.1 @Rita_Blanco`,
  ar: `
الإرهاب والكباب (1992) comedy drama from:eg 8 @عادل_إمام @يسرا
السفارة في العمارة (2005) from:eg comedy 7.2 @عادل_إمام
عسل إسود (2010) comedy drama from:eg 7.8 #travel @أحمد_حلمي
إكس لارج (2011) from:eg comedy drama romance 7.2 @أحمد_حلمي
صعيدي في الجامعة الأمريكية (1998) comedy from:eg 7.6 #school @محمد_هنيدي
همام في أمستردام (1999) from:eg comedy 7.3 #travel @محمد_هنيدي
اللمبي (2002) comedy from:eg 6.8 @محمد_سعد
إشاعة حب (1960) from:eg comedy romance 8.2 @عمر_الشريف @سعاد_حسني
ابن حميدو (1957) comedy romance from:eg 7.8 #sea @إسماعيل_ياسين
الزوجة الثانية (1967) from:eg drama 8.1 @سعاد_حسني @صلاح_أبو_سيف
باب الحديد (1958) drama crime from:eg 7.6 #trains @يوسف_شاهين @هند_رستم
الناصر صلاح الدين (1963) from:eg drama war history 7.7 #medieval @أحمد_مظهر @يوسف_شاهين
الأرض (1970) drama from:eg 8 @محمود_المليجي @يوسف_شاهين
دعاء الكروان (1959) from:eg drama romance 7.8 #revenge @فاتن_حمامة
نهر الحب (1960) romance drama from:eg 7.6 @فاتن_حمامة @عمر_الشريف
أبي فوق الشجرة (1969) from:eg romance music drama 6.9 #music @عبد_الحليم_حافظ
سهر الليالي (2003) romance drama from:eg 7.7 @منى_زكي
هيبتا (2016) from:eg romance drama 7.3 @ماجد_الكدواني
الفيل الأزرق (2014) thriller mystery horror from:eg 8 #doctors @كريم_عبد_العزيز @مروان_حامد
الفيل الأزرق 2 (2019) from:eg thriller mystery horror 7.6 #doctors @كريم_عبد_العزيز @مروان_حامد
122 (2019) thriller horror from:eg 6 #doctors @طارق_لطفي
الإنس والجن (1985) horror drama from:eg 6.2 #ghosts @عادل_إمام @يسرا
إبراهيم الأبيض (2009) action crime drama from:eg 7.3 #mafia @أحمد_السقا @مروان_حامد
تيتو (2004) from:eg action crime 7.1 #police @أحمد_السقا
الجزيرة (2007) action crime drama from:eg 8 #mafia #police @أحمد_السقا
ولاد رزق (2015) from:eg action crime comedy 7.4 #heist @أحمد_عز
الممر (2019) war action history from:eg 7.7 #true @أحمد_عز
كيرة والجن (2022) from:eg action drama history 7.9 #true @كريم_عبد_العزيز @أحمد_عز @مروان_حامد
الحريفة (2024) comedy drama from:eg 7 #football #sport @نور_النبوي
العالمي (2009) from:eg drama 6.7 #football #sport @يوسف_الشريف
واحد صفر (2009) drama from:eg 7 #football @إلهام_شاهين
بيت من لحم (2019) from:eg drama 6 @إيناس_الدغيدي
كفرناحوم (2018) from:lb drama 8.4 @زين_الرافعي @نادين_لبكي
سكر بنات (2007) from:lb comedy romance drama 7.1 @نادين_لبكي
وهلأ لوين (2011) from:lb comedy drama 7.4 @نادين_لبكي
ذيب (2014) from:jo adventure drama thriller 7.2 #desert @جاسر_عيد
وجدة (2012) from:sa drama family 7.5 #school @وعد_محمد @هيفاء_المنصور
الرسالة (1976) from:lb drama history war 8.3 #desert @عبد_الله_غيث @مصطفى_العقاد
الفارس والأميرة (2019) animation family adventure from:eg 6.8 #princess @محمد_هنيدي
بلال (2015) animation family history from:ae 7 #desert @أيمن_جمال`,
};

/**
 * Has the same row format and the same keys as `FILMS`, and needs both: `titlesIn` looks up one
 * list in the two tables. The year is a single one for series as well. A row may begin with a
 * country only where `COUNTRIES` has a name for that country's series in this list. In the Arabic
 * rows that holds for 'from:tr' and 'from:jp', so "نور" goes to the Turkish series and "عدنان
 * ولينا" to the old cartoons. An editor may show Arabic rows in another visual order, but the
 * stored order is the same: name, year, genres, rating, marks.
 */
const SERIES: Record<string, string> = {
  everywhere: `
Breaking Bad (2008) crime drama 8.9 #mafia #teachers @Bryan_Cranston @Aaron_Paul; ar بريكنج باد
The Sopranos (1999) crime drama 8.7 #mafia @James_Gandolfini; fr Les Soprano; es Los Soprano; pt-BR Família Soprano; pt-PT Os Sopranos
The Wire (2002) crime drama 8.6 #police @Dominic_West; fr Sur écoute; pt-BR A Escuta
True Detective (2014) crime drama mystery 8.3 #police @Matthew_McConaughey @Woody_Harrelson
Sherlock (2010) crime drama mystery from:gb 8.5 #police @Benedict_Cumberbatch; ar شيرلوك
Peaky Blinders (2013) crime drama from:gb 8.5 #mafia @Cillian_Murphy; ar بيكي بلايندرز
Narcos (2015) crime drama 8 #mafia #true @Wagner_Moura @Pedro_Pascal; ar ناركوس
Mindhunter (2017) crime drama thriller 8.1 #serialKiller #police @Jonathan_Groff @David_Fincher
Dexter (2006) crime drama mystery 8.2 #serialKiller #police @Michael_C._Hall
Broadchurch (2013) crime drama mystery from:gb 8 #police @David_Tennant @Olivia_Colman
The Bridge (2011) crime drama mystery from:se 8.2 #police @Sofia_Helin; fr Bron; es El puente; pt-BR/pt-PT A Ponte
The Killing (2007) crime drama mystery from:dk 7.9 #police @Sofie_Gråbøl; fr The Killing : Forbrydelsen; es Forbrydelsen: Crónica de un asesinato
Better Call Saul (2015) crime drama 8.7 #law @Bob_Odenkirk
Money Heist (2017) crime drama action from:es 8.2 #heist @Úrsula_Corberó @Álvaro_Morte; fr/es La casa de papel; pt-BR/pt-PT La Casa de Papel; ar لا كاسا دي بابيل
Lupin (2021) crime drama mystery from:fr 7.8 #heist @Omar_Sy; ar لوبين
Prison Break (2005) action crime drama 8.1 #prison @Wentworth_Miller; pt-BR Prison Break: Em Busca da Verdade; ar بريزون بريك
24 (2001) action drama thriller 7.8 #spies @Kiefer_Sutherland; fr 24 heures chrono; pt-BR 24 Horas
Friends (1994) comedy 8.4 @Jennifer_Aniston @Matthew_Perry; ar فريندز
The Office (2005) comedy 8.6 @Steve_Carell
Brooklyn Nine-Nine (2013) comedy crime 8.2 #police @Andy_Samberg
Modern Family (2009) comedy 7.9 @Sofía_Vergara; pt-BR Família Moderna; pt-PT Uma Família Muito Moderna
The Big Bang Theory (2007) comedy 7.9 @Jim_Parsons; pt-BR Big Bang: A Teoria; pt-PT A Teoria do Big Bang
Ted Lasso (2020) comedy drama 8.4 #football #sport @Jason_Sudeikis
Fleabag (2016) comedy drama from:gb 8.3 @Phoebe_Waller-Bridge
How I Met Your Mother (2005) comedy romance 8.1 @Neil_Patrick_Harris; es Cómo conocí a vuestra madre; pt-BR Como Eu Conheci Sua Mãe; pt-PT Foi Assim Que Aconteceu
Schitt's Creek (2015) comedy from:ca 7.9 @Eugene_Levy
Stranger Things (2016) scienceFiction drama mystery 8.6 @Millie_Bobby_Brown @Winona_Ryder; ar أشياء غريبة
Black Mirror (2011) scienceFiction drama from:gb 8.3 @Charlie_Brooker; ar المرآة السوداء
Dark (2017) scienceFiction drama mystery from:de 8.4 #timeTravel @Louis_Hofmann; ar دارك
The Mandalorian (2019) scienceFiction action adventure 8.4 #space @Pedro_Pascal; fr Le Mandalorien; ar الماندالوريان
Doctor Who (2005) scienceFiction drama adventure from:gb 7.5 #timeTravel #aliens @David_Tennant
Game of Thrones (2011) fantasy drama action 8.5 #dragons @Emilia_Clarke @Kit_Harington; fr Le Trône de fer; es Juego de tronos; pt-BR/pt-PT A Guerra dos Tronos; ar صراع العروش
The Witcher (2019) fantasy action drama 8 #magic @Henry_Cavill; ar الساحر
The Crown (2016) drama history from:gb 8.2 #kings #true @Claire_Foy @Olivia_Colman; es La corona; ar التاج
Chernobyl (2019) drama history 8.7 #disaster #true @Jared_Harris @Stellan_Skarsgård; ar تشيرنوبيل
Downton Abbey (2010) drama romance history from:gb 8.1 @Hugh_Bonneville @Maggie_Smith
Grey's Anatomy (2005) drama romance 8.2 #doctors @Ellen_Pompeo; es Anatomía de Grey; pt-BR/pt-PT Anatomia de Grey; ar تشريح جراي
House (2004) drama mystery 8.6 #doctors @Hugh_Laurie; fr Dr House; pt-BR/pt-PT Dr. House; ar دكتور هاوس
The Good Doctor (2017) drama 8.5 #doctors @Freddie_Highmore; fr Good Doctor; pt-BR The Good Doctor: O Bom Doutor; ar الطبيب الجيد
Suits (2011) drama comedy 8.2 #law @Gabriel_Macht; fr Suits : Avocats sur mesure; es Suits: La clave del éxito; pt-BR Suits: Homens de Terno; ar سوتس
Bridgerton (2020) romance drama 8.1 #history @Jonathan_Bailey; fr La Chronique des Bridgerton; es Los Bridgerton; ar بريدجرتون
The Queen's Gambit (2020) drama 8.5 #chess @Anya_Taylor-Joy; fr Le Jeu de la dame; es Gambito de dama; pt-BR O Gambito da Rainha; pt-PT Gambito de Dama; ar مناورة الملكة
The Walking Dead (2010) horror drama action 8.1 #zombies @Andrew_Lincoln @Norman_Reedus; ar الموتى السائرون
The Haunting of Hill House (2018) horror drama mystery 8.1 #ghosts @Michiel_Huisman; es La maldición de Hill House; pt-BR A Maldição da Residência Hill
Vikings (2013) action drama history 8.1 #vikings @Travis_Fimmel @Katheryn_Winnick; ar الفايكنج
Band of Brothers (2001) war drama 8.6 #ww2 #true @Damian_Lewis; fr Frères d'armes; es Hermanos de sangre; pt-BR Irmãos de Guerra; pt-PT Irmãos de Armas
Yellowstone (2018) western drama 8.2 #horses @Kevin_Costner
Squid Game (2021) korean drama action mystery from:kr 7.8 @Lee_Jung-jae; es El juego del calamar; pt-BR Round 6; ar لعبة الحبار
Crash Landing on You (2019) korean romance comedy drama from:kr 8.6 @Hyun_Bin @Son_Ye-jin; pt-BR Pousando no Amor; ar هبوط اضطراري للحب
Attack on Titan (2013) anime animation action scienceFiction from:jp 8.7 #anime @Yuki_Kaji; fr L'Attaque des Titans; es Ataque a los titanes; pt-BR Attack on Titan; ar هجوم العمالقة
One Piece (1999) anime animation action adventure comedy from:jp 8.7 #anime #pirates @Mayumi_Tanaka; ar ون بيس
Death Note (2006) anime animation mystery from:jp 8.6 #anime @Mamoru_Miyano
Bluey (2018) animation family comedy from:au 8.7 #dogs #animals @Melanie_Zanetti
Paw Patrol (2013) animation family from:ca 6.7 #dogs #animals @Owen_Mason; fr La Pat' Patrouille; es La patrulla canina; pt-BR Patrulha Canina; pt-PT Patrulha Pata; ar دورية المخالب
The Simpsons (1989) animation comedy 8 @Dan_Castellaneta; fr Les Simpson; es Los Simpson; pt-BR/pt-PT Os Simpsons; ar عائلة سمبسون
Planet Earth (2006) documentary from:gb 8.5 #animals @David_Attenborough; fr Planète Terre; es Planeta Tierra; pt-BR/pt-PT Planeta Terra; ar كوكب الأرض
Our Planet (2019) documentary from:gb 8.6 #animals @David_Attenborough; fr Notre planète; es Nuestro planeta; pt-BR Nosso Planeta; pt-PT O Nosso Planeta; ar كوكبنا
Chef's Table (2015) documentary 8.2 #cooking @David_Gelb
Formula 1: Drive to Survive (2019) documentary 8.3 #cars #sport @Max_Verstappen; fr Formula 1 : Pilotes de leur destin; es Formula 1: La emoción de un Grand Prix; pt-BR F1: Dirigir para Viver
Making a Murderer (2015) documentary crime 8.2 #law #prison @Steven_Avery`,
  en: `
Fawlty Towers (1975) comedy from:gb 8.7 @John_Cleese
Only Fools and Horses (1981) from:gb comedy 8.8 @David_Jason
Father Ted (1995) comedy from:gb 8.7 @Dermot_Morgan
Blackadder (1983) from:gb comedy history 8.5 @Rowan_Atkinson
Mr. Bean (1990) comedy from:gb 8.6 @Rowan_Atkinson
The Inbetweeners (2008) from:gb comedy 8.4 #school @Simon_Bird
Luther (2010) crime drama mystery from:gb 8.4 #police @Idris_Elba
Line of Duty (2012) from:gb crime drama thriller 8.7 #police @Martin_Compston
Happy Valley (2014) crime drama from:gb 8.5 #police @Sarah_Lancashire
Midsomer Murders (1997) from:gb crime mystery drama 7.8 #police @John_Nettles
Death in Paradise (2011) crime comedy mystery from:gb 7.9 #police @Ben_Miller
Vera (2011) from:gb crime drama mystery 8 #police @Brenda_Blethyn
Call the Midwife (2012) drama history from:gb 8.5 #doctors @Jenny_Agutter
Poldark (2015) from:gb drama romance history 8.2 @Aidan_Turner
Outlander (2014) romance drama fantasy from:gb 8.4 #timeTravel @Caitríona_Balfe
Coronation Street (1960) from:gb drama 5.6 @William_Roache
EastEnders (1985) drama from:gb 4.8 @Adam_Woodyatt
The Great British Bake Off (2010) documentary from:gb 8.6 #cooking @Paul_Hollywood
Top Gear (2002) documentary comedy from:gb 8.7 #cars @Jeremy_Clarkson
Blue Planet II (2017) documentary from:gb 9 #sea #animals @David_Attenborough
Peppa Pig (2004) animation family from:gb 6.5 #animals @Harley_Bird
Postman Pat (1981) animation family from:gb 6.7 @Ken_Barrie
All Creatures Great and Small (2020) drama comedy from:gb 8.5 #animals #doctors @Nicholas_Ralph
The Night Manager (2016) from:gb thriller drama 8 #spies @Tom_Hiddleston
Slow Horses (2022) thriller drama from:gb 8.2 #spies @Gary_Oldman
Spooks (2002) from:gb action drama thriller 8.2 #spies @Peter_Firth
Derry Girls (2018) comedy from:gb 8.5 #school @Saoirse-Monica_Jackson
Gavin & Stacey (2007) from:gb comedy romance 8.3 @James_Corden
Pride and Prejudice (1995) romance drama history from:gb 8.8 @Colin_Firth @Jennifer_Ehle
Grand Designs (1999) documentary from:gb 8.5 @Kevin_McCloud`,
  fr: `
Dix pour cent (2015) comedy drama from:fr 8.2 @Camille_Cottin
Kaamelott (2005) from:fr comedy fantasy 8.6 #medieval @Alexandre_Astier
H (1998) comedy from:fr 7.8 #doctors @Jamel_Debbouze
Plus belle la vie (2004) from:fr drama 2.9 @Michel_Cordes
Engrenages (2005) crime drama from:fr 8.1 #police #law @Caroline_Proust
Le Bureau des légendes (2015) from:fr thriller drama 8.7 #spies @Mathieu_Kassovitz
HPI (2021) crime comedy from:fr 7.2 #police @Audrey_Fleurot
Capitaine Marleau (2015) from:fr crime comedy mystery 6.9 #police @Corinne_Masiero
Les Revenants (2012) fantasy drama mystery from:fr 8 #zombies @Anne_Consigny
Scènes de ménages (2009) from:fr comedy 6.4 @Valérie_Karsenti
Un village français (2009) war drama history from:fr 8.2 #ww2 @Robin_Renucci
Baron noir (2016) from:fr drama 8.1 #presidents @Kad_Merad
Miraculous (2015) animation family action from:fr 7.6 #superheroes @Anouck_Hautbois
C'est pas sorcier (1993) documentary family from:fr 8.9 @Fred_Courant`,
  es: `
La que se avecina (2007) from:es comedy 7.6 @José_Luis_Gil
Aquí no hay quien viva (2003) comedy from:es 8.1 @Fernando_Tejero
El Ministerio del Tiempo (2015) from:es fantasy adventure history 8 #timeTravel @Rodolfo_Sancho
Élite (2018) thriller crime drama from:es 7.3 #school @Itzan_Escamilla
Vis a vis (2015) from:es thriller crime drama 8 #prison @Maggie_Civantos
Antidisturbios (2020) thriller crime drama from:es 7.9 #police @Vicky_Luengo
Cuéntame cómo pasó (2001) from:es drama comedy history 7 @Imanol_Arias
Gran Hotel (2011) drama mystery romance from:es 8.2 @Yon_González
Isabel (2012) from:es drama history 8.1 #medieval #kings @Michelle_Jenner
Café con aroma de mujer (2021) from:co romance drama 7.9 @William_Levy
Betty, la fea (1999) from:co romance comedy 8.3 @Ana_María_Orozco
La reina del sur (2011) from:mx drama crime 8 #mafia @Kate_del_Castillo
El Chavo del 8 (1973) from:mx comedy family 8.5 #school @Roberto_Gómez_Bolaños
El marginal (2016) from:ar crime drama thriller 8.1 #prison @Juan_Minujín
El hombre y la Tierra (1974) documentary from:es 9 #animals @Félix_Rodríguez_de_la_Fuente`,
  'pt-BR': `
Avenida Brasil (2012) from:br drama romance 8.2 #revenge @Débora_Falabella @Adriana_Esteves
O Clone (2001) romance drama from:br 8 @Giovanna_Antonelli
Pantanal (2022) from:br romance drama 7.8 #horses @Marcos_Palmeira
A Grande Família (2001) comedy from:br 8.2 @Marco_Nanini
Sai de Baixo (1996) from:br comedy 7.9 @Miguel_Falabella
Os Normais (2001) comedy romance from:br 8.3 @Fernanda_Torres
Porta dos Fundos (2012) from:br comedy 8 @Gregório_Duvivier
Sob Pressão (2017) drama from:br 8.5 #doctors @Marjorie_Estiano
3% (2016) from:br scienceFiction drama thriller 7.3 @Bianca_Comparato
Cidade Invisível (2021) fantasy crime mystery from:br 7.3 #police #magic @Marco_Pigossi
Bom Dia, Verônica (2020) from:br thriller crime drama 7.5 #police #serialKiller @Tainá_Müller
Impuros (2018) crime drama from:br 8 #mafia #police @Raphael_Logam
Castelo Rá-Tim-Bum (1994) family comedy fantasy from:br 8.8 #magic @Cassio_Scapin
Galinha Pintadinha (2006) animation family from:br 6.2 #animals #music @Juliano_Prado
Sítio do Picapau Amarelo (2001) family fantasy from:br 8.1 #magic @Isabelle_Drummond`,
  'pt-PT': `
Glória (2021) thriller drama history from:pt 7.3 #spies @Miguel_Nunes
Rabo de Peixe (2023) from:pt thriller crime drama 7.6 #mafia #sea @José_Condessa
Conta-me Como Foi (2007) drama comedy history from:pt 8.4 @Miguel_Guilherme
Gato Fedorento (2003) from:pt comedy 8.9 @Ricardo_Araújo_Pereira
Pôr do Sol (2021) comedy from:pt 8.7 #wine @Gabriela_Barros
Bem-vindos a Beirais (2013) from:pt comedy drama 7 @Pepê_Rapazote
Inspetor Max (2004) crime family comedy from:pt 6.5 #dogs #police @Rui_Santos
Morangos com Açúcar (2003) from:pt drama romance 4.9 #school @Benedita_Pereira
Laços de Sangue (2010) drama romance from:pt 7.2 @Joana_Santos
Ouro Verde (2017) from:pt drama romance 7.4 #revenge @Diogo_Morgado
Mar Salgado (2014) drama romance from:pt 7 #sea @Margarida_Vila-Nova
Equador (2008) from:pt drama history romance 7.6 @Filipe_Duarte
A Espia (2020) thriller history drama from:pt 7.2 #spies #ww2 @Daniela_Ruah
Sul (2019) from:pt crime drama thriller 7.5 #police @Adriano_Luz
Auga Seca (2020) crime thriller from:pt 6.6 #police @Victoria_Guerra
Vento Norte (2021) from:pt drama history 7.4 @Almeno_Gonçalves
Herman Enciclopédia (1997) comedy from:pt 8.9 @Herman_José
Rua Sésamo (1989) family from:pt 8.5 @Alexandra_Lencastre
Portugal, um Retrato Social (2007) documentary history from:pt 8.3 @António_Barreto
Vila Faia (1982) from:pt drama romance 7 #wine @Nicolau_Breyner`,
  ar: `
باب الحارة (2006) from:sy drama history 7.3 @عباس_النوري
ضيعة ضايعة (2008) from:sy comedy 9.1 @باسم_ياخور @نضال_سيجري
التغريبة الفلسطينية (2004) from:sy drama war history 9.2 @جمال_سليمان
الهيبة (2017) from:sy action drama crime 7.5 #mafia @تيم_حسن
ليالي الحلمية (1987) drama from:eg 8.6 @يحيى_الفخراني
رأفت الهجان (1988) from:eg drama thriller history 8.9 #spies #true @محمود_عبد_العزيز
لن أعيش في جلباب أبي (1996) drama from:eg 8.9 @نور_الشريف
الاختيار (2020) from:eg action drama war 8 #true @أمير_كرارة
ما وراء الطبيعة (2020) horror mystery fantasy from:eg 8 #ghosts #doctors @أحمد_أمين
جراند أوتيل (2016) from:eg drama mystery romance 8.7 @عمرو_يوسف
الكبير أوي (2010) comedy from:eg 8.3 @أحمد_مكي
طاش ما طاش (1993) from:sa comedy 8 @ناصر_القصبي
درب الزلق (1977) from:kw comedy 9 @عبد_الحسين_عبد_الرضا
قيامة أرطغرل (2014) from:tr action drama history war 7.9 #medieval @إنجين_ألتان
حريم السلطان (2011) from:tr drama romance history 7.5 #kings @خالد_أرغنتش
العشق الممنوع (2008) from:tr romance drama 7.6 @كيفانش_تاتليتوغ
نور (2005) from:tr romance drama 6.8 @كيفانش_تاتليتوغ
حب للإيجار (2015) from:tr romance comedy 8 @باريش_أردوتش
عدنان ولينا (1978) from:jp animation family adventure 8.6 #anime @هاياو_ميازاكي
افتح يا سمسم (1979) family from:kw 8.5 @عبد_الله_الحبيل`,
};

const ROW =
  /^(?<name>.+?) \((?<year>\d{4})\) (?<facts>[^;]+?) (?<rating>\d+(?:\.\d)?)(?<marks>(?: [#@][^; ]+)*)(?<names>;.*)?$/;

/**
 * Turns one line of `FILMS` or `SERIES` into a title; `titlesIn` calls it for each line and
 * supplies the kind. `ROW` cuts the line into its parts, then the names behind the semicolons
 * become a map from list to name, and the genres and marks are split into words. The map isn't
 * exposed: `nameIn` of the result closes over it, so each title carries its own lookup, and a copy
 * made by way of JSON would lose the names. Nothing outside is changed, so equal lines give equal
 * but separate objects.
 */
function readRow(row: string, kind: KnownTitle['kind']): KnownTitle {
  // A line that doesn't fit `ROW` gives null, and reading `groups` from it throws, so one mistyped
  // or blank line stops the whole list from loading instead of quietly dropping a title. A rating
  // such as "8.75" is enough, as `ROW` allows one decimal. The default for `names` does real work:
  // that group is undefined for a row without a semicolon, such as Forrest Gump, and `split` below
  // needs a string. `marks` matches the empty string when there are none, so it is present in any
  // case.
  const { name = '', year, facts = '', rating, marks = '', names = '' } = ROW.exec(row)!.groups!;
  const nameIn = new Map(
    names.split('; ').flatMap((each) => {
      // Splits a piece such as "pt-BR Um Sonho de Liberdade" at its first space, into "pt-BR" and
      // "Um Sonho de Liberdade"; later spaces stay in the name, so "fr 24 heures chrono" gives
      // "fr" and "24 heures chrono". The first piece is always empty, since the text either starts
      // with "; " or is empty as a whole. It doesn't match, and the empty array with the two
      // defaults keeps the destructuring from throwing. A piece without its list would lose the
      // first word of the name to `lists`, so the list can't be left out.
      const [, lists = '', other = ''] = /^(\S+) (.+)$/.exec(each) ?? [];
      // One name can serve several lists: "pt-BR/pt-PT Gladiador" becomes two entries with the
      // same name, and "fr/es/pt-BR/pt-PT Matrix" four. Only the part before the first space is
      // split, so a slash within a name would stay. `as const` makes each entry a pair, which the
      // constructor of the map needs for its types; otherwise it would count as an array of
      // strings. The empty first piece leaves an entry under the empty key, which no list uses.
      // Should a row name a list twice, the later name wins.
      return lists.split('/').map((list) => [list, other] as const);
    }),
  );
  // Holds more than genres: the country and words such as 'new', 'korean' and 'anime' stand among
  // them, since they are all words between the year and the rating. The order counts for the first
  // word only, which becomes `filedAs`. "The Full Monty (1997) comedy drama from:gb" is filed
  // under comedy, while "Trainspotting (1996) from:gb drama comedy" goes to the British films, yet
  // both have 'from:gb' among their facts. So a country can be moved to the front or back of a row
  // to change its category without changing what is true of the title.
  const genres = facts.split(' ');
  const about = marks.split(' ').filter(Boolean);
  // In `facts` the genres come first, then the marks, then 'from:us' for a row that names no
  // country, so each title can be asked for its country in the same way. For The Godfather that
  // gives 'crime', 'drama', '#mafia', its three "@" marks and 'from:us'; Snatch has its 'from:gb'
  // and gets nothing added. The test looks for 'from:' in the text between year and rating, so a
  // country must stand there and not among the marks. In `people`, an empty array for a "#" mark
  // makes `flatMap` drop it.
  return {
    kind,
    // The fallback lets a row leave out each list that uses the leading name. The Social Network
    // has names for 'es', 'pt-BR' and 'pt-PT' only, so 'fr' and 'ar' get "The Social Network". A
    // row that repeats the leading name, as "pt-BR Senna" does, comes to the same result as
    // leaving it out. The fallback is silent: a list key with a typing error, in a row or in the
    // call, shows up as the leading name and not as an error. The two Portuguese lists don't stand
    // in for each other either.
    nameIn: (list) => nameIn.get(list) ?? name,
    year: Number(year),
    filedAs: genres[0]!,
    rating: Number(rating),
    facts: [...genres, ...about, ...(facts.includes('from:') ? [] : ['from:us'])],
    people: about.flatMap((mark) => (mark.startsWith('@') ? mark.slice(1).replaceAll('_', ' ') : [])),
  };
}

/**
 * `list` has to be a key that both tables have: 'en', 'fr', 'es', 'pt-BR', 'pt-PT' or 'ar'. The
 * result runs in a fixed order: films known everywhere, films of the list, then series in the same
 * two steps. `trim` takes off the newline that opens the text, which would otherwise become an
 * empty first row that `readRow` can't match. `as const` keeps 'movie' and 'tv' as literal types,
 * as `kind` requires. The rows are read anew on each call, so two calls give different objects for
 * the same title; compare by name and year, not by identity.
 */
export const titlesIn = (list: string) =>
  (
    [
      [FILMS, 'movie'],
      [SERIES, 'tv'],
    ] as const
  ).flatMap(([rows, kind]) =>
    `${rows.everywhere}${rows[list]}`
      .trim()
      .split('\n')
      .map((row) => readRow(row, kind)),
  );

/** How lists call their categories of films and of series. */
const FILED_AS =
  'action adventure animation anime christmas comedy crime documentary drama family fantasy horror korean mystery new romance scienceFiction thriller war western'.split(
    ' ',
  );
/**
 * The first two strings are put in front of the category for films and for series and bring their
 * own separator and closing space: 'EN | SERIES ' and 'DRAMA' give "EN | SERIES DRAMA". The third
 * holds the names, matched to `FILED_AS` purely by position, so a word added, removed or moved
 * there needs the same change in all six lists, or each later category shifts. That is why a name
 * is written twice where one category covers two words: mystery at 13 and thriller at 17 are both
 * THRILLER in 'fr', SUSPENSO in 'es' and SUSPENSE in 'pt-BR'.
 */
const CATEGORIES: Record<string, readonly [films: string, series: string, names: string]> = {
  en: [
    'EN | ',
    'EN | SERIES ',
    'ACTION; ADVENTURE; ANIMATION; ANIME; CHRISTMAS; COMEDY; CRIME; DOCUMENTARIES; DRAMA; KIDS & FAMILY; FANTASY; HORROR; KOREAN; MYSTERY; NEW RELEASES 2024; ROMANCE; SCI-FI; THRILLER; WAR; WESTERN',
  ],
  fr: [
    'VOD FR | ',
    'SERIES FR | ',
    'ACTION; AVENTURE; ANIMATION; MANGAS; NOEL; COMEDIE; POLICIER; DOCUMENTAIRE; DRAME; ENFANTS; FANTASTIQUE; HORREUR; COREENS; THRILLER; NOUVEAUTES 2024; ROMANCE; SCIENCE FICTION; THRILLER; GUERRE; WESTERN',
  ],
  es: [
    'PELICULAS | ',
    'SERIES | ',
    'ACCION; AVENTURAS; ANIMACION; ANIME; NAVIDAD; COMEDIA; CRIMEN; DOCUMENTALES; DRAMA; INFANTIL; FANTASIA; TERROR; COREANAS; SUSPENSO; ESTRENOS 2024; ROMANCE; CIENCIA FICCION; SUSPENSO; BELICAS; WESTERN',
  ],
  'pt-BR': [
    'FILMES | ',
    'SÉRIES | ',
    'AÇÃO; AVENTURA; ANIMAÇÃO; ANIMES; NATAL; COMÉDIA; POLICIAL; DOCUMENTÁRIOS; DRAMA; INFANTIL; FANTASIA; TERROR; DORAMAS; SUSPENSE; LANÇAMENTOS 2024; ROMANCE; FICÇÃO CIENTÍFICA; SUSPENSE; GUERRA; FAROESTE',
  ],
  'pt-PT': [
    'Filmes - ',
    'Séries - ',
    'Acção; Aventura; Animação; Anime; Natal; Comédia; Crime; Documentários; Drama; Infantil; Fantasia; Terror; Coreanas; Mistério; Estreias 2024; Romance; Ficção Científica; Thriller; Guerra; Western',
  ],
  ar: [
    'أفلام أجنبية | ',
    'مسلسلات أجنبية | ',
    'أكشن; مغامرات; أنيميشن; أنمي; الكريسماس; كوميديا; جريمة; وثائقي; دراما; أطفال; فانتازيا; رعب; كوري; غموض; أفلام 2024; رومانسي; خيال علمي; إثارة; حرب; ويسترن',
  ],
};
/** Those of a country. */
const COUNTRIES: Record<string, Record<string, readonly [films: string, series: string]>> = {
  en: { 'from:gb': ['UK | BRITISH MOVIES', 'UK | BRITISH SERIES'] },
  fr: { 'from:fr': ['VOD FR | FILMS FRANCAIS', 'SERIES FR | FRANCAISES'] },
  es: {
    'from:es': ['CINE ESPAÑOL', 'SERIES ESPAÑOLAS'],
    'from:mx': ['CINE MEXICANO', 'SERIES MEXICANAS'],
    'from:ar': ['CINE ARGENTINO', 'SERIES ARGENTINAS'],
    'from:co': ['', 'TELENOVELAS'],
  },
  'pt-BR': { 'from:br': ['FILMES | NACIONAIS', 'SÉRIES | NACIONAIS'] },
  'pt-PT': { 'from:pt': ['Filmes - Portugueses', 'Séries - Portuguesas'] },
  ar: {
    'from:eg': ['أفلام عربية', 'مسلسلات عربية'],
    'from:lb': ['أفلام عربية', ''],
    'from:jo': ['أفلام عربية', ''],
    'from:sa': ['أفلام عربية', 'مسلسلات عربية'],
    'from:sy': ['', 'مسلسلات عربية'],
    'from:kw': ['', 'مسلسلات عربية'],
    'from:tr': ['', 'مسلسلات تركية'],
    'from:jp': ['', 'كرتون زمان'],
  },
};

/**
 * Gives the full name of the category that holds a title in a list, for titles as `titlesIn`
 * returns them. It needs `kind` and `filedAs` only, and a title has exactly one category in a
 * list, whatever its other genres. The same title moves with the list: The Godfather, filed under
 * 'crime', is in "EN | CRIME" for 'en', "VOD FR | POLICIER" for 'fr' and "Filmes - Crime" for
 * 'pt-PT'. A title of one country's own list should be asked for with that list, since its leading
 * country may have no category elsewhere.
 */
export function categoryIn(list: string, { kind, filedAs }: KnownTitle) {
  // The position of films or series in the entries of both tables, `CATEGORIES` and `COUNTRIES`,
  // which therefore have to keep films first and series second. With 'from:gb' in 'en', 0 leads to
  // "UK | BRITISH MOVIES" and 1 to "UK | BRITISH SERIES". It can't reach the third string of a
  // `CATEGORIES` entry, the one with the names, which is read by its own index.
  const at = kind === 'tv' ? 1 : 0;
  // This is the whole entry of the list, both prefixes included, and not just the names, which are
  // at index 2. The exclamation mark only quiets the type checker. The next line reads `COUNTRIES`
  // for the same list in the same way, so a new list needs an entry in both tables, even if the
  // one in `COUNTRIES` is an empty object because no country has a category there.
  const names = CATEGORIES[list]!;
  // The country comes first. Trainspotting in 'en' finds 'from:gb' and gets "UK | BRITISH MOVIES"
  // whole, without a prefix. For Breaking Bad in 'es' there is no country called 'crime', so the
  // right side, which is added up before `??` applies, joins 'SERIES | ' and the name at position
  // 6, CRIMEN. An empty string in `COUNTRIES` isn't undefined and is returned as it is, so a film
  // from 'from:co' has to begin with a genre. A word in neither table gives position -1 and a
  // category ending in "undefined", not an error: "Tout sur ma mère" begins with 'drama' because
  // 'fr' has no 'from:es'.
  return COUNTRIES[list]![filedAs]?.[at] ?? names[at] + names[2].split('; ')[FILED_AS.indexOf(filedAs)];
}
