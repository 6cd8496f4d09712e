/*
 * Live samples of the overlays, exported as a map from a title to a component for the gallery.
 * Most samples have buttons that open an overlay through the screen context and an `output` that
 * shows what came back. The sheet, confirm and card samples await a promise that settles when
 * their route closes. The toast and snack bar samples get their answer from the action's callback
 * instead, and the prompt is plain component state.
 */
import { useRef, useState } from 'react';
import { ActionButton } from '../controls/action_button.tsx';
import { OptionRow } from '../controls/choices.tsx';
import { TintedChip } from '../controls/small_controls.tsx';
import { useHardwareKeys } from '../focus/hardware_keys.ts';
import type { Examples } from '../gallery/examples.ts';
import { FormTextField } from '../input/form_text_field.tsx';
import { useRoute } from '../navigation/route_context.ts';
import { useScreen } from '../screen_context.ts';
import { AppTheme } from '../theme/app_theme.ts';
import { closeProgressDialog, showBlockingProgress } from './blocking_progress.tsx';
import { DialogButton } from './dialog_button.tsx';
import { DialogButtons, DialogCard } from './dialog_card.tsx';
import { cardRoute } from './dialog_frame.tsx';
import { EngagementPromptOverlay } from './engagement_prompt_overlay.tsx';
import styles from './examples.module.css';
import { SheetPanel } from './sheet_panel.tsx';
import { showAdaptiveSheet } from './show_adaptive_sheet.tsx';
import { showConfirmDialog } from './show_confirm_dialog.tsx';
import { showSnackBar, showUndoSnackBar } from './snack_bars.ts';
import { showErrorToast, showInfoToast, showSuccessToast, showToast, showWarningToast } from './toasts.ts';

/**
 * Toasts replace one another, so pressing two of these buttons in a row leaves just the second
 * message. The one with an action stays for a minute, which leaves time to try its button; the
 * answer changes only if that button is pressed, not when the toast runs out.
 */
function ToastExample() {
  const screen = useScreen();
  const [answer, setAnswer] = useState('');
  return (
    <div className={styles.row}>
      <ActionButton label="Success" onPress={() => showSuccessToast(screen, 'Playlist updated')} />
      <ActionButton label="Information" onPress={() => showInfoToast(screen, 'The guide is up to date')} />
      <ActionButton
        label="Warning"
        onPress={() => showWarningToast(screen, 'This playlist ends in two days')}
      />
      <ActionButton
        label="Error"
        onPress={() =>
          showErrorToast(screen, 'The server did not answer. Try again in a moment, or choose another.')
        }
      />
      <ActionButton
        label="With an action"
        onPress={() =>
          showToast(screen, 'A new version is ready', {
            durationMs: 60_000,
            action: { label: 'Restart', onPress: () => setAnswer('Restarted') },
          })
        }
      />
      <output>{answer}</output>
    </div>
  );
}

/**
 * Plain and red bars wait for their turn: after Plain and then Red, the red one appears when the
 * 2000 ms of the first are over. Undo drops the bar on display but still queues behind others that
 * wait, so Plain, Red, Undo shows Red next and the undo offer after it.
 */
function SnackBarExample() {
  const screen = useScreen();
  const [answer, setAnswer] = useState('');
  return (
    <div className={styles.row}>
      <ActionButton
        label="Plain"
        onPress={() => showSnackBar(screen, 'Saved', { durationMs: 2000, icon: 'check' })}
      />
      <ActionButton
        label="Red"
        onPress={() =>
          showSnackBar(screen, 'No connection', { durationMs: 4000, background: AppTheme.liveColour })
        }
      />
      <ActionButton
        label="Undo"
        onPress={() =>
          showUndoSnackBar(screen, '“Night Train” was removed', { onPress: () => setAnswer('Undone') })
        }
      />
      <output>{answer}</output>
    </div>
  );
}

/**
 * Rendered inside the pushed route, which is why `useRoute` finds the route to close. The name
 * passed to `close` becomes the result that `SheetExample` awaits.
 */
function SheetContent() {
  const { close } = useRoute();
  return (
    <SheetPanel title="Choose a version">
      {['4K', 'Full HD', 'HD', 'SD', '4K HDR', 'Full HD HDR', 'HD 50 fps', 'Audio only'].map((name) => (
        <OptionRow key={name} label={name} onPress={() => close(name)} />
      ))}
    </SheetPanel>
  );
}

function SheetExample() {
  const screen = useScreen();
  const [answer, setAnswer] = useState('');
  const show = async () => {
    const chosen = await showAdaptiveSheet<string>(screen, <SheetContent />);
    // A dismissed sheet resolves with undefined, which is told apart here from a chosen name.
    setAnswer(chosen ?? 'Dismissed');
  };
  return (
    <div className={styles.row}>
      <ActionButton label="Sheet" onPress={() => void show()} />
      <output>{answer}</output>
    </div>
  );
}

function ConfirmExample() {
  const screen = useScreen();
  const [answer, setAnswer] = useState('');
  const ask = async () => {
    const isConfirmed = await showConfirmDialog(screen, {
      title: 'Delete this playlist?',
      message: 'Its channels, favourites and downloads go with it. This cannot be undone.',
      confirmLabel: 'Delete',
      cancelLabel: 'Cancel',
      colour: AppTheme.errorColour,
      icon: 'delete',
    });
    // Dismissing the dialog counts as a refusal, because `showConfirmDialog` resolves with false
    // for anything but the confirm button.
    setAnswer(isConfirmed ? 'Deleted' : 'Kept');
  };
  return (
    <div className={styles.row}>
      <ActionButton label="Ask" onPress={() => void ask()} />
      <output>{answer}</output>
    </div>
  );
}

/**
 * The draft name lives in this component, so it starts afresh each time the card opens. Save is
 * disabled while the field is empty, so an empty name never becomes a result; a name of spaces
 * alone does pass.
 */
function NewName() {
  const { close } = useRoute();
  const [name, setName] = useState('Living room');
  return (
    <DialogCard glyph="edit" title="Rename the playlist" text="The name is yours alone.">
      <div className={styles.field}>
        <FormTextField value={name} onChange={setName} hint="Name" action="done" />
      </div>
      <DialogButtons>
        <DialogButton kind="cancel" label="Cancel" onPress={() => close()} />
        <DialogButton kind="confirm" label="Save" onPress={() => close(name)} isEnabled={name !== ''} />
      </DialogButtons>
    </DialogCard>
  );
}

function CardExample() {
  const { navigator } = useScreen();
  const [answer, setAnswer] = useState('');
  // Cancel closes without a value and a tap on the barrier dismisses the route; both give
  // undefined and end as "As before". A saved name comes through unchanged.
  const ask = async () => setAnswer((await navigator.push<string>(<NewName />, cardRoute)) ?? 'As before');
  return (
    <div className={styles.row}>
      <ActionButton label="Rename" onPress={() => void ask()} />
      <output>{answer}</output>
    </div>
  );
}

/**
 * The progress card has no button of its own here, so it ends in one of two ways: the timer or the
 * E key. Both go through `end`.
 */
function ProgressExample() {
  const screen = useScreen();
  // A ref rather than state, because the handle must outlast renders but changing it need not
  // cause one.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const end = () => {
    // Without this, a run ended early with E would leave its timer going, and that timer could
    // close the progress card of a later run. Ended after 3 seconds and started again at once, the
    // second run would close after 7 seconds instead of 10.
    clearTimeout(timer.current);
    closeProgressDialog(screen);
  };
  const run = () => {
    showBlockingProgress(screen, {
      colour: '#f44336',
      icon: 'delete',
      text: 'Deleting the playlist… (10 seconds, or the key E)',
    });
    timer.current = setTimeout(end, 10_000);
  };
  useHardwareKeys(({ key }) => {
    // The key sits on the page and not in the card, so this sample must stay mounted while the
    // card is up. The match is on a lower-case "e".
    if (key === 'e') end();
  });
  return (
    <div className={styles.row}>
      <ActionButton label="Run for a while" onPress={run} />
    </div>
  );
}

const QUESTIONS = ['Do you like the new guide?', 'Shall we tell you when a favourite team plays?'];
function PromptExample() {
  // -1 stands for no prompt: it indexes past the array, so `text` is undefined and the overlay
  // gets null, which lets the card fade out.
  const [index, setIndex] = useState(-1);
  const text = QUESTIONS[index];
  // "Another" steps 0 to 1 and, through the remainder, 1 back to 0. The 2 has to match the number
  // of questions. As the question is also the prompt's id, each step replaces the card with an
  // animation instead of changing its text in place.
  const card = (
    <TintedChip>
      {text} <ActionButton label="Another" onPress={() => setIndex((index + 1) % 2)} />
      <ActionButton label="Later" onPress={() => setIndex(-1)} />
    </TintedChip>
  );
  return (
    <div style={{ position: 'relative', height: 220 }}>
      <ActionButton label="Show a prompt" onPress={() => setIndex(0)} />
      <EngagementPromptOverlay prompt={text ? { id: text, card } : null} />
    </div>
  );
}

/**
 * `satisfies` checks the map against the gallery's type while keeping the exact keys in the
 * inferred type.
 */
export default {
  Toasts: ToastExample,
  'Snack bars': SnackBarExample,
  showAdaptiveSheet: SheetExample,
  showConfirmDialog: ConfirmExample,
  DialogCard: CardExample,
  showBlockingProgress: ProgressExample,
  EngagementPromptOverlay: PromptExample,
} satisfies Examples;
