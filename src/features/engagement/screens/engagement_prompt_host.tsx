import { useEffect } from 'react';
import { lazyPage } from '#kit/navigation/lazy_page.tsx';
import { EngagementPromptOverlay } from '#kit/overlays/engagement_prompt_overlay.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useEngagement } from '../engagement_services.ts';

const EngagementPromptCard = lazyPage(
  async () => (await import('./engagement_prompt_card.tsx')).EngagementPromptCard,
);

/**
 * Counts what the viewer enjoys, and shows the resulting prompt above any page. Render it inside `ToastHost`.
 */
export function EngagementPromptHost() {
  const { engagement, engagementPrompts: prompts } = useEngagement();
  const prompt = useNotifier(prompts, (service) => service.prompt);
  useEffect(() => engagement.listen((event) => prompts.recordEngagementEvent(event)), [engagement, prompts]);
  return (
    <EngagementPromptOverlay
      prompt={
        prompt && {
          id: `toast-${prompt.variant}`,
          card: (
            <EngagementPromptCard
              prompt={prompt}
              onAction={() => prompts.openEngagementCta()}
              onLater={() => prompts.dismissEngagementPrompt('userSkipped')}
            />
          ),
        }
      }
    />
  );
}
