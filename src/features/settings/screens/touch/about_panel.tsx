import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useKit } from '#kit/kit_services.ts';

export function AboutPanel() {
  const { t } = useTranslation();
  const version = useKit().device.appVersionString?.split('+')[0];
  return (
    <RowPage>
      <RowGroup note={t('common.tmdbAttribution')}>
        <OptionRow icon="update" iconColour="#64748b" label={t('common.version')} value={version} />
      </RowGroup>
    </RowPage>
  );
}
