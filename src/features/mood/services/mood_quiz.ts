export const QUIZ_ANSWERS = {
  company: ['solo', 'duo', 'family', 'friends'],
  duration: ['quick', 'normal', 'epic', 'binge'],
  freshness: ['classics', 'newReleases', 'mix'],
  style: ['liveAction', 'animated', 'noPref'],
} as const;

export type QuizQuestion = keyof typeof QUIZ_ANSWERS;
/** A skipped question has no answer. */
export type MoodQuiz = { readonly [Q in QuizQuestion]?: (typeof QUIZ_ANSWERS)[Q][number] | undefined };

/**
 * A mood request has no fields for the quiz, so the answers travel as part of the wish. The backend reads
 * wishes in any language, and English is the same for everyone. Answers that exclude nothing are left out.
 */
const WORDS: Partial<Record<NonNullable<MoodQuiz[QuizQuestion]>, string>> = {
  solo: 'to watch alone',
  duo: 'for a couple',
  family: 'for the whole family',
  friends: 'with friends',
  quick: 'a short film',
  epic: 'a long film',
  binge: 'a series',
  classics: 'a classic',
  newReleases: 'a recent release',
  liveAction: 'with real actors',
  animated: 'animated',
};

export const describeQuiz = (quiz: MoodQuiz) =>
  Object.values(quiz)
    .flatMap((answer) => (answer && WORDS[answer]) || [])
    .join(', ');
