// ModalDialog_RaidBossDiscover.h: tells where a boss of an event is found, and how likely, and leads there.
#pragma once

#include "frontend/events/EventItem.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class ModalDialog_RaidBossDiscover final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_RaidBossDiscover)

public:
    /// Where there is a chance, in per cent; 0 where there is none.
    struct Payload {
        float arena = 0;
        float campaign = 0;
        float pvp = 0;
    };
    using Answer = std::string; ///< the link to where he wants to go; empty for none
    /// Ends when he has chosen. If there is only one such place, he goes there at once.
    static Task<> Show(LiveEvent event, std::string bossCode);

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UIElement> uiElementArena;
    Ref<UITextBlock> uiTextBlockArenaChance;
    Ref<XUIButtonHelper> buttonPlayArena;
    Ref<UIElement> uiElementCampaign;
    Ref<UITextBlock> uiTextBlockCampaignChance;
    Ref<XUIButtonHelper> buttonPlayCampaign;
    Ref<UIElement> uiElementPVP;
    Ref<UITextBlock> uiTextBlockPVPChance;
    Ref<XUIButtonHelper> buttonPlayPVP;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void Choose(const char* link);
};
