export { openPerson } from './open_person.tsx';
