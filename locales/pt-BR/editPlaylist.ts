export default {
  title: 'Editar a playlist',
  subtitle: 'Nome, endereço e login',
  securityNotice: 'Digite a senha de novo: ela nunca é mostrada, nem aqui.',
  nameRequired: 'Digite um nome',
  minChars: 'Pelo menos 3 caracteres',
  saveChanges: 'Salvar alterações',
  updatedSuccess: '“{{name}}” está salva',
};
