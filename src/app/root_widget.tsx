import { type ReactNode, useLayoutEffect } from 'react';
import { I18nextProvider, useTranslation } from 'react-i18next';
import { EngagementPromptHost, FeatureHints } from '#features/engagement';
import { ReachabilityBanners } from '#features/monitoring';
import { DesktopAids } from '#kit/desktop/desktop_aids.tsx';
import { FocusScope } from '#kit/focus/focus_scope.tsx';
import { NavigatorView } from '#kit/navigation/navigator_view.tsx';
import { ToastHost } from '#kit/overlays/toast_host.tsx';
import { ServicesProvider } from '#kit/services_context.ts';
import { DeviceStyles } from '#kit/theme/device_styles.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { EnvironmentBadge } from './environment_badge.tsx';
import { ErrorBoundary } from './error_boundary.tsx';
import { type Services, useServices } from './services.ts';
import { SharedLoads } from './start/shared_loads.tsx';
import { MatchBanner } from './tv/match_banner.tsx';
import { RequiredUpdateScreen } from './update/required_update_screen.tsx';

/** The contexts and overlays around every screen; `children` is the home page. */
export function RootWidget({ services, children }: { services: Services; children: ReactNode }) {
  return (
    <I18nextProvider i18n={services.texts}>
      <ServicesProvider value={services}>
        <PageLanguage />
        <SharedLoads />
        <DeviceStyles>
          <EnvironmentBadge
            environment={services.environment.environment}
            isTvDevice={services.device.isTvDevice}
          >
            <UpdateGate>
              <NavigatorView home={children} Boundary={ErrorBoundary} />
              <ReachabilityBanners />
              <ToastHost>
                <DesktopAids />
                <FeatureHints />
                {services.device.isTvDevice && <MatchBanner />}
                <EngagementPromptHost />
              </ToastHost>
            </UpdateGate>
          </EnvironmentBadge>
        </DeviceStyles>
      </ServicesProvider>
    </I18nextProvider>
  );
}

/** Replaces everything with the update screen when the backend no longer supports this build. */
function UpdateGate({ children }: { children: ReactNode }) {
  const { appUpdates } = useServices();
  const info = useNotifier(appUpdates, (updates) => updates.info);
  if (!info?.required) return children;
  return (
    <FocusScope isOnTop>
      <RequiredUpdateScreen info={info} />
    </FocusScope>
  );
}

/** Sets the language on the document, because dialogs are rendered outside the root. */
function PageLanguage() {
  const { i18n } = useTranslation();
  const { language } = i18n;
  useLayoutEffect(() => {
    document.documentElement.lang = language;
    document.documentElement.dir = i18n.dir(language);
  }, [i18n, language]);
  return null;
}
