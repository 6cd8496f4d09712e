import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { ValueSlider } from '#kit/controls/choices.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import styles from './mood_flow.module.css';
import { MoodStepPage } from './mood_step_page.tsx';

const DIMENSIONS = ['intensity', 'humor', 'complexity'] as const;
/** Each from 0 to 1. */
export type MoodLevels = Readonly<Record<(typeof DIMENSIONS)[number], number>>;
const NEUTRAL: MoodLevels = { intensity: 0.5, humor: 0.5, complexity: 0.5 };

export function MoodVibesStep({
  onBack,
  onSubmit,
}: {
  onBack: () => void;
  onSubmit: (levels: MoodLevels) => void;
}) {
  const { t } = useTranslation();
  const [levels, setLevels] = useState(NEUTRAL);
  const isNeutral = DIMENSIONS.every((dimension) => levels[dimension] === NEUTRAL[dimension]);
  const reset = () => {
    lightHaptic();
    setLevels(NEUTRAL);
  };
  return (
    <MoodStepPage
      title={t('moodRoulette.vibesTitle')}
      onBack={onBack}
      trailing={
        <span className={styles.reset} data-dim={isNeutral || undefined}>
          <IconButton
            filled
            glyph="restart"
            label={t('moodRoulette.resetVibes')}
            onPress={isNeutral ? undefined : reset}
          />
        </span>
      }
    >
      {DIMENSIONS.map((dimension) => {
        const level = Math.round(levels[dimension] * 4) as 0 | 1 | 2 | 3 | 4;
        const levelName = t(`tvV2.search.level.${dimension}${level}`);
        return (
          <div key={dimension} className={styles.level}>
            <strong>{t(`moodRoulette.${dimension}`)}</strong>
            <span>{levelName}</span>
            <ValueSlider
              value={levels[dimension]}
              step={0.25}
              label={t(`moodRoulette.${dimension}`)}
              valueText={levelName}
              onChange={(value) => setLevels({ ...levels, [dimension]: value })}
            />
          </div>
        );
      })}
      <div className={styles.submit}>
        <ActionButton
          variant="primary"
          label={t('moodRoulette.letsGo')}
          onPress={() => {
            mediumHaptic();
            onSubmit(levels);
          }}
        />
      </div>
    </MoodStepPage>
  );
}
