/*
 * Hands a person's name and biography to the shared text reader under a translated heading.
 */
import { useTranslation } from 'react-i18next';
import { TvTextReader } from '#kit/tv_detail/tv_text_reader.tsx';

export function TvActorBiographyPage({ name, biography }: { name: string; biography: string }) {
  const { t } = useTranslation();
  return <TvTextReader heading={t('actorFilmography.biography')} title={name} text={biography} />;
}
