import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import type { Choice } from '../track_choices.ts';
import styles from './small_choices.module.css';

/** A row of short choices. */
export const SmallChoices = ({ choices }: { choices: readonly Choice[] }) => (
  <div className={styles.row} dir="ltr">
    {choices.map(({ key, label, detail, isChosen, choose }) => (
      <PressableSurface key={key} cornerRadius={12} pressed={isChosen} onTap={choose}>
        {() => (
          <span className={styles.choice} data-chosen={isChosen || undefined}>
            {label}
            {detail && <small>{detail}</small>}
          </span>
        )}
      </PressableSurface>
    ))}
  </div>
);
