import { GENRE_WORDS } from '#text/genre_words.ts';
import { SUBJECTS } from '#text/subjects.ts';
import { wordsBeginningWith } from '#text/word_beginnings.ts';
import type { Kind } from '../film_data/film_records.ts';
import { MOODS } from './tastes.ts';

/** What wishes are made of, in the application's languages. All patterns are for `comparableWords`. */

const word = (pattern: string) => new RegExp(`(?<!\\S)(?:${pattern})(?!\\S)`, 'g');

export const KINDS: readonly (readonly [Kind, RegExp])[] = [
  ['movie', word('films?|movies?|pelis?|peliculas?|filmes?|(?:ال)?(?:فيلم|فلم|افلام)ا?')],
  [
    'tv',
    word('(?:mini ?)?series?|shows|show(?! (?:me|us))|sitcoms?|(?:tele)?novelas?|(?:ال)?مسلسل(?:ات|ا)?'),
  ],
];

/** "I'd like a comedy" names no title. */
export const ASKING = word('(?:i|we|would|d|feel|feels|might) (?:like|love)(?: to (?:watch|see))?');

/** What follows it is no part of a name. */
export const BUT = word('(?<!anything )but|mais|pero|mas|لكن|بس');

/** What stands before a name. */
export const ROLES = {
  like: word(
    [
      'like|similar to|in the style of',
      'comme|(?:dans|du) (?:le )?(?:style|genre) (?:de|d)|similaires? a',
      'como|tipo|al estilo de|no estilo de|parecid[oa]s? (?:a|com)|similar(?:es)? a|semelhantes? a',
      'مثل|يشبه|تشبه|شبيه ب|على غرار',
    ].join('|'),
  ),
  with: word('with|starring|featuring|avec|con|com|مع|(?:من )?بطوله'),
  by: word(
    '(?:directed |made )?by|(?:realise(?:e|s|es)? )?par|(?:dirigid[oa]s? )?por|(?:من )?اخراج|(?:لل|ال)مخرج',
  ),
};
/** These also stand before directors, but within names and before much else, too. */
export const OF = /^(?:from|of|de|d|du|del|di|do|da|من)$/;
export const AND = / (?:and|et|y|e) | و ?(?=\S{3})/;

const DECADES: readonly (readonly [number, RegExp])[] = [
  [1930, /^(?:thirties|trente|treinta|trinta|ثلاثين)/],
  [1940, /^(?:forties|quarante|cuarenta|quarenta|اربعين)/],
  [1950, /^(?:fifties|cinquante|cincuenta|cinquenta|خمسين)/],
  [1970, /^(?:seventies|soixante dix|setenta|سبعين)/],
  [1960, /^(?:sixties|soixante|sesenta|sessenta|ستين)/],
  [1990, /^(?:nineties|quatre vingts? dix|noventa|تسعين)/],
  [1980, /^(?:eighties|quatre vingts?|ochenta|oitenta|ثمانين)/],
];
const ENGLISH_DECADE = '(?:thir|for|fif|six|seven|eigh|nine)ties';
const ROMANCE_DECADE =
  'trente|quarante|cinquante|soixante dix|soixante|quatre vingts? dix|quatre vingts?|' +
  'treinta|cuarenta|cincuenta|sesenta|setenta|ochenta|noventa|trinta|quarenta|cinquenta|sessenta|oitenta';
const ARABIC_DECADE = '(?:ثلاث|اربع|خمس|ست|سبع|ثمان|تسع)ين';
/** "From the", "des", "de los" */
const BEFORE_YEARS = '(?:(?:from|in|of|the|des|de|du|dans|en|del|dos|das|do|da|em|في|من|فتره) )*';
const YEARS = '(?:(?:les )?annees|(?:l?os )?anos|l[eo]s|(?:la )?decada (?:de los|de|dos)|سنوات|ال)';
export const DECADE = word(
  `${BEFORE_YEARS}(?:(?:${YEARS} ?)?(?<a>(?:19|20)?\\d0) ?s|${YEARS} ?(?<b>(?:19|20)?\\d0|${ROMANCE_DECADE})|` +
    `(?<c>${ENGLISH_DECADE})|(?:ال)?(?<d>${ARABIC_DECADE})ي?ات)`,
);
/** The year in which a decade begins that a text names as "80", "1980" or "eighties". */
export function decadeOf(name: string) {
  const number = Number(name);
  if (!number) return DECADES.find(([, pattern]) => pattern.test(name))?.[0];
  return number >= 1000 ? number : number + (number < 30 ? 2000 : 1900);
}

const YEAR = '(?<year>(?:19[2-9]|20[0-4])\\d)';
export const SINCE = word(`(?:after|since|apres|depuis|despues de|desde|depois de|بعد|منذ) ${YEAR}`);
export const UNTIL = word(`(?:before|until|avant|antes de|قبل) ${YEAR}`);
/** Titles such as "1917" consist of a year, but nobody calls them "from 1917". */
export const FROM_YEAR = word(`(?:from|in|of|de|en|em|من|في|عام|سنه) (?:(?:ano|عام|سنه) )?${YEAR}`);
export const YEAR_ALONE = word(YEAR);
export const CLASSIC = word(
  'class?i[cq]\\S*|old school|(?<!years? )old(?:er|ies)?|vieux|vieille?s?|viej[oa]s?|antigu[oa]s?|antig[oa]s?|velh[oa]s?|كلاسيك\\S*|قديم\\S*',
);
export const RECENT = word(
  'reci?ent\\S*|new(?:est)?(?! york)|latest|nouveau\\S*|nouvelles?|nuev[oa]s?|nov[oa]s?|novedad\\S*|novidad\\S*|' +
    'estrenos?|lancamentos?|حديث\\S*|جديد\\S*',
);

/** "For the whole family" */
export const FAMILY = wordsBeginningWith(`
  famil kids?. children childhood my_(?:son|daughter|boys?|girls?). toddler grandchild little_ones
  enfants?. petits. mon_fils ma_fille gosses? gamin bambin tout_public
  ninos?. ninas?. hij[oa]s?. peques?. pequenos. todos_los_publicos
  crianca filh[oa]s?. miudos?. pequenos. todas_as_idades
  (?:\\d|1[0-2])_(?:years?_old|yo.) [3-9]_ans. [3-9]_anos. [3-9]_سنوات
  عائل عايل اطفال طفل اولادي اولاد. ابنائي ابناءي ابني ابنتي صغار`);

/** "With my grandmother" says nothing of the film, nor does "while I cook". */
export const COMPANY = word(
  '(?:with|for|avec|pour|con|para|com|pra) (?:[ao]s? )?(?:my|our|mon|ma|mes|notre|nos|mis?|nuestr[oa]s?|meus?|minhas?|nossos?) \\S+|مع \\S{3,}ي',
);
export const MEANWHILE =
  /(?<!\S)(?:while|when|pendant|quand|lorsque|mientras|cuando|enquanto|quando|بينما|اثناء|عندما)(?!\S)[^|]*/g;

const NEGATIONS = [
  'not|no|non|without|never|except|nothing|neither|nor|anything but|(?:don|doesn|isn) t|avoid',
  'sans|pas|sauf|rien|jamais|aucune?|ni|hormis',
  'sin|nada|menos|excepto|nunca|tampoco',
  'sem|nao|exceto|nem',
  'بدون|بلا|ليس|ليست|غير|لا|ما عدا|الا|مش|مو',
].join('|');
const AFTER_NEGATION = [
  'too|very|so|really|a|an|any|much|want|like|is|be|feel|of|in|the|films?|movies?|that|makes|me',
  'trop|tres|de|du|d|des|une?|la|le|les|veux|envie|qui|fait|fasse|aime|film',
  'que|demasiado|muy|much[oa]|da|haga|el|los|quiero|gusta|peliculas?|sea|tan',
  'muit[oa]|demais|seja|ser|quero|gosto|filmes?|tao|uma?|o|os|as',
  'فيلم|افلام|جدا|اريد|فيه|فيها|احب|كثير',
].join('|');
/** What follows is not wanted: "nothing too scary". */
export const NOT = word(`(?:${NEGATIONS})(?: (?:${AFTER_NEGATION}))*`);
/** In Portuguese, "no" means "in the". */
export const PORTUGUESE = word('filmes?|uma?|uns|umas|assistir|com|passad[oa]s?');
/** "Not scary or violent" */
export const OR = /^(?:or|and|nor|ou|et|ni|y|o|e|nem|او|ولا|و)(?!\S) ?/;

/** Words around a name that are no part of it. */
const AROUND_NAMES = new Set(
  [
    'a an the some something anything any to watch see show me i want for in on and or good great best nice please',
    'tonight this evening now today my about that with alone couple friends release sci fi real actors short long',
    'whole christmas noel navidad natal cine cinema',
    'un une des les le la l quelque chose je veux voir regarder pour ce soir bon bons bonne bonnes meilleur meilleurs',
    'una unos unas algo quiero ver para esta noche buen buena buenas mejor mejores los las el hoy',
    'um uma uns umas quero assistir hoje noite bom boa bons boas melhor melhores o os as',
    'شيء شي اريد ان اشاهد مشاهده الليله لهذه هذه افضل جيد',
  ].flatMap((words) => words.split(' ')),
);
export const isAroundNames = (text: string) => AROUND_NAMES.has(text) || OF.test(text);

const SAYING = [
  ...KINDS.map(([, pattern]) => pattern),
  ...MOODS.map(([, pattern]) => pattern),
  ...GENRE_WORDS.map(([, pattern]) => pattern),
  ...SUBJECTS.map(({ words }) => words),
  FAMILY,
];
/** Whether a word says something else than a name. */
export const isKnown = (text: string) =>
  isAroundNames(text) || SAYING.some((pattern) => text.search(pattern) >= 0);

/** Words that ask for nothing. Names may have them, too: "Will Smith". */
const IDLE = new Set(
  [
    `hi hello thanks thank pls plz gimme cool neat sick dope banger gem gems hidden underrated cult famous acclaimed award
    awards winning oscar oscars rated imdb critics essential flick flicks picture pictures vibe vibes mood monday tuesday
    wednesday thursday lunchtime breakfast school tomorrow month grab hungover ill sick flu bored boring curl blanket
    blankets pizza popcorn wine beer teen adult adults men women guys girls lads crowd pleaser entertain distract`,
    `bonjour salut coucou merci stp svp extra dement mortel tuerie pepite pepites culte connu connue celebre reconnu prime
    primes oscar oscars critique critiques lundi mardi mercredi jeudi demain mois pose posee pote potes mec meuf copine
    copain propose suggere balance file dis donne donnes malade grippe ennui couette pizza vin biere adultes entier entiere
    marrant occuper distraire divertir divertissant agreable palpitante captivante`,
    `hola gracias porfa porfi favor guay chulo chula mola chido chida chevere bacano copado copada recomendable imperdible
    oscar oscars premio premios premiada culto famosa famoso lunes martes miercoles jueves manana mes enfermo enferma gripe
    aburrido aburrida pizza vino cerveza adultos siesta despues comer entretenerme distraerme agradable decente palomitas`,
    `ola oi obrigado obrigada favor giro gira giros giras fixe porreiro porreira bacana maneiro maneira massa irado irada
    daora hora imperdivel premiado premiada premio oscar famoso famosa bonito bonita segunda terca quarta quinta sexta feira
    mes doente gripe tedio pizza vinho cerveja adultos sesta comer distrair entreter agradavel decente algum pipoca miudo`,
    `مرحبا شكرا سمحت فضلك حلوه كويس كويسه زين طيب روعه جامد خطير قوي قويه اوسكار جايزه جوايز الجمعه الخميس السبت الاحد
    الاثنين الثلاثاء الاربعاء غدا شهر ملل مريض عندي حابب نفسي ودي خاطري شوي وايد مره كتير اوي`,
    `with by like starring featuring directed similar style about above again all alone also am amazing and another are as at away awesome back be because bed beautiful been
    before being best big bit brilliant but by can cinema classy coming could day days decent did dinner do does doing
    don done down eat eating either enjoy enjoyable entertaining even evening every everyone everything excellent
    fantastic fan favorite favourite feel feeling few find first for forget free friday from full get gets getting girls
    give go going good got great group had hard has have having he help her here him his home hot hour hours house how i
    idea if in interesting into is it its just keep keeps kind know late later lazy let like little ll long look looking
    lot lots love lovely made make makes making masterpiece may maybe me mean mom mood more morning most much must my need
    never new next nice night no not nothing now of off old on one only open or other our out over own perfect person play
    please popular proper put quality quick rainy rather re real really recommend recommendation right romcom s saturday
    say see seen set short should release releases released recent show shows simple sit snow so solid some someone sort spend start stay stuff suggest
    suggestion sunday super sure surprise t take tell than that the their them then there these they thing things this
    those through time to today together tonight too top try two under up us vacation ve very want wanna watch watching
    way we week weekend well were what whatever when where which while who whole why wife will winter wish with without
    woman world would year years yes yet you your story stories plot binge marathon dad mum mother father parents
    grandma grandparents partner husband girlfriend boyfriend afternoon lunch sofa couch rain cold actor actors actress
    star stars starring ending happens set background while cooking ironing finish end`,
    `avec par comme realise realisee similaire genre a ai aime aller alors apres au aucun aujourd aussi autre autres aux avant avec avoir beau beaucoup belle bien bon
    bonne bons bonnes bref c canape ce cela ces cet cette chaque chez chose chouette cinema comme comment conseil conseille
    conseiller contre copains cool d dans de debut depuis dernier derniere des deux devant dimanche dire dois donc donne
    du elle en encore ennuie entre envie es est et etait ete etre eux excellent faire fait famille fasse faut fin fois fond
    genial genre gens grand grande gros heure heures hui idee il ils incontournable j jamais je jour journee juste l la
    laisse le les leur lui m ma machin maison mal mange manger matin me meilleur meilleure meilleurs mes mieux moi moins
    moment mon monde n ne nous nouveau nouveaute nouveaux nouvelle nuit on ont ou oui par parle parents partir pas passer
    pendant petit petite peu peut plaisir plus pluie pluvieux pour pourquoi prefere propose qu quand que quel quelle
    quelque quelques qui quoi regarde regarder rien s sa sais samedi sans se semaine ses si simple soir soiree sois son
    sont sous style suis super sur sympa t ta tard te temps tes tete toi ton top toujours tous tout toute toutes tranche
    tres trop trouve truc trucs tu un une vacances vais vas vendredi vers veux voir vois vos votre voudrais vous vrai
    vraiment week weekend y histoire histoires long longue court courte chef oeuvre sortie sorties sorti sortis mater binge watcher haleine devore
    devorer acteur acteurs actrice sujet propos autour`,
    `con por como dirigida dirigido estilo parecido similar a acabar ahora al algo alguien alguna alguno algun antes apetece aqui asi aun aunque ayer ayuda bien buen buena
    buenas bueno buenos busco cada casa casi cena cenar cine clase clasica como con conocida cosa cosas cual cualquier
    cuando dame de deberia del demas dentro desde despues dia dias dime domingo donde dos durante e el ella ellos en
    entera entero entre entretenida entretenido entretener era es esa ese eso esta estar este esto estos estoy fin final
    finde fuera genial gran grande gustar gusta haber hace hacer haga hasta hay historia historias hora horas hoy importa
    ir jueves juntos la largo larga corta corto las le les lo los luego lunes lluvia mal maraton mas me mejor mejores menos
    mi mientras mis mismo mucha mucho muchas muchos muy nada ni ninguna no noche nos nosotros nueva nuevas nuevo nuevos o
    obra maestra otra otras otro otros padres para parecida pasar peli pelis pelicula peliculas pero pon poner por porque
    preferida pueda puedo pues que quien quiero quiera rato recomienda recomiendame recomendacion sabado se sea seguir
    semana ser si sin sobre sofa solo sola son soy su sugerencia super tal tambien tan tarde te temporada tener tengo ti
    tiempo tipo toda todas todo todos tu un una unas uno unos va vale vamos vea ver verano verla viendo viernes vista visto
    vuelta y ya yo devorar devore maratonear estreno estrenos novedad novedades actor actores actriz trate trata acerca`,
    `com por como tipo dirigido parecido semelhante a acabar acho agora ai algo alguem algum alguma alguns ainda amanha ano antes ao aos apetece aqui as assim assistir
    ate bem boa boas bom bons cada casa chuva coisa coisas com como da dar das de demais depois desde dia dias diz do
    domingo dos durante e ela ele eles em entre entretenimento era essa esse esta estar este estou estreia eu fazer faca
    feriado fica filme filmes fim final fosse galera gente gosto grande historia historias hoje hora horas indica indicacao
    ir isso ja jantar juntos la legal longo longa curto curta lhe mais maratona maratonar mas me melhor melhores menos mesmo
    meu meus minha minhas muita muito muitos na nada lancamento lancamentos estreias novidade novidades nao nas nem no noite nos nova novas novo novos num numa o obra
    prima ontem os ou outra outro outros pais para passar pela pelo perfeito pode por porque pra preciso prefiro procuro
    quais qual qualquer quando que quem quero queria querer rapido recomenda recomende sabado se seja sem semana sempre ser
    serie series seu si so sobre sofa sou sua sugestao super tal tambem tao tarde te tem tempo tenha tenho ter tipo toda
    todas todo todos top tu tudo um uma umas uns vamos ve veja ver vez vida voce vontade vou devorar devore prender prenda
    ator atores atriz trate fale comer ferias`,
    `مع مثل يشبه تشبه شبيه غرار اخراج المخرج في من على علي الى الي عن ان اي كل هذا هذه ذلك تلك هو هي هم انا نحن انت ما ماذا متى كيف لماذا هل لا نعم مع بعد قبل
    عند حتى حتي او ام ثم لكن لان قد كان كانت يكون تكون اريد اود ارغب نريد ابغي عايز عاوز بدي ابحث احتاج اقترح اقترحوا
    اعطني شاهد اشاهد نشاهد مشاهده لمشاهده اشوف نشوف الليله ليله اليوم يوم مساء المساء الان شيء شي حاجه جيد جيده جميل جميله
    رائع رائعه رايع رايعه ممتاز ممتازه حلو حلوه افضل احسن اجمل جديد جديده جديد قديم قديمه قصير قصيره طويل طويله عطله نهايه
    الاسبوع اسبوع نهايه النهايه النهايه البيت بيت وقت الوقت فيه فيها به بها له لها لي لنا يا مثل نوع انواع قصه قصص يحكي تدور
    حول موضوع يترك يدعو الي افراد مناسب مناسبه لمن سهره السهره وحدي معا كثيرا جدا يجعلني تجعلني يخليني يخلي الممثل بطوله
    تحفه مشهور مشهوره وانا عشاء العشاء سينما السينما ممتع ممتعه لطيفه التي الذي واحد واحده`,
  ].flatMap((words) => words.split(/\s+/)),
);
export const isIdle = (text: string) =>
  isAroundNames(text) || IDLE.has(text) || IDLE.has(text.replace(/^(?:ال|لل|و|ل|ب)/, ''));

/** "With my kids", "avec des amis": what follows these is nobody's name. */
export const BEFORE_NO_NAME =
  /^(?:an|some|my|our|lots|friends|des|les|mes|mon|ma|une?|beaucoup|unos|una?s?|los|las|mis?|much[oa]s|umas?|uns?|os|as|meus?|minhas?|muit[oa]s?) /;
