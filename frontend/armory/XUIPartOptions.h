// XUIPartOptions.h: what the chosen part gives its weapon, and how the player gets its next level.
#pragma once

#include "engine/Callback.h"
#include "frontend/armory/WeaponPartStats.h"
#include "server/ServerTime.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUICountdown;
class XUIPurchaseButton;
class XUIWeaponPartProgressBars;

/// While the next level is delivered, it can be finished at once, for a price that falls. At the last level there is nothing to show.
class XUIPartOptions final : public Widget
{
    REFLECTED_OBJECT(XUIPartOptions)

public:
    /// A part that was just made good enough says so. There may be another one that isn't yet.
    void Show(const WeaponPartStats& stats, bool showRequiredMet, bool hasNextPart);
    void Hide();

    TRANSIENT Callback<void(bool immediate)> onUpgrade;
    TRANSIENT Callback<void()> onFinishNow;
    TRANSIENT Callback<void()> onNextUpgrade;
    TRANSIENT Callback<void()> onClose;

    // In the colour of what the mission says of it
    std::vector<Ref<UIBorder>> uiElementsColoured;
    std::vector<Ref<UIBorder>> uiElementsColoured2;

    Ref<UIImage> uiImagePart;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<XUIWeaponPartProgressBars> progressBars;
    Ref<UITextBlock> uiTextBlockValueCurrent;
    Ref<UIImage> uiImageValueArrow;
    Ref<UITextBlock> uiTextBlockValueNext;
    Ref<UITextBlock> uiTextBlockValueMax;
    Ref<UITextBlock> uiTextBlockValueCriteria;
    Ref<UIElement> uiElementValueRange; ///< around the four before it, while a level can be bought

    Ref<UIElement> uiElementRequired; ///< around the next two
    Ref<UIBorder> uiBorderRequired;
    Ref<UITextBlock> uiTextBlockRequired;
    std::vector<Ref<UIImage>> uiImageRequired;

    // The next level for its price, and beside it what costs hard currency: that level at once, or the end of its delivery.
    Ref<UITextBlock> uiTextBlockPurchaseATag;
    Ref<XUIPurchaseButton> buttonPurchaseA;
    Ref<UITextBlock> uiTextBlockPurchaseBTag;
    Ref<XUICountdown> uiTextBlockPurchaseBTime;
    Ref<XUIPurchaseButton> buttonPurchaseB;

    Ref<XUIButtonHelper> buttonNextUpgrade;
    Ref<XUIButtonHelper> buttonClose;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void ShowValues(const WeaponPartStats& stats) const;
    void ShowDemand(const WeaponPartStats& stats, bool showRequiredMet) const;
    void ShowDelivery(ServerTime end);
    void ShowPurchase(const WeaponPartStats& stats) const;
    /// Hides the button if it isn't sold.
    static void ShowPrice(XUIPurchaseButton& button, const std::string& cost);
    void OnPurchaseB();

    std::optional<ServerTime> deliveryEnd; ///< nothing while none is under way
    std::int64_t finishPrice = -1;         ///< that is shown
};
