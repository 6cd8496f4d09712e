import type { ComponentType } from 'react';

/**
 * What a folder of the kit shows in the gallery: `export default { 'Name of the component': Example }` in its
 * `examples.tsx`. An example shows the component in all its states, and works by touch and by keys.
 */
export type Examples = Record<string, ComponentType>;
