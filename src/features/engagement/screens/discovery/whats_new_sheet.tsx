import { motion } from 'motion/react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import type { RouteFrameProps, RouteStyle } from '#kit/navigation/navigator.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { Barrier } from '#kit/overlays/dialog_frame.tsx';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { isGone, type ScreenContext } from '#kit/screen_context.ts';
import { useEngagement } from '../../engagement_services.ts';
import { type FeatureEntry, openFeatureDestination } from '../../services/feature_catalogue.ts';
import styles from './discovery.module.css';
import { FeatureCard, FeatureTile } from './feature_tile.tsx';

interface NewsProps {
  features: readonly FeatureEntry[];
}

const bottomPanelRoute: RouteStyle = {
  isOpaque: false,
  Frame: BottomPanelFrame,
  enterMs: 260,
  exitMs: 150,
  barrier: { opacity: 0.72, isDismissible: true },
};

export const showWhatsNewSheet = (screen: ScreenContext, features: readonly FeatureEntry[]) =>
  showAdaptiveSheet(screen, <WhatsNewSheet features={features} />);

export async function showWhatsNewTvDialog(screen: ScreenContext, features: readonly FeatureEntry[]) {
  if (!isGone(screen))
    await screen.navigator.push(<WhatsNewTvDialog features={features} />, bottomPanelRoute);
}

function useChooseFeature() {
  const services = useEngagement();
  const { close } = useRoute();
  return (feature: FeatureEntry) => {
    close();
    openFeatureDestination(services, feature);
  };
}

function WhatsNewSheet({ features }: NewsProps) {
  const { t } = useTranslation();
  const { destinations } = useEngagement();
  const { close } = useRoute();
  const choose = useChooseFeature();
  const seeAll = () => {
    close();
    destinations.open('discover');
  };
  return (
    <SheetSurface label={t('whatsNew.eyebrow')}>
      <div className={styles.sheet}>
        <Heading features={features} />
        <div className={styles.tiles}>
          {features.map((feature) => (
            <FeatureTile key={feature.id} feature={feature} isNew onPress={() => choose(feature)} />
          ))}
        </div>
        <footer>
          <ActionButton variant="text" label={t('whatsNew.seeAll')} onPress={seeAll} />
          <ActionButton variant="text" label={t('whatsNew.later')} onPress={() => close()} />
        </footer>
      </div>
    </SheetSurface>
  );
}

function WhatsNewTvDialog({ features }: NewsProps) {
  const { t } = useTranslation();
  const choose = useChooseFeature();
  return (
    <>
      <Heading features={features} />
      <div className={styles.cards}>
        {features.map((feature, index) => (
          <FeatureCard
            key={feature.id}
            feature={feature}
            isNew
            minHeight={196}
            autofocus={index === 0}
            onPress={() => choose(feature)}
          />
        ))}
      </div>
      <footer>{t('whatsNew.tvHint')}</footer>
    </>
  );
}

function Heading({ features }: NewsProps) {
  const { t } = useTranslation();
  return (
    <>
      <p className={styles.eyebrow}>{t('whatsNew.eyebrow')}</p>
      <h2>{t('whatsNew.title', { count: features.length })}</h2>
    </>
  );
}

function BottomPanelFrame({ style, children }: RouteFrameProps) {
  const { t } = useTranslation();
  return (
    <>
      <Barrier style={style} />
      <motion.div
        className={styles.tvNews}
        role="dialog"
        aria-modal
        aria-label={t('whatsNew.eyebrow')}
        initial={{ opacity: 0, y: '8%' }}
        animate={{ opacity: 1, y: 0, transition: { duration: style.enterMs / 1000 } }}
        exit={{ opacity: 0, transition: { duration: style.exitMs / 1000 } }}
      >
        {children}
      </motion.div>
    </>
  );
}
