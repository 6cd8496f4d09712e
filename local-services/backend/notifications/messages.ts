const en = {
  online: 'This playlist works again.',
  offline: 'This playlist does not work at the moment.',
  available: 'Now available in your playlist.',
  newEpisode: (code: string) => `New episode in your playlist: ${code}`,
  startsIn: (minutes: number) => `Starts in ${minutes} min.`,
  starting: 'Starting now.',
  finalScore: (score: string) => `Final score: ${score}`,
};
export type Messages = typeof en;

const MESSAGES = new Map<string, Messages>([
  [
    'fr',
    {
      online: 'Cette playlist fonctionne de nouveau.',
      offline: 'Cette playlist ne fonctionne pas pour le moment.',
      available: 'Maintenant disponible dans votre playlist.',
      newEpisode: (code) => `Nouvel épisode dans votre playlist\u202f: ${code}`,
      startsIn: (minutes) => `Commence dans ${minutes} min.`,
      starting: 'Ça commence.',
      finalScore: (score) => `Score final\u202f: ${score}`,
    },
  ],
  [
    'es',
    {
      online: 'Esta playlist vuelve a funcionar.',
      offline: 'Esta playlist no funciona en este momento.',
      available: 'Ya disponible en tu playlist.',
      newEpisode: (code) => `Nuevo episodio en tu playlist: ${code}`,
      startsIn: (minutes) => `Empieza en ${minutes} min.`,
      starting: 'Empieza ahora.',
      finalScore: (score) => `Resultado final: ${score}`,
    },
  ],
  [
    'pt',
    {
      online: 'Esta playlist voltou a funcionar.',
      offline: 'Esta playlist não funciona neste momento.',
      available: 'Já disponível na sua playlist.',
      newEpisode: (code) => `Novo episódio na sua playlist: ${code}`,
      startsIn: (minutes) => `Começa daqui a ${minutes} min.`,
      starting: 'Começa agora.',
      finalScore: (score) => `Resultado final: ${score}`,
    },
  ],
  [
    'ar',
    {
      online: 'عادت هذه القائمة إلى العمل.',
      offline: 'هذه القائمة لا تعمل حاليًا.',
      available: 'متاح الآن في قائمتك.',
      newEpisode: (code) => `حلقة جديدة في قائمتك: ${code}`,
      startsIn: (minutes) => `تبدأ بعد ${minutes} د.`,
      starting: 'تبدأ الآن.',
      finalScore: (score) => `النتيجة النهائية: ${score}`,
    },
  ],
]);

export const messagesIn = (language = 'en') => MESSAGES.get(language.slice(0, 2)) ?? en;
