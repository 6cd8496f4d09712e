import { withoutEntities } from '../entities.ts';

const ENTITY = /&(?:amp;)?#?\w{2,8};/g;
/** Stands for a ";" that separates nothing. */
const PART_OF_ENTITY = '\0';

/**
 * The names of the categories in a `group-title`, which can hold several: "Animation;Kids". Entries without a
 * group are in one that has no name.
 */
export function categoriesOfGroup(group: string): readonly string[] {
  if (!group.includes(';')) return [group];
  const names = group
    .replace(ENTITY, (entity) =>
      [...withoutEntities(entity)].length === 1
        ? entity.replaceAll(';', PART_OF_ENTITY)
        : entity.replace('&amp;', `&amp${PART_OF_ENTITY}`),
    )
    .split(';')
    .map((name) => name.replaceAll(PART_OF_ENTITY, ';').trim())
    .filter((name) => name !== '');
  return names.length > 0 ? [...new Set(names)] : [group];
}
