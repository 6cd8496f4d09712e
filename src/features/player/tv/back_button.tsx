/*
 * Draws a focusable card with a back glyph and a translated label, whose surface follows the focus
 * state that the card passes to its child function. What happens on a press is left to the
 * caller's onSelect.
 */
import { useTranslation } from 'react-i18next';
import { FocusStateSurface } from '#kit/focus/faces.tsx';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './back_button.module.css';

/**
 * These fields are spread unchanged onto TvFocusCard, so a name added here also reaches the card.
 */
interface BackButtonProps {
  onSelect: () => void;
  focusNode?: FocusNode;
  autofocus?: boolean;
}

/** The back button at the top of the controls and their panels. */
export function BackButton(props: BackButtonProps) {
  const { t } = useTranslation();
  return (
    <TvFocusCard shape="button" cornerRadius={999} {...props}>
      {(focused) => (
        <FocusStateSurface focused={focused} cornerRadius={999}>
          <span className={styles.face}>
            <AppIcon glyph="back" size={tvScaled(20)} />
            {t('playerControls.back')}
          </span>
        </FocusStateSurface>
      )}
    </TvFocusCard>
  );
}
