import { tvScaled } from '../layout/tv_scale.ts';
import { Spinner } from '../motion/spinner.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './setup_steps.module.css';

/** The pulsing icon of the step that is running. */
export const SetupBadge = ({ glyph, colour, size = 80 }: { glyph: Glyph; colour: string; size?: number }) => (
  <div className={styles.badge} style={{ '--step': colour, fontSize: tvScaled(size) }}>
    <AppIcon key={glyph} glyph={glyph} size="0.48em" colour="#fff" />
  </div>
);

/** The steps of a long preparation. Those before `currentStep` are done. */
export const SetupStepList = ({
  steps,
  currentStep,
}: {
  steps: readonly { title: string; subtitle: string; colour: string }[];
  currentStep: number;
}) => (
  <ol className={styles.steps}>
    {steps.map(({ title, subtitle, colour }, index) => {
      const isDone = index < currentStep;
      const isCurrent = index === currentStep;
      return (
        <li
          key={title}
          style={{ '--step': colour, animationDelay: `${index * 80}ms` }}
          data-reached={isDone || isCurrent || undefined}
          aria-current={isCurrent ? 'step' : undefined}
        >
          <span className={styles.mark}>
            {isDone ? <AppIcon glyph="check" size={20} /> : isCurrent ? <Spinner size={20} /> : index + 1}
          </span>
          <div>
            <strong>{title}</strong>
            <p>{subtitle}</p>
          </div>
          {/* Its place is kept, so that the texts stay as they are. */}
          <em style={{ visibility: isDone ? undefined : 'hidden' }}>OK</em>
        </li>
      );
    })}
  </ol>
);
