import { type ReactNode, useLayoutEffect } from 'react';
import { I18nextProvider, useTranslation } from 'react-i18next';
import { NavigatorView } from '../ui/kit/navigation/navigator_view.tsx';
import { ToastHost } from '../ui/kit/overlays/toast_host.tsx';
import { ServicesProvider } from '../ui/kit/services_context.ts';
import { DeviceLook } from '../ui/kit/theme/device_look.tsx';
import { EnvironmentBadge } from './environment_badge.tsx';
import { ErrorBoundary } from './error_boundary.tsx';
import type { Services } from './services.ts';

/** What every screen of one application has around it; `children` are the home page. */
export function RootWidget({ services, children }: { services: Services; children: ReactNode }) {
  return (
    <I18nextProvider i18n={services.texts}>
      <ServicesProvider value={services}>
        <PageLanguage />
        <DeviceLook>
          <EnvironmentBadge
            environment={services.environment.environment}
            isTvDevice={services.device.isTvDevice}
          >
            <NavigatorView home={children} Boundary={ErrorBoundary} />
            <ToastHost />
          </EnvironmentBadge>
        </DeviceLook>
      </ServicesProvider>
    </I18nextProvider>
  );
}

/** On the document, because dialogs are drawn outside the root. */
function PageLanguage() {
  const { i18n } = useTranslation();
  const { language } = i18n;
  useLayoutEffect(() => {
    document.documentElement.lang = language;
    document.documentElement.dir = i18n.dir(language);
  }, [i18n, language]);
  return null;
}
