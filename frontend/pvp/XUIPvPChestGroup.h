// XUIPvPChestGroup.h: the player's chests, of which it shows one: that which he can open, or the next one to come. A touch opens it, or
// leads to the dialog that unlocks it. sample/templates/pvp/ChestGroup.json is what it looks like.
#pragma once

#include "frontend/pvp/PvPChests.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;

class XUIPvPChestGroup final : public Widget
{
    REFLECTED_OBJECT(XUIPvPChestGroup)

public:
    /// Of chests in these slots it shows the first, since they are new, unless another one can be opened.
    void Populate(const std::vector<std::int64_t>& newChestSlots = {});
    /// The chest that it shows. Null if the player has none.
    const PvPChest* GetActiveChest() const;
    /// For lessons. Null without a chest.
    UIElement* GetActiveButton() const;
    bool AvailableToCollect() const { return IsInState(PvPChest::State::Unlocked); }
    bool AvailableToUnlock() const { return IsInState(PvPChest::State::Locked); }
    bool HasChest() const { return GetActiveChest() != nullptr; }

    Ref<UITextBlock> uiTextBlockTimer;
    Ref<UITextBlock> uiTextBlockCount;
    Ref<UIImage> uiImageChest;
    Ref<XUIButtonHelper> buttonAction;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    bool IsInState(PvPChest::State state) const;
    void ShowActiveChest();
    void ShowTimer();
    void OnClickAction();
    Task<> Act(PvPChest chest);

    std::vector<PvPChest> chests;
    MetaID activeID;                ///< not valid for none
    std::int32_t cardsVersion = -1; ///< for which they were looked up
    std::int64_t shownSecond = -1;
    TaskHandle action;
};
