export default {
  exit: {
    title: '¿Por qué te vas?',
    body: 'Tu respuesta nos ayuda a mejorar. Todavía no se elimina nada.',
    messageHint: '¿Algo más? (opcional)',
    skip: 'Omitir',
    continue: 'Continuar',
  },
  reason: {
    playlist_not_working: 'Mi lista no funciona',
    add_failed: 'No pude añadir mi lista',
    missing_feature: 'Falta una función',
    bugs_slow: 'Errores o lentitud',
    other_app: 'Uso otra aplicación',
    no_subscription: 'Ya no tengo proveedor',
    other: 'Otro motivo',
  },
};
