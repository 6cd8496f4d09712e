export const LANGUAGES = ['en', 'fr', 'es', 'pt', 'ar'] as const;
export type Language = (typeof LANGUAGES)[number];
export type Texts = Readonly<Record<Language, string>>;

const table = (text: string): Texts[] =>
  text
    .trim()
    .split('\n')
    .map((line) => {
      const [en, fr, es, pt, ar] = line.split('|').map((word) => word.trim());
      return { en: en!, fr: fr!, es: es!, pt: pt!, ar: ar! };
    });

/** What a title is about. In Arabic without an article, so that every ending below fits. */
export const SUBJECTS = table(`
The Lighthouse | Le Phare | El faro | O farol | منارة
The House | La Maison | La casa | A casa | بيت
The Letter | La Lettre | La carta | A carta | رسالة
The Garden | Le Jardin | El jardín | O jardim | حديقة
The Witness | Le Témoin | El testigo | A testemunha | شاهد
The Train | Le Train | El tren | O comboio | قطار
The Island | L'Île | La isla | A ilha | جزيرة
The Clockmaker | L'Horloger | El relojero | O relojoeiro | ساعاتي
The Promise | La Promesse | La promesa | A promessa | وعد
The Shadows | Les Ombres | Las sombras | As sombras | ظلال
The Map | La Carte | El mapa | O mapa | خريطة
The Orchestra | L'Orchestre | La orquesta | A orquestra | أوركسترا
The Heirs | Les Héritiers | Los herederos | Os herdeiros | ورثة
The Summer | L'Été | El verano | O verão | صيف
The Bridge | Le Pont | El puente | A ponte | جسر
The Thieves | Les Voleurs | Los ladrones | Os ladrões | لصوص
The Harbour | Le Port | El puerto | O porto | ميناء
The Song | La Chanson | La canción | A canção | أغنية
The Detective | L'Inspecteur | El detective | O detetive | محقق
The Wolves | Les Loups | Los lobos | Os lobos | ذئاب
The Library | La Bibliothèque | La biblioteca | A biblioteca | مكتبة
The Hotel | L'Hôtel | El hotel | O hotel | فندق
The Signal | Le Signal | La señal | O sinal | إشارة
The Kitchen | La Cuisine | La cocina | A cozinha | مطبخ
The Pilots | Les Pilotes | Los pilotos | Os pilotos | طيارو
The Secret | Le Secret | El secreto | O segredo | سر
The River | La Rivière | El río | O rio | نهر
The Doctor | Le Docteur | La doctora | A doutora | طبيبة
The Crown | La Couronne | La corona | A coroa | تاج
The Expedition | L'Expédition | La expedición | A expedição | رحلة
The Portrait | Le Portrait | El retrato | O retrato | صورة
The Storm | La Tempête | La tormenta | A tempestade | عاصفة
The Tailor | Le Tailleur | El sastre | O alfaiate | خياط
The Dancers | Les Danseuses | Las bailarinas | As bailarinas | راقصات
The Market | Le Marché | El mercado | O mercado | سوق
The Machine | La Machine | La máquina | A máquina | آلة
The Sisters | Les Sœurs | Las hermanas | As irmãs | أخوات
The Verdict | Le Verdict | El veredicto | O veredicto | حكم
The Colony | La Colonie | La colonia | A colónia | مستعمرة
The Dragon | Le Dragon | El dragón | O dragão | تنين
`);

/** Endings that need no agreement with the subject in any language. */
export const ENDINGS = table(`
of Winter | de l'hiver | del invierno | do inverno | الشتاء
at Midnight | à minuit | a medianoche | à meia-noite | في منتصف الليل
by the Sea | au bord de la mer | junto al mar | à beira-mar | على البحر
without Windows | sans fenêtres | sin ventanas | sem janelas | بلا نوافذ
of the Stars | des étoiles | de las estrellas | das estrelas | النجوم
in the Snow | sous la neige | en la nieve | na neve | في الثلج
of Glass | de verre | de cristal | de vidro | من زجاج
from the South | du Sud | del sur | do sul | من الجنوب
of Tomorrow | de demain | del mañana | de amanhã | الغد
under the City | sous la ville | bajo la ciudad | sob a cidade | تحت المدينة
of Salt | de sel | de sal | de sal | الملح
on Platform Nine | du quai neuf | del andén nueve | da linha nove | على الرصيف التاسع
of the Desert | du désert | del desierto | do deserto | الصحراء
after the Rain | après la pluie | tras la lluvia | depois da chuva | بعد المطر
of My Father | de mon père | de mi padre | do meu pai | أبي
with Two Doors | aux deux portes | de dos puertas | de duas portas | ذات البابين
of the Mountains | des montagnes | de las montañas | das montanhas | الجبال
on Fire | en feu | en llamas | em chamas | في اللهب
of the Moon | de la lune | de la luna | da lua | القمر
for Rent | à louer | en alquiler | para alugar | للإيجار
of Ashes | de cendres | de ceniza | de cinzas | من رماد
in Exile | en exil | en el exilio | no exílio | في المنفى
of a Thousand Nights | des mille nuits | de las mil noches | das mil noites | الألف ليلة
beyond the Border | au-delà de la frontière | más allá de la frontera | além da fronteira | وراء الحدود
of Paper | de papier | de papel | de papel | من ورق
until Dawn | jusqu'à l'aube | hasta el alba | até ao amanhecer | حتى الفجر
of the North Wind | du vent du nord | del viento del norte | do vento norte | ريح الشمال
in Room 12 | de la chambre 12 | de la habitación 12 | do quarto 12 | في الغرفة 12
of the Last Summer | du dernier été | del último verano | do último verão | الصيف الأخير
by Accident | par accident | por accidente | por acaso | بالصدفة
`);

/** Places and families: language-neutral, with the letters an Arabic paper would use. */
export const FIRST_SYLLABLES = split(
  'Vel فيل|Mar مار|Tor تور|Ker كير|Bel بيل|San سان|Dal دال|Fen فين|Gor غور|Lun لون|Mon مون|Nor نور|Pel بيل|Ras راس|Sol سول|Tam تام|Var فار|Zel زيل|Bran بران|Cor كور',
);
export const MIDDLE_SYLLABLES = split(
  'mo مو|ta تا|ri ري|be بي|lo لو|va فا|do دو|ne ني|sa سا|ki كي|ra را|ge غي|mi مي|du دو|fa فا|le لي|zo زو|pe بي|no نو|ca كا',
);
export const LAST_SYLLABLES = split(
  'ra را|lin لين|dor دور|ville فيل|no نو|beck بيك|sia سيا|ton تون|mar مار|na نا|ster ستر|court كور|vik فيك|les ليس|da دا|gard غارد|nes نيس|rio ريو|lac لاك|zan زان',
);

function split(text: string) {
  return text.split('|').map((pair) => pair.split(' ') as [latin: string, arabic: string]);
}

export const WOMEN = words(
  'Alma Amina Beatriz Camille Clara Dalia Elena Farah Greta Hana Ines Joana Leila Livia Margot Mina Nadia Noor Odile Paloma Rania Rosa Salma Sofia Thea Vera Yara Zoe',
);
export const MEN = words(
  'Adam Amir Bruno Cyril Diego Elias Farid Felix Gabriel Hugo Idris Jonas Karim Leon Luis Marco Mateo Nabil Omar Oscar Pablo Rafael Samir Simon Tariq Theo Victor Youssef',
);

function words(text: string) {
  return text.split(' ');
}
