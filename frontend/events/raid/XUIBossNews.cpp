/*
 * Shows a prompt and plays its timeline until that reaches "End" or the player clicks the button.
 * Both ways lead to Stop, which hides the object until the next Play.
 */
#include "frontend/events/raid/XUIBossNews.h"

#include "timeline/TimelineController.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIBossNews::WhenBound()
{
    buttonDismiss->WhenClicked(Bind<&XUIBossNews::Stop>(this));
    timeline->eventCallback.Add(Bind(this, [](XUIBossNews& self, const TimelineEventCallbackData& event) {
        if (event.thread->GetSceneObject().GetName() == "End")
            self.Stop();
        return TimelineEventCallbackData::ReturnType::Continue;
    }));
}

void XUIBossNews::Play(const char* prompt)
{
    uiTextBlockPrompt->SetText(TextManager::Msg(prompt));
    GetSceneObject().SetActive(true);
    // Back to the start, as the last celebration may have been broken off midway.
    timeline->SetLocalTime(0);
}

void XUIBossNews::Stop()
{
    GetSceneObject().SetActive(false);
}

#include "frontend/events/raid/XUIBossNews.described.h"
