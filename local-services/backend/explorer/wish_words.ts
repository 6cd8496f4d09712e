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
  famil infanti jeunesse kids?. children childhood my_(?:son|daughter|boys?|girls?). toddler grandchild little_ones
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
    `about above acclaimed actor actors actress adult adults afternoon again all alone also am amazing and
    another are as at award awards away awesome back background banger be beautiful because bed been beer before
    being best big binge bit blanket blankets bored boring boyfriend breakfast brilliant but by can cinema
    classy cold coming cooking cool couch could critics crowd cult curl dad day days decent did dinner directed
    distract do does doing don done dope down eat eating either end ending enjoy enjoyable entertain
    entertaining essential even evening every everyone everything excellent famous fan fantastic father favorite
    favourite featuring feel feeling few find finish first flick flicks flu for forget free friday from full gem
    gems get gets getting gimme girlfriend girls give go going good got grab grandma grandparents great group
    guys had happens hard has have having he hello help her here hi hidden him his home hot hour hours house how
    hungover husband i idea if ill imdb in interesting into ironing is it its just keep keeps kind know lads
    late later lazy let like little ll long look looking lot lots love lovely lunch lunchtime made make makes
    making marathon masterpiece may maybe me mean men mom monday month mood more morning most mother much mum
    must my neat need never new next nice night no not nothing now of off old on one only open or oscar oscars
    other our out over own parents partner perfect person picture pictures pizza play please pleaser plot pls
    plz popcorn popular proper put quality quick rain rainy rated rather re real really recent recommend
    recommendation release released releases right romcom s saturday say school see seen set short should show
    shows sick similar simple sit snow so sofa solid some someone sort spend star starring stars start stay
    stories story stuff style suggest suggestion sunday super sure surprise t take teen tell than thank thanks
    that the their them then there these they thing things this those through thursday time to today together
    tomorrow tonight too top try tuesday two under underrated up us vacation ve very vibe vibes wanna want watch
    watching way we wednesday week weekend well were what whatever when where which while who whole why wife
    will wine winning winter wish with without woman women world would year years yes yet you your`,
    `a acteur acteurs actrice adultes agreable ai aime aller alors apres au aucun aujourd aussi autour autre
    autres aux avant avec avoir balance beau beaucoup belle bien biere bon bonjour bonne bonnes bons bref c
    canape captivante ce cela celebre ces cet cette chaque chef chez chose chouette comme comment connu connue
    conseil conseille conseiller contre copain copains copine coucou couette court courte critique critiques
    culte d dans de debut demain dement depuis dernier derniere des deux devant devore devorer dimanche dire dis
    distraire divertir divertissant dois donc donne donnes du elle en encore ennui ennuie entier entiere entre
    envie es est et etait ete etre eux extra faire fait famille fasse faut file fin fois fond genial genre gens
    grand grande grippe gros haleine heure heures histoire histoires hui idee il ils incontournable j jamais je
    jeudi jour journee juste l la laisse le les leur longue lui lundi m ma machin maison mal malade mange manger
    mardi marrant mater matin mec meilleur meilleure meilleurs merci mercredi mes meuf mieux moi moins mois
    moment mon monde mortel n ne nous nouveau nouveaute nouveaux nouvelle nuit occuper oeuvre ont ou oui
    palpitante par parle partir pas passer pendant pepite pepites petit petite peu peut plaisir pluie plus
    pluvieux pose posee pote potes pour pourquoi prefere prime primes propos propose qu quand que quel quelle
    quelque quelques qui quoi realise realisee reconnu regarde regarder rien sa sais salut samedi sans se
    semaine ses si similaire soir soiree sois son sont sorti sortie sorties sortis sous stp suggere suis sujet
    sur svp sympa ta tard te temps tes tete toi ton toujours tous tout toute toutes tranche tres trop trouve
    truc trucs tu tuerie un une vacances vais vas vendredi vers veux vin voir vois vos votre voudrais vous vrai
    vraiment watcher y`,
    `aburrida aburrido acabar acerca actores actriz adultos agradable ahora al algo alguien algun alguna alguno
    antes apetece aqui asi aun aunque ayer ayuda bacano buen buena buenas bueno buenos busco cada casa casi cena
    cenar cerveza chevere chida chido chula chulo cine clase clasica comer como con conocida copada copado corta
    corto cosa cosas cual cualquier cuando culto dame deberia decente del demas dentro desde despues devorar dia
    dias dime dirigida dirigido distraerme domingo donde dos durante e el ella ellos enferma enfermo entera
    entero entretener entretenerme entretenida entretenido era esa ese eso esta estar este estilo esto estos
    estoy estreno estrenos famosa famoso favor final finde fuera gracias gran gripe guay gusta gustar haber hace
    hacer haga hasta hay historia historias hola hora horas hoy imperdible importa ir jueves juntos larga largo
    las lluvia lo los luego lunes maestra manana maraton maratonear martes mas mejor mejores menos mi mientras
    miercoles mis mismo mola mucha muchas mucho muchos muy nada ni ninguna noche nos nosotros novedad novedades
    nueva nuevas nuevo nuevos o obra otra otras otro otros padres palomitas para parecida parecido pasar peli
    pelicula peliculas pelis pero pon poner por porfa porfi porque preferida premiada premio premios pueda puedo
    pues quien quiera quiero rato recomendable recomendacion recomienda recomiendame sabado sea seguir semana
    ser siesta sin sobre sola solo soy su sugerencia tal tambien tan tarde temporada tener tengo ti tiempo tipo
    toda todas todo todos trata trate una unas uno unos va vale vamos vea ver verano verla viendo viernes vino
    vista visto vuelta ya yo`,
    `acho agora agradavel ainda alguem algum alguma alguns amanha ano ao aos assim assistir ate ator atores atriz
    bacana bem boa boas bom bonita bonito cerveja chuva coisa coisas com curta curto da daora dar das demais
    depois distrair diz doente ela ele eles em entretenimento entreter essa esse estou estreia estreias eu faca
    fale fazer feira feriado ferias fica filme filmes fim fixe fosse galera gente gira giras giro giros gosto
    hoje imperdivel indica indicacao irada irado isso ja jantar lancamento lancamentos legal lhe longa longo
    mais maneira maneiro maratona maratonar massa melhor melhores mesmo meu meus minha minhas miudo muita muito
    muitos na nao nas nem noite nova novas novidade novidades novo novos num numa obrigada obrigado oi ola ontem
    os outra outro outros pais passar pela pelo perfeito pipoca pode porreira porreiro pra preciso prefiro
    premiado prenda prender prima procuro quais qual qualquer quando quarta quem querer queria quero quinta
    rapido recomenda recomende segunda seja sem semelhante sempre serie series sesta seu sexta sou sua sugestao
    tambem tao tedio tem tempo tenha tenho ter terca tudo um uma umas uns veja vez vida vinho voce vontade vou`,
    `ابحث ابغي اجمل احتاج احسن اخراج ارغب اريد اسبوع اشاهد اشوف اعطني افراد افضل اقترح اقترحوا الاثنين الاحد
    الاربعاء الاسبوع الان البيت التي الثلاثاء الجمعه الخميس الذي السبت السهره السينما العشاء الليله المخرج
    المساء الممثل النهايه الوقت الى الي اليوم ام ان انا انت انواع او اود اوسكار اوي اي بدي بطوله بعد به بها بيت
    تجعلني تحفه تدور تشبه تكون تلك ثم جامد جايزه جدا جديد جديده جميل جميله جوايز جيد جيده حابب حاجه حتى حتي حلو
    حلوه حول خاطري خطير ذلك رائع رائعه رايع رايعه روعه زين سمحت سهره سينما شاهد شبيه شكرا شهر شوي شي شيء طويل
    طويله طيب عاوز عايز عشاء عطله على علي عن عند عندي غدا غرار فضلك في فيه فيها قبل قد قديم قديمه قصص قصه قصير
    قصيره قوي قويه كان كانت كتير كثيرا كل كويس كويسه كيف لا لان لطيفه لكن لماذا لمشاهده لمن لنا له لها لي ليله
    ما ماذا متى مثل مرحبا مره مريض مساء مشاهده مشهور مشهوره مع معا ملل ممتاز ممتازه ممتع ممتعه من مناسب مناسبه
    موضوع نحن نريد نشاهد نشوف نعم نفسي نهايه نوع هذا هذه هل هم هو هي واحد واحده وانا وايد وحدي ودي وقت يا يترك
    يجعلني يحكي يخلي يخليني يدعو يشبه يكون يوم`,
  ].flatMap((words) => words.split(/\s+/)),
);
export const isIdle = (text: string) =>
  isAroundNames(text) || IDLE.has(text) || IDLE.has(text.replace(/^(?:ال|لل|و|ل|ب)/, ''));

/** "With my kids", "avec des amis": what follows these is nobody's name. */
export const BEFORE_NO_NAME =
  /^(?:an|some|my|our|lots|friends|des|les|mes|mon|ma|une?|beaucoup|unos|una?s?|los|las|mis?|much[oa]s|umas?|uns?|os|as|meus?|minhas?|muit[oa]s?) /;
