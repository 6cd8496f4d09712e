import { useTranslation } from 'react-i18next';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { TvTextReader } from '#kit/tv_detail/tv_text_reader.tsx';

export function TvActorBiographyPage({
  name,
  biography,
  hasBackButton,
}: {
  name: string;
  biography: string;
  hasBackButton: boolean;
}) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <TvTextReader
      heading={t('actorFilmography.biography')}
      title={name}
      text={biography}
      above={
        hasBackButton && (
          <TvFocusList section={0} itemCount={1}>
            {(nodeAt) => (
              <TvButton
                icon="back"
                label={t('catalog.back')}
                height={44}
                fontSize={17}
                focusNode={nodeAt(0)}
                onPressed={() => close()}
              />
            )}
          </TvFocusList>
        )
      }
    />
  );
}
