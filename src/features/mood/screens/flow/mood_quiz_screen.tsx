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
  const question = QUESTIONS[step]!;
  return (
    <MoodStepPage
      title={t(`moodRoulette.quiz.${question}`)}
      onBack={step > 0 ? () => setStep(step - 1) : onBack}
      trailing={<StepDotsIndicator current={step} total={QUESTIONS.length} />}
    >
      <Question
        key={step}
        question={question}
        given={quiz[question]}
        onAnswer={(answer) => {
          const answers = { ...quiz, [question]: answer };
          setQuiz(answers);
          if (step === QUESTIONS.length - 1) onComplete(answers);
          else setStep(step + 1);
        }}
      />
    </MoodStepPage>
  );
}

type Answer = MoodQuiz[QuizQuestion];

/** Takes one answer in its life, so that a second tap neither changes it nor answers the next question. */
function Question({
  question,
  given,
  onAnswer,
}: {
  question: QuizQuestion;
  /** On a way back. */
  given: Answer;
  onAnswer: (answer: Answer) => void;
}) {
  const { t } = useTranslation();
  const [taken, setTaken] = useState<{ answer: Answer }>();
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(pause.current), []);
  const chosen = taken ? taken.answer : given;
  const take = (answer: Answer) => {
    if (pause.current !== undefined) return;
    lightHaptic();
    setTaken({ answer });
    pause.current = setTimeout(() => onAnswer(answer), PAUSE_MS);
  };
  return (
    <div className={styles.answers}>
      {QUIZ_ANSWERS[question].map((answer, index) => (
        <OptionRow
          key={answer}
          label={t(`moodRoulette.quiz.${answer}`)}
          pressed={chosen === answer}
          trailing={chosen === answer && <AppIcon glyph="check" size="1.4em" />}
          autofocus={index === 0}
          onPress={() => take(answer)}
        />
      ))}
      <ActionButton variant="text" label={t('moodRoulette.quiz.skip')} onPress={() => take(undefined)} />
    </div>
  );
}
