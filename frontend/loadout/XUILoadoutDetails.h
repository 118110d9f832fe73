// XUILoadoutDetails.h: a perk or a squad member in full: stars, progress, numbers, and how he unlocks, upgrades or buys it.
//
// What a perk or a member looks like, a derived widget shows: XUISelectedPerk, XUISelectedSquad.
#pragma once

#include "engine/Callback.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

class UIElement;
class UITextBlock;
class XUIFullScreenCard;
class XUIPanelCardProgress;
class XUIPanelCardStars;
class XUIPanelPurchaseCardPack;
class XUIPurchaseButton;
struct CardProgress;
struct EquippableBaseCardDefinition;

class XUILoadoutDetails : public Widget
{
    REFLECTED_OBJECT(XUILoadoutDetails)

public:
    struct Handlers {
        Callback<void()> onUpgrade; ///< or unlock
        Callback<void(const std::string& purchaseID)> onPurchase;
    };
    /// To be called once.
    void Connect(Handlers newHandlers);

    /// Opens it. The card may be one that the player doesn't have. What can't be shown changes nothing, and returns false.
    bool Show(const SharedCard& newCard, int slot);
    /// The same card, which has changed, or is in another slot. Its progress grows before his eyes if it's animated.
    void Refresh(const SharedCard& newCard, int slot, bool isAnimated);
    /// Also when the player leaves. Nothing is loaded any more, and the strip is as it was.
    void Hide();
    bool IsShown() const { return card != nullptr; }
    /// Null while it's closed.
    const SharedCard& GetCard() const { return card; }

    Ref<UITextBlock> uiTextBlockDescription;
    Ref<UITextBlock> uiTextBlockLevelPrompt;
    Ref<XUIPanelCardStars> stars;
    Ref<XUIPanelCardProgress> progress;
    Ref<XUIPanelGearPerkStatSlider> statSlider;
    Ref<XUIPurchaseButton> buttonUpgrade;
    Ref<UIElement> uiElementBuy; ///< if it's for sale: the next four
    Ref<XUIFullScreenCard> fullScreenCardBuy;
    Ref<UITextBlock> uiTextBlockBuyAdditionalInfo;
    Ref<UITextBlock> uiTextBlockBuyCount;
    Ref<XUIPurchaseButton> buttonBuy;
    Ref<UIElement> uiElementGacha; ///< packs that bring it

protected:
    /// The picture or the figure, when it opens. What is still loading belongs to the card before.
    virtual void ShowFace(const EquippableBaseCardDefinition& /*base*/) {}
    /// In words, as the player has it: a step of the card's chain, in that slot of a loadout, or in none if it's -1.
    virtual std::string Describe(const EquippableBaseCardDefinition& /*step*/, int /*slot*/) const { return {}; }
    /// It closes.
    virtual void HideFace() {}
    /// With each fill.
    virtual void FillMore(const CardProgress& /*state*/) {}
    /// Which rows it has. All that isn't about the state of the card can be changed.
    virtual void ChooseStats(XUIPanelGearPerkStatSlider::Setup& /*setup*/) const {}

private:
    void LetGo() override;
    void Fill(int slot, bool isAnimated);
    void ShowPack(const std::string& packID, const std::string& name);
    /// More copies are offered only while they bring something.
    void ShowOffer(const EquippableBaseCardDefinition& step, bool isOwned);

    Handlers handlers;
    SharedCard card;
    std::string purchaseID; ///< empty for none
    Ref<XUIPanelPurchaseCardPack> packPanel;
    MenuOverlay_TopStrip::Hold strip;
};
