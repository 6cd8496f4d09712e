import { idInPath } from '../calls.ts';
import { allFound } from '../film_data/film_database.ts';
import { type Details, type Person, type Summary, titleKey } from '../film_data/film_records.ts';
import { Refused } from '../refused.ts';
import { answer, routes } from '../routes.ts';
import { mostFrequent } from './recommendations.ts';
import { type ExplorerParts, openTitleView, type TitleView } from './title_view.ts';

/** Collections, running times and colleagues cost a request per title, so only the best known get them. */
const DETAILED_CREDITS = 40;
const LEADING_ROLES = 8;

async function personOf({ films }: TitleView, id: number) {
  const person = await films.person(id);
  if (!person) throw new Refused(404, 'No such person', { code: 'NOT_FOUND' });
  return person;
}

export function peopleRoutes(parts: ExplorerParts) {
  return routes()
    .get('/explorer/actor/:id/filmography', async (context) => {
      const view = await openTitleView(context, parts);
      const person = await personOf(view, idInPath(context, 'id'));
      const details = await allFound(
        person.credits.slice(0, DETAILED_CREDITS).map((title) => view.films.details(title)),
      );
      const detailsByKey = new Map(details.map((title) => [titleKey(title), title]));
      const describe = (credit: Person['credits'][number]) => {
        const { collectionId, collectionName, runtime } = detailsByKey.get(titleKey(credit)) ?? {};
        return {
          ...describeCredit(view, credit),
          posterPath: view.films.image(credit.posterPath, 'w500'),
          character: credit.character,
          isChecking: view.isChecking(credit),
          collectionId,
          collectionName,
          runtime,
        };
      };
      const topRated = person.credits
        .filter(({ kind, votes, rating = 0 }) => kind === 'movie' && votes > 300 && rating > 6.5)
        .sort((a, b) => b.rating! - a.rating!);
      const { name, biography, birthday, deathday, placeOfBirth, department, profilePath } = person;
      return answer(context, {
        actor: {
          name,
          photo: view.films.image(profilePath, 'w500'),
          biography,
          birthday,
          deathday,
          placeOfBirth,
          knownForDepartment: department,
          age: birthday ? ageOf(birthday, deathday) : undefined,
        },
        filmography: newestFirst(person.credits).map(describe),
        topRatedFilms: topRated.slice(0, 10).map(describe),
        frequentCollaborators: collaboratorsOf(view, person, details),
      });
    })
    .get('/explorer/shared-films/:one/:other', async (context) => {
      const view = await openTitleView(context, parts);
      const [one, other] = await Promise.all([
        personOf(view, idInPath(context, 'one')),
        personOf(view, idInPath(context, 'other')),
      ]);
      const others = new Map(other.credits.map((credit) => [titleKey(credit), credit]));
      const sharedFilms = newestFirst(one.credits).flatMap((credit) => {
        const shared = others.get(titleKey(credit));
        if (!shared) return [];
        const roles = {
          person1Role: credit.character ?? credit.job,
          person2Role: shared.character ?? shared.job,
        };
        return { ...describeCredit(view, credit), posterPath: credit.posterPath, ...roles };
      });
      return answer(context, {
        person1: describePerson(view, one),
        person2: describePerson(view, other),
        sharedFilms,
        totalCount: sharedFilms.length,
      });
    });
}

const newestFirst = <Title extends Summary>(titles: readonly Title[]) =>
  [...titles].sort((a, b) => (b.date ?? '').localeCompare(a.date ?? ''));

function describeCredit(view: TitleView, credit: Summary) {
  const { tmdbId, title, year, rating } = credit;
  return {
    tmdbId,
    title,
    year,
    rating,
    type: credit.kind === 'tv' ? ('TV' as const) : ('MOVIE' as const),
    isAvailableInPlaylist: view.isAvailable(credit),
  };
}

const describePerson = (
  { films }: TitleView,
  { id, name, profilePath, department }: Details['cast'][number],
) => ({
  id,
  name,
  photo: films.image(profilePath, 'w185'),
  department,
});

function collaboratorsOf(view: TitleView, person: Person, titles: readonly Details[]) {
  const members = titles.flatMap(({ cast, crew }) => {
    const involved = [...cast.slice(0, LEADING_ROLES), ...crew.filter(({ job }) => job === 'Director')];
    return [...new Map(involved.map((member) => [member.id, member])).values()];
  });
  const ids = members.map(({ id }) => id).filter((id) => id !== person.id);
  return mostFrequent(ids, 2)
    .slice(0, 10)
    .map((id) => ({
      ...describePerson(view, members.find((member) => member.id === id)!),
      count: ids.filter((each) => each === id).length,
    }));
}

/** Both are calendar days, as in "1970-06-15". */
function ageOf(birthday: string, end = new Date().toLocaleDateString('sv')) {
  return Number(end.slice(0, 4)) - Number(birthday.slice(0, 4)) - (end.slice(5) < birthday.slice(5) ? 1 : 0);
}
