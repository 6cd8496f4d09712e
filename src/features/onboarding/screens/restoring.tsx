import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';

/** Fills the screen until a wizard knows where to resume. */
export function Restoring() {
  const { t } = useTranslation();
  return (
    <div style={{ display: 'grid', height: '100%', placeItems: 'center' }}>
      <Spinner size={36} colour="var(--accent-colour)" label={t('common.loading')} />
    </div>
  );
}
