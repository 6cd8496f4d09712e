/*
 * Draws the given choices as rows, marks the chosen one and passes a press on to the choice's own
 * `choose`. A busy choice shows a spinner in place of its check mark.
 */
import { OptionRow } from '#kit/controls/choices.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { Choice } from '../track_choices.ts';
import styles from './tv_lists.module.css';

/** A list of choices in the television's controls. The selected row can take the initial focus. */
export function TvOptionList({
  choices,
  autofocus = true,
}: {
  choices: readonly Choice[];
  autofocus?: boolean;
}) {
  // `findIndex` gives -1 when nothing is chosen, which becomes 0, so the first row takes the
  // focus. If the third of five is chosen, it is 2.
  const first = Math.max(
    0,
    choices.findIndex(({ isChosen }) => isChosen),
  );
  return (
    <div className={styles.list}>
      {choices.map(({ key, label, detail, isChosen, isBusy, choose }, at) => (
        <OptionRow
          key={key}
          label={label}
          detail={detail}
          pressed={isChosen}
          autofocus={autofocus && at === first}
          trailing={isBusy ? <Spinner size={20} /> : isChosen && <AppIcon glyph="check" size="1.4em" />}
          onPress={() => {
            selectionHaptic();
            choose();
          }}
        />
      ))}
    </div>
  );
}
