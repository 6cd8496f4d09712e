import type { FrequentCollaborator } from '#features/metadata';
import { tvFadeRoute } from '#kit/navigation/routes.tsx';
import { groupAccent } from '../../data/character_groups.ts';
import { useOpenCredit } from '../../data/use_credits.ts';
import type { TvPerson } from '../../data/use_tv_person.ts';
import { usePeople } from '../../people_services.ts';
import { MarathonPage } from './marathon_page.tsx';
import { TvActorBiographyPage } from './tv_actor_biography_page.tsx';
import { TvSharedFilmsView } from './tv_shared_films_view.tsx';

/** What the cards of a person's page open. */
export function useTvPersonLinks({ identity, biography, marathons }: TvPerson) {
  const { navigator } = usePeople();
  const openCredit = useOpenCredit();
  return {
    openCredit,
    openMarathon: (index: number) =>
      navigator.push(
        <MarathonPage group={marathons[index]!} accent={groupAccent(index)} onPlay={openCredit} />,
        tvFadeRoute,
      ),
    openBiography: () =>
      navigator.push(<TvActorBiographyPage name={identity.name} biography={biography} />, tvFadeRoute),
    openSharedFilms: (collaborator: FrequentCollaborator) =>
      navigator.push(<TvSharedFilmsView person1={identity} person2={collaborator} />, tvFadeRoute),
  };
}
