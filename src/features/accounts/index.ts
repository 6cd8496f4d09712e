export { AuthScreen } from './screens/phone/auth_screen.tsx';
