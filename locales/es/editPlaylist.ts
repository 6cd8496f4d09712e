export default {
  title: 'Editar la playlist',
  subtitle: 'Nombre, dirección y acceso',
  securityNotice: 'Escribe otra vez la contraseña: nunca se muestra, ni siquiera aquí.',
  nameRequired: 'Escribe un nombre',
  minChars: 'Al menos 3 caracteres',
  saveChanges: 'Guardar cambios',
  updatedSuccess: '«{{name}}» está guardada',
};
