/*
 * Rates a password on every render and shows the result as four segments, a word and a list of
 * criteria. Once all criteria are met, a single confirmation replaces the list.
 */
import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import {
  type PasswordCriterion,
  type PasswordStrengthLevel,
  passwordStrength,
} from '../../../services/password_strength.ts';
import styles from './password_strength_meter.module.css';

/**
 * Being a `Record` over the levels, this must gain an entry whenever a level is added.
 */
const METER_STYLES: Record<PasswordStrengthLevel, { segments: number; colour: string }> = {
  weak: { segments: 1, colour: 'var(--error-colour)' },
  fair: { segments: 2, colour: 'var(--warning-colour)' },
  good: { segments: 3, colour: 'var(--pending-colour)' },
  strong: { segments: 4, colour: 'var(--good-colour)' },
};

/** Shows the strength of a password as it is typed, and which criteria it misses. */
export function PasswordStrengthMeter({ password }: { password: string }) {
  const { t } = useTranslation();
  // An empty field shows no meter, rather than a weak rating before anything is typed.
  if (!password) return null;
  const { criteria, level, isComplete } = passwordStrength(password);
  // Only the length is a condition.
  const [needed, ...advised] = criteria;
  // For "good" this gives 3, so segments 1 to 3 are filled. The fourth gets undefined, which makes
  // React omit the attribute; false would be written out as "false".
  const { segments, colour } = METER_STYLES[level];
  return (
    <div className={styles.meter} style={{ '--level-colour': colour }}>
      <div className={styles.level}>
        {[1, 2, 3, 4].map((segment) => (
          <i key={segment} data-filled={segment <= segments || undefined} />
        ))}
        <span role="status">{t(`passwordStrength.${level}`)}</span>
      </div>
      {isComplete ? (
        <p className={styles.complete}>
          <AppIcon glyph="checkCircle" size={18} />
          {t('passwordStrength.allCriteriaMet')}
        </p>
      ) : (
        <>
          <ul className={styles.criteria}>
            <Criterion {...needed!} />
          </ul>
          <p className={styles.advice}>{t('passwordStrength.strongerWith')}</p>
          <ul className={styles.criteria}>
            {advised.map((criterion) => (
              <Criterion key={criterion.name} {...criterion} />
            ))}
          </ul>
        </>
      )}
    </div>
  );
}

/**
 * Unmet criteria keep the empty `i` element, so only the tick inside it comes and goes.
 */
function Criterion({ name, isMet }: { name: PasswordCriterion; isMet: boolean }) {
  const { t } = useTranslation();
  return (
    <li data-met={isMet || undefined}>
      <i>{isMet && <AppIcon glyph="check" size={11} />}</i>
      {t(`passwordStrength.${name}`)}
    </li>
  );
}
