/*
 * Shows the exit reasons as a list of check boxes and resolves with the chosen ones through the
 * route's `close`. The chosen reasons live in a set inside the dialog, which the rows toggle and
 * the buttons read. There is no message field here, so the result is a plain list and not the
 * object that the touch sheet returns.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { MdCheckBox, MdCheckBoxOutlineBlank } from 'react-icons/md';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import { presentTvDialog } from '#kit/tv_dialogs/tv_dialog_frame.tsx';
import { TvOptionRow, TvPillButton } from '#kit/tv_dialogs/tv_rows.tsx';
import { EXIT_REASONS } from '../feedback_reasons.ts';
import styles from './exit_feedback_dialog.module.css';

/** The exit survey on a television. Returns the reasons, an empty list if skipped, or nothing after Back. */
export const showExitFeedbackDialog = (screen: ScreenContext) =>
  presentTvDialog<readonly string[]>(screen, { width: 620, content: <ExitFeedbackDialog /> });

function ExitFeedbackDialog() {
  const { t } = useTranslation();
  const { close } = useRoute();
  // Serves for lookups, not for order. Continue filters `EXIT_REASONS` by this set, so the result
  // follows the list on screen, whatever the order of the presses. The button is there only while
  // the set has an entry, so an empty list means that the question was skipped.
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());
  const toggle = (reason: string) => {
    // From {a, b}, pressing a leaves {b}, and pressing c gives {a, b, c}. The set is replaced, not
    // changed in place, because React compares references and would skip the render.
    const others = [...chosen].filter((other) => other !== reason);
    setChosen(new Set(chosen.has(reason) ? others : [...others, reason]));
  };
  return (
    <>
      <h2>{t('feedback.exit.title')}</h2>
      <p className={styles.body}>{t('feedback.exit.body')}</p>
      <TvFocusList axis="vertical" className={styles.reasons}>
        {EXIT_REASONS.map((reason, index) => (
          <TvOptionRow
            key={reason}
            label={t(`feedback.reason.${reason}`)}
            autofocus={index === 0}
            onActivate={() => toggle(reason)}
            trailing={<CheckBox isChecked={chosen.has(reason)} />}
          />
        ))}
      </TvFocusList>
      <div className={styles.buttons}>
        <TvPillButton label={t('feedback.exit.skip')} onActivate={() => close([])} />
        {chosen.size > 0 && (
          <TvPillButton
            label={t('feedback.exit.continue')}
            onActivate={() => close(EXIT_REASONS.filter((reason) => chosen.has(reason)))}
          />
        )}
      </div>
    </>
  );
}

/**
 * Purely visual and hidden from assistive technology. `flex: none` keeps a long label from
 * squeezing the icon.
 */
function CheckBox({ isChecked }: { isChecked: boolean }) {
  const Box = isChecked ? MdCheckBox : MdCheckBoxOutlineBlank;
  return <Box style={{ flex: 'none', fontSize: 'var(--tv-text-heading)' }} aria-hidden />;
}
