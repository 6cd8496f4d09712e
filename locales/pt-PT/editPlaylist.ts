export default {
  title: 'Editar a playlist',
  subtitle: 'Nome, endereço e acesso',
  securityNotice: 'Introduza de novo a palavra-passe: nunca é mostrada, nem aqui.',
  nameRequired: 'Introduza um nome',
  minChars: 'Pelo menos 3 caracteres',
  saveChanges: 'Guardar alterações',
  updatedSuccess: '“{{name}}” está guardada',
};
