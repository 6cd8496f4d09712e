import type { ReactNode } from 'react';
import type { Language } from '#core/services/app_language.ts';

/** Flags of 30 × 20, and a letter for Arabic. They are drawn because many systems have no flag emoji. */
const FLAGS: Record<Language, ReactNode> = {
  fr: (
    <>
      <path fill="#21468b" d="M0 0h10v20H0z" />
      <path fill="#fff" d="M10 0h10v20H10z" />
      <path fill="#d8303c" d="M20 0h10v20H20z" />
    </>
  ),
  en: (
    <>
      <path fill="#1f3f85" d="M0 0h30v20H0z" />
      <path stroke="#fff" strokeWidth="4" d="m0 0 30 20M30 0 0 20" />
      <path stroke="#cf2740" strokeWidth="1.6" d="m0 0 30 20M30 0 0 20" />
      <path stroke="#fff" strokeWidth="6.6" d="M15 0v20M0 10h30" />
      <path stroke="#cf2740" strokeWidth="4" d="M15 0v20M0 10h30" />
    </>
  ),
  'pt-PT': (
    <>
      <path fill="#1d7a43" d="M0 0h12v20H0z" />
      <path fill="#d8303c" d="M12 0h18v20H12z" />
      <circle cx="12" cy="10" r="4.2" fill="#f7d046" />
      <path fill="#fff" stroke="#d8303c" d="M9.9 7.7h4.2v3a2.1 2.1 0 0 1-4.2 0z" />
    </>
  ),
  'pt-BR': (
    <>
      <path fill="#1f9a4c" d="M0 0h30v20H0z" />
      <path fill="#f9d72f" d="m15 2.4 12 7.6-12 7.6L3 10z" />
      <circle cx="15" cy="10" r="4.3" fill="#24408e" />
      <path fill="none" stroke="#fff" strokeWidth=".9" d="M10.9 9.2q4.4-.6 8.1 2.3" />
    </>
  ),
  es: (
    <>
      <path fill="#c8252f" d="M0 0h30v20H0z" />
      <path fill="#fbca2f" d="M0 5h30v10H0z" />
      <path fill="#c8252f" d="M7 7.6h4v3.2a2 2 0 0 1-4 0z" />
    </>
  ),
  ar: (
    <>
      <path fill="#15803d" d="M0 0h30v20H0z" />
      <text x="15" y="13.5" fill="#fff" fontSize="13" fontWeight="700" textAnchor="middle">
        ع
      </text>
    </>
  ),
};

export const Flag = ({ language }: { language: Language }) => (
  <svg viewBox="0 0 30 20" width="24" height="16" aria-hidden style={{ borderRadius: 3 }}>
    {FLAGS[language]}
  </svg>
);
