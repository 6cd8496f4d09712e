import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { focusAndOpenKeyboard, TextField } from '#kit/input/text_field.tsx';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import styles from './mood_flow.module.css';
import { MoodStepPage } from './mood_step_page.tsx';

export function MoodFreeTextStep({
  onSubmit,
  onClose,
}: {
  /** Gets the wish without the spaces around it. */
  onSubmit: (wish: string) => void;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const field = useFocusNode();
  const [text, setText] = useState('');
  const wish = text.trim();
  useEffect(() => focusAndOpenKeyboard(field), [field]);
  const submitWishText = () => {
    if (!wish) return;
    mediumHaptic();
    onSubmit(wish);
  };
  return (
    <MoodStepPage
      title={t('moodRoulette.chatTitle')}
      subtitle={t('moodRoulette.chatSubtitle')}
      onBack={onClose}
    >
      <TextField
        node={field}
        value={text}
        label={t('moodRoulette.chatTitle')}
        placeholder={t('moodRoulette.chatHint')}
        className={styles.field}
        onChange={setText}
        onSubmit={submitWishText}
      />
      <div className={styles.submit}>
        <ActionButton
          variant="primary"
          label={t('moodRoulette.letsGo')}
          onPress={wish ? submitWishText : undefined}
        />
      </div>
    </MoodStepPage>
  );
}
