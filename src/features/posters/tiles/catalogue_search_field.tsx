import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './catalogue_search_field.module.css';

export function CatalogueSearchField({
  value,
  onChange,
  hint,
}: {
  value: string;
  onChange: (text: string) => void;
  hint: string;
}) {
  const { t } = useTranslation();
  return (
    <label className={styles.search}>
      <AppIcon glyph="search" size={20} />
      <input
        type="search"
        enterKeyHint="search"
        value={value}
        placeholder={hint}
        aria-label={hint}
        onChange={({ target }) => onChange(target.value)}
      />
      {value && (
        <button type="button" aria-label={t('catalog.clearSearch')} onClick={() => onChange('')}>
          <AppIcon glyph="close" size={18} />
        </button>
      )}
    </label>
  );
}
