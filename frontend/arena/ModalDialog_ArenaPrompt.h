// ModalDialog_ArenaPrompt.h: the player lacks cash. He gets some in the shop, or wins it in the arena.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class ModalDialog_ArenaPrompt final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_ArenaPrompt)

public:
    struct Payload {
        std::string title = {}; ///< both may be keys of texts
        std::string prompt = {};
        Callback<void(ModalDialog_ArenaPrompt& dialog)> onUpdate = {}; ///< before it's shown, and in each frame
        bool allowRichTextPrompt = true;
    };
    static constexpr bool isSingle = true;

    /// For what he wanted the cash. Null if it can't be shown.
    static ModalDialog_ArenaPrompt* ShowArenaPrompt(std::string_view missionType);
    /// At once, and he is led nowhere.
    static void ForceRemove();

    void SetPrompt(const std::string& text);

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<XUIButtonHelper> buttonShop;
    Ref<XUIButtonHelper> buttonArena;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { Choose("cancelled", {}); }

private:
    /// The outcome is for analytics.
    void Choose(const char* outcome, Callback<void()> way);

    Callback<void()> chosen; ///< where he goes when it's gone
};
