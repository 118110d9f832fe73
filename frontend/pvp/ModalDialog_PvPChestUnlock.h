// ModalDialog_PvPChestUnlock.h: the player's chests, one at a time, with all that he can do about one that is locked.
//
//     co_await ModalDialog_PvPChestUnlock::Present(chest.GetID());
#pragma once

#include "frontend/pvp/PvPChests.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIButtonHelper;
class XUIPanelReward3D;
class XUIPurchaseButton;

class ModalDialog_PvPChestUnlock final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PvPChestUnlock)

public:
    struct Payload {
        MetaID chestID; ///< that it begins with
    };
    using Answer = bool; ///< means nothing
    static constexpr bool isSingle = true;
    /// Until he has left it.
    static Task<> Present(MetaID chestID);

    static bool IsOpen();
    /// For lessons. Null if there is none, or if something lies above it.
    static UIElement* GetStartUnlockButton();
    std::string_view GetTutorialState() const override { return "pvpChestUnlock"; }

    Ref<XUIPanelReward3D> chestModel;
    Ref<XUIButtonHelper> buttonChestPrevious;
    Ref<XUIButtonHelper> buttonChestNext;
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<XUIButtonHelper> buttonPositiveAction; ///< what costs nothing
    Ref<XUIPurchaseButton> buttonPurchaseAction;
    Ref<UITextBlock> uiTextBlockPurchaseButtonHint;
    Ref<XUIPurchaseButton> buttonSkipTime; ///< for an advert
    Ref<UITextBlock> uiTextBlockSkipTimeButtonHint;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

    void EachFrame() override;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; } ///< so that rewards hide it
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    const PvPChest* GetActiveChest() const { return index < chests.size() ? &chests[index] : nullptr; }
    bool GetIsOtherChestUnlocking() const;
    /// The chests may be other ones by now. If the first one has gone while he looked at it, it closes.
    void Refresh();
    void GoToNeighbour(int direction);
    void ShowActiveChest();
    void ShowTimes();
    void ShowPrice(std::chrono::seconds time, const char* hint);
    void ShowAdOption(const PvPChest& chest);

    void Do(Task<> newAction);
    Task<> StartUnlocking(MetaID id);
    /// At once, for diamonds.
    Task<> BuyAndOpen(PvPChest chest);
    Task<> Collect(PvPChest chest);
    Task<> SkipTime();

    std::vector<PvPChest> chests;
    std::size_t index = 0;
    std::int32_t cardsVersion = -1;
    std::int64_t shownSecond = -1;
    std::string shownModel; ///< the friendly id of its card
    TaskHandle action;
};
