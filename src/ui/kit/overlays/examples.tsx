import { type ReactNode, useRef, useState } from 'react';
import { ActionButton } from '../controls/action_button.tsx';
import { TintedChip } from '../controls/small_controls.tsx';
import { useHardwareKeys } from '../focus/hardware_keys.ts';
import type { Examples } from '../gallery/examples.ts';
import { useRoute } from '../navigation/route_context.ts';
import { useScreen } from '../screen_context.ts';
import { AppTheme } from '../theme/app_theme.ts';
import { closeProgressDialog, showBlockingProgress } from './blocking_progress.tsx';
import { EngagementPromptOverlay } from './engagement_prompt_overlay.tsx';
import styles from './examples.module.css';
import { showAdaptiveSheet, useIsInsideAppSheet } from './show_adaptive_sheet.tsx';
import { showConfirmDialog } from './show_confirm_dialog.tsx';
import { showSnackBar, showUndoSnackBar } from './snack_bars.ts';
import { showErrorToast, showInfoToast, showSuccessToast, showToast, showWarningToast } from './toasts.ts';

const Button = ({ onPress, children }: { onPress: () => void; children: ReactNode }) => (
  <button type="button" className={styles.button} onClick={onPress}>
    {children}
  </button>
);

function ToastExample() {
  const screen = useScreen();
  const [answer, setAnswer] = useState('');
  return (
    <div className={styles.row}>
      <Button onPress={() => showSuccessToast(screen, 'Playlist updated')}>Success</Button>
      <Button onPress={() => showInfoToast(screen, 'The guide is up to date')}>Information</Button>
      <Button onPress={() => showWarningToast(screen, 'This playlist ends in two days')}>Warning</Button>
      <Button
        onPress={() =>
          showErrorToast(screen, 'The server did not answer. Try again in a moment, or choose another.')
        }
      >
        Error
      </Button>
      <Button
        onPress={() =>
          showToast(screen, 'A new version is ready', {
            action: { label: 'Restart', onPress: () => setAnswer('Restarted') },
          })
        }
      >
        With an action
      </Button>
      <output>{answer}</output>
    </div>
  );
}

function SnackBarExample() {
  const screen = useScreen();
  const [answer, setAnswer] = useState('');
  return (
    <div className={styles.row}>
      <Button onPress={() => showSnackBar(screen, 'Saved', { durationMs: 2000, icon: 'check' })}>
        Plain
      </Button>
      <Button
        onPress={() =>
          showSnackBar(screen, 'No connection', { durationMs: 4000, background: AppTheme.liveColour })
        }
      >
        Red
      </Button>
      <Button
        onPress={() =>
          showUndoSnackBar(screen, '“Night Train” was removed', { onPress: () => setAnswer('Undone') })
        }
      >
        Undo
      </Button>
      <output>{answer}</output>
    </div>
  );
}

function SheetContent() {
  const { close } = useRoute();
  const isInsideAppSheet = useIsInsideAppSheet();
  return (
    <div className={`${styles.sheet} ${isInsideAppSheet ? '' : styles.own}`}>
      {!isInsideAppSheet && <i className={styles.handle} />}
      <h2>Choose a version</h2>
      <ul>
        {['4K', 'Full HD', 'HD', 'SD', '4K HDR', 'Full HD HDR', 'HD 50 fps', 'Audio only'].map((name) => (
          <li key={name}>
            <button type="button" onClick={() => close(name)}>
              {name}
            </button>
          </li>
        ))}
      </ul>
    </div>
  );
}

function SheetExample() {
  const screen = useScreen();
  const [answer, setAnswer] = useState('');
  const show = async (alignHigh: boolean) => {
    const chosen = await showAdaptiveSheet<string>(screen, <SheetContent />, { alignHigh });
    setAnswer(chosen ?? 'Dismissed');
  };
  return (
    <div className={styles.row}>
      <Button onPress={() => void show(false)}>Sheet</Button>
      <Button onPress={() => void show(true)}>Sheet above the middle</Button>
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
    setAnswer(isConfirmed ? 'Deleted' : 'Kept');
  };
  return (
    <div className={styles.row}>
      <Button onPress={() => void ask()}>Ask</Button>
      <output>{answer}</output>
    </div>
  );
}

function ProgressExample() {
  const screen = useScreen();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const end = () => {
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
    if (key === 'e') end();
  });
  return (
    <div className={styles.row}>
      <Button onPress={run}>Run for a while</Button>
    </div>
  );
}

const QUESTIONS = ['Do you like the new guide?', 'Shall we tell you when a favourite team plays?'];
function PromptExample() {
  const [index, setIndex] = useState(-1);
  const text = QUESTIONS[index];
  const card = (
    <TintedChip>
      {text} <ActionButton label="Another" onPress={() => setIndex((index + 1) % 2)} />
      <ActionButton label="Later" onPress={() => setIndex(-1)} />
    </TintedChip>
  );
  return (
    <div style={{ position: 'relative', height: 220 }}>
      <Button onPress={() => setIndex(0)}>Show a prompt</Button>
      <EngagementPromptOverlay prompt={text ? { id: text, card } : null} />
    </div>
  );
}

export default {
  Toasts: ToastExample,
  'Snack bars': SnackBarExample,
  showAdaptiveSheet: SheetExample,
  showConfirmDialog: ConfirmExample,
  showBlockingProgress: ProgressExample,
  EngagementPromptOverlay: PromptExample,
} satisfies Examples;
