import { Component, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import styles from './error_boundary.module.css';

/** Catches a broken screen. The first retry renders it again, the second reloads the page. */
export class ErrorBoundary extends Component<{ children: ReactNode }> {
  override state = { hasFailed: false, hasTriedAgain: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return <FailurePage onTryAgain={this.#tryAgain} />;
  }

  readonly #tryAgain = () => {
    if (this.state.hasTriedAgain) location.reload();
    else this.setState({ hasFailed: false, hasTriedAgain: true });
  };
}

function FailurePage({ onTryAgain }: { onTryAgain: () => void }) {
  const { t } = useTranslation();
  return (
    <main className={styles.page} role="alert">
      <h1>{t('errors.unexpected')}</h1>
      {/* biome-ignore lint/a11y/noAutofocus: a remote has nothing else to press */}
      <button type="button" autoFocus onClick={onTryAgain}>
        {t('errors.tryAgain')}
      </button>
    </main>
  );
}
