/*
 * Writes the short plot summary of a title or an episode in the language of the viewer.
 * `overviewOf` picks one of a few plots, then replaces its placeholders with a town and with
 * characters from the cast of the title. The number of the episode shifts all three choices, so
 * the episodes of a series tell different stories with changing people. The language has no part
 * in choosing the plot or the characters, so viewers in different languages read the same story.
 */
import type { Language, Texts } from '../words.ts';
import { castOf, pick, placeName, type Title } from '../world.ts';

/** PLACE, ONE and TWO stand for a town and two characters. */
const PLOTS: Texts[] = [
  {
    en: 'After twenty years ONE returns to PLACE, where nobody wants to remember. Only TWO still has the key to the old house, and a reason to keep it.',
    fr: "Après vingt ans, ONE revient à PLACE, où personne ne veut se souvenir. Il n'y a que TWO pour garder encore la clé de la vieille maison, et une bonne raison de ne pas la rendre.",
    es: 'Tras veinte años, ONE vuelve a PLACE, donde nadie quiere recordar. Solo TWO conserva la llave de la vieja casa, y un motivo para no entregarla.',
    pt: 'Vinte anos depois, ONE regressa a PLACE, onde ninguém quer lembrar. Só TWO ainda guarda a chave da velha casa, e um motivo para não a entregar.',
    ar: 'بعد عشرين عامًا تعود الحكاية إلى PLACE حيث لا أحد يريد أن يتذكر. وحده مفتاح البيت القديم يجمع بين ONE و TWO.',
  },
  {
    en: 'One night the lights of PLACE go out. ONE and TWO have until dawn to find out who wanted the dark.',
    fr: "Une nuit, les lumières de PLACE s'éteignent. ONE et TWO ont jusqu'à l'aube pour découvrir à qui profite le noir.",
    es: 'Una noche se apagan las luces de PLACE. ONE y TWO tienen hasta el alba para saber quién quería la oscuridad.',
    pt: 'Uma noite, as luzes de PLACE apagam-se. ONE e TWO têm até ao amanhecer para descobrir quem queria a escuridão.',
    ar: 'في إحدى الليالي تنطفئ أضواء PLACE. أمام ONE و TWO حتى الفجر لمعرفة من أراد الظلام.',
  },
  {
    en: 'ONE has never left PLACE. Then a letter arrives that is addressed to TWO, and was posted forty years ago.',
    fr: "ONE n'a jamais quitté PLACE. Puis arrive une lettre adressée à TWO, postée il y a quarante ans.",
    es: 'ONE nunca ha salido de PLACE. Entonces llega una carta dirigida a TWO y enviada hace cuarenta años.',
    pt: 'ONE nunca saiu de PLACE. Até que chega uma carta dirigida a TWO, enviada há quarenta anos.',
    ar: 'لم يغادر ONE بلدة PLACE قط، إلى أن تصل رسالة موجهة إلى TWO أُرسلت قبل أربعين عامًا.',
  },
  {
    en: 'Two rivals, one kitchen, a town that is hungry: ONE and TWO have a summer to save the last inn of PLACE.',
    fr: 'Deux rivaux, une cuisine, une ville affamée : ONE et TWO ont un été pour sauver la dernière auberge de PLACE.',
    es: 'Dos rivales, una cocina, un pueblo con hambre: ONE y TWO tienen un verano para salvar la última posada de PLACE.',
    pt: 'Dois rivais, uma cozinha, uma vila com fome: ONE e TWO têm um verão para salvar a última pousada de PLACE.',
    ar: 'خصمان ومطبخ واحد وبلدة جائعة: أمام ONE و TWO صيف واحد لإنقاذ آخر نزل في PLACE.',
  },
  {
    en: 'The expedition to PLACE was meant to last ten days. On the eleventh, ONE finds the footprints of TWO leading back to the camp, and none leading away.',
    fr: "L'expédition vers PLACE devait durer dix jours. Le onzième, ONE trouve les traces de TWO qui mènent au camp, et aucune qui en part.",
    es: 'La expedición a PLACE debía durar diez días. El undécimo, ONE encuentra las huellas de TWO que llevan al campamento, y ninguna que salga de él.',
    pt: 'A expedição a PLACE devia durar dez dias. No décimo primeiro, ONE encontra as pegadas de TWO a caminho do acampamento, e nenhuma a sair dele.',
    ar: 'كان من المفترض أن تستمر الرحلة إلى PLACE عشرة أيام. في اليوم الحادي عشر يجد ONE آثار TWO متجهة إلى المخيم ولا أثر يغادره.',
  },
];

/** What a title, or one of its episodes, is about. */
export function overviewOf(title: Title, language: Language, episode = 0) {
  // The title sets the starting plot and each episode moves one further, so five episodes in a row
  // use all five plots. From a start of 3, episode 4 gets plot (3 + 4) % 5 = 2.
  const plot = PLOTS[(pick(PLOTS.length, title.index, title.votes, 60) + episode) % PLOTS.length]!;
  const cast = castOf(title);
  // Neighbours in the cast, wrapping around at its end: with six members, episode 5 gets the last
  // and the first. A cast of one would fill both roles, and an empty one would make the lines
  // below throw.
  const [one, two] = [cast[episode % cast.length]!, cast[(episode + 1) % cast.length]!];
  // Each `replace` changes only the first occurrence, so a plot may use a placeholder just once
  // per language. The town moves with the episode: title 12, episode 3 asks for place 315. Only
  // the first word of a character's name is used, so 'Nora Vale' appears as Nora.
  return plot[language]
    .replace('PLACE', placeName(title.index + 300 + episode, language))
    .replace('ONE', one.character.split(' ')[0]!)
    .replace('TWO', two.character.split(' ')[0]!);
}
