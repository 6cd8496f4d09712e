import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { OptionRow } from '#kit/controls/choices.tsx';
import { StepDotsIndicator } from '#kit/controls/small_controls.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { type MoodQuiz, QUIZ_ANSWERS, type QuizQuestion } from '../../services/mood_quiz.ts';
import styles from './mood_flow.module.css';
import { MoodStepPage } from './mood_step_page.tsx';

const QUESTIONS = Object.keys(QUIZ_ANSWERS) as QuizQuestion[];
/** The chosen answer stays visible for this long. */
const PAUSE_MS = 250;

/** Four questions, one after the other. Each can be skipped. */
export function MoodQuizScreen({
  onBack,
  onComplete,
}: {
  onBack: () => void;
  onComplete: (quiz: MoodQuiz) => void;
}) {
  const { t } = useTranslation();
  const [quiz, setQuiz] = useState<MoodQuiz>({});
  const [step, setStep] = useState(0);
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(pause.current), []);
  const question = QUESTIONS[step]!;

  const goOn = (answers: MoodQuiz) => {
    if (step === QUESTIONS.length - 1) onComplete(answers);
    else setStep(step + 1);
  };
  const goBack = () => {
    clearTimeout(pause.current);
    pause.current = undefined;
    if (step > 0) setStep(step - 1);
    else onBack();
  };
  const selectQuizAnswer = (answer: string | undefined) => {
    if (pause.current) return;
    lightHaptic();
    const answers = { ...quiz, [question]: answer };
    setQuiz(answers);
    pause.current = setTimeout(() => {
      pause.current = undefined;
      goOn(answers);
    }, PAUSE_MS);
  };
  return (
    <MoodStepPage
      title={t(`moodRoulette.quiz.${question}`)}
      onBack={goBack}
      trailing={<StepDotsIndicator current={step} total={QUESTIONS.length} />}
    >
      <div key={step} className={styles.answers}>
        {QUIZ_ANSWERS[question].map((answer, index) => (
          <OptionRow
            key={answer}
            label={t(`moodRoulette.quiz.${answer}`)}
            pressed={quiz[question] === answer}
            trailing={quiz[question] === answer && <AppIcon glyph="check" size="1.4em" />}
            autofocus={index === 0}
            onPress={() => selectQuizAnswer(answer)}
          />
        ))}
        <ActionButton
          variant="text"
          label={t('moodRoulette.quiz.skip')}
          onPress={() => selectQuizAnswer(undefined)}
        />
      </div>
    </MoodStepPage>
  );
}
