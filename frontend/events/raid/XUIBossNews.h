// XUIBossNews.h: celebrates over the whole screen that a raid boss was found, has fallen or has escaped.
#pragma once

#include "ui/framework/lookup/Widget.h"

class UITextBlock;
class TimelineController;
class XUIButtonHelper;

class XUIBossNews final : public Widget
{
    REFLECTED_OBJECT(XUIBossNews)

public:
    /// Until it ends, or the player touches it. The key of a text.
    void Play(const char* prompt);
    void Stop();

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<XUIButtonHelper> buttonDismiss;
    Ref<TimelineController> timeline; ///< its thread "End" ends it

protected:
    void WhenBound() override;
};
