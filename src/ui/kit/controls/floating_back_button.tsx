import { useTranslation } from 'react-i18next';
import { lightHaptic } from '../motion/haptics.ts';
import { useRoute } from '../navigation/route_context.ts';
import { IconButton } from './icon_button.tsx';

/** Closes the page. It lies over the upper corner of its positioned parent. */
export function FloatingBackButton() {
  const { t } = useTranslation();
  const { close } = useRoute();
  const goBack = () => {
    lightHaptic();
    close();
  };
  return (
    <div
      style={{
        position: 'absolute',
        zIndex: 3,
        top: 'calc(10px + var(--top-inset))',
        insetInlineStart: 'var(--page-margin)',
      }}
    >
      <IconButton filled glyph="back" label={t('common.back')} onPress={goBack} />
    </div>
  );
}
