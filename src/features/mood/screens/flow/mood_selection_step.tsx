import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toFailure } from '#core/services/failure.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { LoadFailedPanel } from '#kit/panels/panels.tsx';
import { PressableChip } from '#kit/pressable/pressable_chip.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useMood } from '../../mood_services.ts';
import { getMoods, type Mood } from '../../services/moods.ts';
import styles from './mood_flow.module.css';
import { MoodStepPage } from './mood_step_page.tsx';

export function MoodSelectionStep({
  onChoose,
  onFreeText,
  onClose,
}: {
  onChoose: (mood: Mood) => void;
  onFreeText: () => void;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  return (
    <MoodStepPage
      title={t('moodRoulette.selectionTitle')}
      trailing={
        <>
          <PressableChip icon="chat" label={t('moodRoulette.chatTitle')} onTap={onFreeText} />
          <IconButton filled glyph="close" label={t('common.close')} onPress={onClose} />
        </>
      }
    >
      <MoodTiles onChoose={onChoose} />
    </MoodStepPage>
  );
}

function MoodTiles({ onChoose }: { onChoose: (mood: Mood) => void }) {
  const { http } = useMood();
  const [moods, setMoods] = useState<readonly Mood[] | 'failed'>();
  useEffect(() => {
    if (moods) return;
    let isShown = true;
    void getMoods(http)
      .catch(toFailure)
      .then((answer) => isShown && setMoods(Array.isArray(answer) ? answer : 'failed'));
    return () => {
      isShown = false;
    };
  }, [http, moods]);

  if (moods === 'failed') return <LoadFailedPanel onRetry={() => setMoods(undefined)} />;
  if (!moods) return <Spinner size={32} />;
  return (
    <div className={styles.moods}>
      {moods.map((mood, index) => (
        <PressableSurface
          key={mood.id}
          shape="landscape"
          cornerRadius={20}
          autofocus={index === 0}
          onTap={() => {
            lightHaptic();
            onChoose(mood);
          }}
        >
          {() => (
            <div
              className={styles.mood}
              style={{ background: `linear-gradient(135deg, ${mood.gradientColors.join(', ')})` }}
            >
              <span aria-hidden>{mood.emoji}</span>
              {mood.label}
            </div>
          )}
        </PressableSurface>
      ))}
    </div>
  );
}
