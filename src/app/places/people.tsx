import { openPerson } from '#features/people';
import type { Places } from '../places.ts';

export default { titleLinks: { person: (link, services) => openPerson(services, link) } } satisfies Places;
