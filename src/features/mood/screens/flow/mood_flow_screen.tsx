import { useState } from 'react';
import { useRoute } from '#kit/navigation/route_context.ts';
import { freeTextRequest, type MoodRequest } from '../../services/mood_pick.ts';
import type { MoodQuiz } from '../../services/mood_quiz.ts';
import type { Mood } from '../../services/moods.ts';
import { MoodResultsScreen } from '../touch/mood_results_screen.tsx';
import styles from './mood_flow.module.css';
import { MoodFreeTextStep } from './mood_free_text_step.tsx';
import { MoodQuizScreen } from './mood_quiz_screen.tsx';
import { MoodSelectionStep } from './mood_selection_step.tsx';
import { type MoodLevels, MoodVibesStep } from './mood_vibes_step.tsx';

type MoodFlowStep = 'selection' | 'freeText' | 'quiz' | 'vibes' | 'results';

interface Results {
  readonly number: number;
  readonly request: MoodRequest;
  readonly mood?: Mood;
}

/**
 * The mood roulette as one page: a typed wish leads straight to the results, a chosen mood through the quiz
 * and the levels. With `initialWish` it starts on the results.
 */
export function MoodFlowScreen({
  initialWish = '',
  firstStep = 'freeText',
}: {
  initialWish?: string;
  firstStep?: 'selection' | 'freeText';
}) {
  const { close } = useRoute();
  const wish = initialWish.trim();
  const [step, setStep] = useState<MoodFlowStep>(wish ? 'results' : firstStep);
  const [mood, setMood] = useState<Mood>();
  const [quiz, setQuiz] = useState<MoodQuiz>({});
  const [results, setResults] = useState<Results>({ number: 1, request: freeTextRequest(wish) });

  const showResults = (next: Omit<Results, 'number'>) => {
    setResults({ ...next, number: results.number + 1 });
    setStep('results');
  };
  const startWithMood = (levels: MoodLevels) =>
    mood && showResults({ mood, request: { mood: mood.id, displayText: mood.label, quiz, ...levels } });
  return (
    <div key={step} className={styles.flow}>
      {step === 'selection' && (
        <MoodSelectionStep
          onChoose={(chosen) => {
            setMood(chosen);
            setStep('quiz');
          }}
          onFreeText={() => setStep('freeText')}
          onClose={() => close()}
        />
      )}
      {step === 'freeText' && (
        <MoodFreeTextStep
          onSubmit={(text) => showResults({ request: freeTextRequest(text) })}
          onClose={() => close()}
        />
      )}
      {step === 'quiz' && (
        <MoodQuizScreen
          onBack={() => setStep('selection')}
          onComplete={(answers) => {
            setQuiz(answers);
            setStep('vibes');
          }}
        />
      )}
      {step === 'vibes' && <MoodVibesStep onBack={() => setStep('quiz')} onSubmit={startWithMood} />}
      {step === 'results' && (
        <MoodResultsScreen
          key={results.number}
          request={results.request}
          mood={results.mood}
          onChangeMood={() => setStep(results.mood ? 'selection' : 'freeText')}
        />
      )}
    </div>
  );
}
