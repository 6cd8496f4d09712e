/**
 * Portuguese texts that ask the viewer to accept the terms first.
 */
export default {
  mustAccept: 'Aceite primeiro os termos',
  title: 'Termos',
};
