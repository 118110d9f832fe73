// ModalDialog_LevelUp.h: the player has the experience for a new level, and takes what it brings.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPurchaseButton;

class ModalDialog_LevelUp final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_LevelUp)

public:
    struct Payload {
    };

    /// Ends when he has seen all that the levels bring, or when it's taken away.
    static Task<> TakeLevels();
    static bool IsShowing() { return FindOpen<ModalDialog_LevelUp>() != nullptr; }

    Ref<UITextBlock> uiTextBlockLevel;
    Ref<UITextBlock> uiTextBlockRewards;
    Ref<XUIButtonHelper> buttonCollect;
    Ref<XUIPurchaseButton> buttonAdvert; ///< there if an advert can double it
    TRANSIENT Payload payload;

    void WhenDestroyed() override { wish.Set(false); }

protected:
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override;

private:
    /// Until he wants what he gets. False if the dialog has gone.
    TaskSource<bool> AwaitWish();
    Task<> Watch();
    void ShowAdvert(bool isOffered);

    TaskSource<bool> wish;
    bool isDoubled = false; ///< he has watched it
    bool canLeave = false;  ///< without the level, since it couldn't be had
};
