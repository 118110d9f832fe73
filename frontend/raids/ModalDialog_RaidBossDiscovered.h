// ModalDialog_RaidBossDiscovered.h: the player has found a raid boss, and can fight it now. ShowFoundRaidBoss opens it.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIImage;

class ModalDialog_RaidBossDiscovered final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_RaidBossDiscovered)

public:
    struct Payload {
        std::string name;       ///< in the player's language
        std::string icon;       ///< the path of a material; empty for none
        std::int32_t level = 0; ///< from 0 on
    };
    using Answer = bool; ///< whether he fights it now
    static Task<bool> Ask(Payload payload);

    /// Shows it there, or one who stands for those without a picture.
    static void ShowPortrait(XUIImageLoader& loader, const std::string& icon);

    Ref<UIImage> uiImageBoss;
    Ref<UITextBlock> uiTextBlockBossName;
    Ref<UITextBlock> uiTextBlockBossLevel;
    Ref<XUIButtonHelper> buttonBattleNow;
    Ref<XUIButtonHelper> buttonBattleLater;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void OnBattleNow();

    XUIImageLoader imageLoaderPortrait;
};
