export default {
  expired: {
    title: 'Tu proveedor rechaza esta cuenta',
    message: 'Puede que la suscripción haya terminado. Renuévala o elige otra playlist.',
  },
  listRefused: 'Tu proveedor rechaza esta lista. Pregunta si tu suscripción la incluye.',
};
