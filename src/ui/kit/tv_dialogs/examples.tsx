/*
 * Shows the television dialogs, the choice chips and the two-column grid with sample content. Each
 * dialog opens through a function that takes the current screen and returns a promise; one helper
 * waits for it and prints the answer beside the buttons. The chips keep their choice in local
 * state, and the grid only offers rows to move the focus over.
 */
import { type ReactNode, useState } from 'react';
import { TvButton } from '../focus/tv_controls.tsx';
import { TvFocusScope } from '../focus/tv_focus_list.tsx';
import type { Examples } from '../gallery/examples.ts';
import { useScreen } from '../screen_context.ts';
import { showTvChoiceDialog, showTvConfirmDialog, showTvMenuDialog, showTvQrDialog } from './tv_dialogs.tsx';
import { TvChoiceChip, TvOptionRow } from './tv_rows.tsx';
import { showTvTextInputDialog } from './tv_text_input_dialog.tsx';
import { TvTwoColumnGrid } from './tv_two_column_grid.tsx';

/**
 * Wraps its children onto further lines, so a narrow gallery does not cut off buttons or chips.
 */
const Line = ({ children }: { children: ReactNode }) => (
  <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16, alignItems: 'center' }}>{children}</div>
);

function Dialogs() {
  // Read here because a hook cannot be called inside the press handlers, which need the screen to
  // open a dialog.
  const screen = useScreen();
  // The last answer as text, whichever dialog gave it; a new one replaces it.
  const [answer, setAnswer] = useState('');
  // Accepts a promise of any type, since the dialogs may answer with different ones. The template
  // turns the value into text, so `null` and `undefined` appear as words instead of leaving the
  // output blank. `void` drops the resulting promise, as a press handler has no use for it.
  const show = (answered: Promise<unknown>) => void answered.then((value) => setAnswer(`${value}`));
  return (
    <Line>
      <TvButton
        label="Choice"
        onPressed={() =>
          show(
            showTvChoiceDialog(screen, {
              title: 'Quality of live channels',
              body: 'The best version that your line can carry.',
              options: ['Automatic', '4K', 'Full HD', 'HD', 'SD', 'Lowest', 'Audio only', 'Ask every time'],
              currentIndex: 2,
            }),
          )
        }
      />
      <TvButton
        label="Confirm"
        onPressed={() =>
          show(
            showTvConfirmDialog(screen, {
              title: 'Clear the history?',
              body: 'What you watched is forgotten, on all your devices.',
              confirmLabel: 'Clear',
            }),
          )
        }
      />
      <TvButton
        label="Menu"
        onPressed={() =>
          show(
            showTvMenuDialog(screen, {
              title: 'Living room',
              subtitle: 'Xtream account, ends on 3 March',
              options: [
                { title: 'Rename' },
                { title: 'Refresh', subtitle: '2 hours ago' },
                { title: 'Delete', isDestructive: true },
              ],
            }),
          )
        }
      />
      <TvButton
        label="QR codes"
        onPressed={() =>
          show(
            showTvQrDialog(screen, {
              title: 'Help on your phone',
              links: [
                { label: 'Website', link: 'https://example.org/help', caption: 'Questions and answers' },
                { label: 'E-mail', link: 'mailto:help@example.org', caption: 'We answer within a day' },
              ],
            }),
          )
        }
      />
      <TvButton
        label="Text"
        onPressed={() =>
          show(
            showTvTextInputDialog(screen, {
              title: 'Rename the playlist',
              label: 'Name',
              initialText: 'Living room',
              maxLength: 40,
              confirmLabel: 'Save',
            }),
          )
        }
      />
      <output>{answer}</output>
    </Line>
  );
}

/**
 * No chip knows about the others: each compares its label with the shared state, so choosing one
 * deselects the one before.
 */
function Chips() {
  // Has to equal one of the labels exactly, accent included, or no chip starts out selected.
  const [chosen, setChosen] = useState('Français');
  return (
    <Line>
      {['English', 'Français', 'العربية'].map((label) => (
        <TvChoiceChip
          key={label}
          label={label}
          selected={label === chosen}
          onActivate={() => setChosen(label)}
        />
      ))}
    </Line>
  );
}

/**
 * Both grids sit in one focus scope. Their odd number of rows leaves a place open beside the last
 * one, so the step from the first grid to the second starts from an uneven edge. The labels run
 * from `Category 1.1` to `Category 2.5`.
 */
function Grid() {
  return (
    <TvFocusScope>
      {[0, 1].map((section) => (
        <div key={section} style={{ marginBottom: 24 }}>
          <TvTwoColumnGrid columnGap={12} rowGap={12}>
            {[1, 2, 3, 4, 5].map((row) => (
              <TvOptionRow key={row} label={`Category ${section + 1}.${row}`} value="On" />
            ))}
          </TvTwoColumnGrid>
        </div>
      ))}
    </TvFocusScope>
  );
}

/**
 * The keys are the names of the entries. `satisfies` checks them against `Examples` without
 * widening the type of the object.
 */
export default {
  'Television dialogs': Dialogs,
  TvChoiceChip: Chips,
  TvTwoColumnGrid: Grid,
} satisfies Examples;
