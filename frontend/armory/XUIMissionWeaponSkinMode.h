// XUIMissionWeaponSkinMode.h: the panel of the armoury in which the player buys skins, and dresses the weapon in view. At his rifles he
// also chooses the bullets of the loadout for which he has come.
#pragma once

#include "frontend/armory/XUIArmoryPanel.h"
#include "frontend/store/offers/OfferItemData.h"
#include "player/CardStore.h"
#include "ui/widgets/cards/XUIGroupedCardListBase.h"

class UIElement;
class UITextBlock;
class UIViewport3D;
class WeaponSkinCardGrid;
class XUIButtonHelper;
class XUILoadoutMode_Global;
class XUIPurchaseButton;
class XUISalesInfoStat;
class XUIWeaponHeader;

/// The chosen skin floats over its place in the list as a large card.
class XUIMissionWeaponSkinMode final : public XUIArmoryPanel
{
    REFLECTED_OBJECT(XUIMissionWeaponSkinMode)

public:
    /// All that there are, if the server allows any.
    static std::vector<std::string> GetAvailableSkinIDs();
    /// Fills the button that opens the panel, and what is around it. They are hidden for weapons whose skins he doesn't get to see.
    static void PopulateModeButton(const WeaponCardDefinition* weapon, UIElement& uiModeRoot, XUIButtonHelper& buttonView,
                                   UITextBlock& uiTextBlockTag);

    bool IsFor(const ArmoryView& view) const override { return view.panel == ArmoryPanel::Skins; }
    /// Each time it begins with the weapon's own skin.
    void Show(bool show) override;
    void Fill(const ArmoryView& view) override;
    void WhenLoaded(WeaponInstance& weapon) override;
    void CleanUp() override;

    /// Or bullets, by their friendly id. Empty for no skin.
    void SelectSkin(const std::string& skinID);

    Ref<XUIWeaponHeader> header;
    Ref<XUISalesInfoStat> statWeaponPoints;
    Ref<UITextBlock> uiTextBlockStatHeader;
    Ref<WeaponSkinCardGrid> cardGrid;
    Ref<UITextBlock> uiTextBlockOptionTag;
    Ref<XUIButtonHelper> buttonOptionEquip;
    Ref<XUIPurchaseButton> buttonOptionPurchase;
    Ref<SceneObject> goLargeCard; ///< its camera, with the card below it
    Ref<UIViewport3D> uiViewport3DCard;
    Ref<XUILoadoutMode_Global> globalUI;

    void EachFrameLate() override;

protected:
    void WhenBound() override;

private:
    using Payload = XUIGroupedCardListBase::UIActionPayload;
    using SharedItem = XUIGroupedCardListBase::SharedItem;

    static void DecorateCard(const Payload& payload);
    void MarkEquipped(const Payload& payload) const;
    void OnClickCard(const Payload& payload);
    /// On the weapon, or if it's bullets, in the loadout.
    bool IsEquipped(std::string_view skinID) const;
    /// The weapon shows the chosen one, or its own while bullets are chosen.
    std::string GetSkinInView() const;

    void ShowHeader() const;
    void ShowOptions();
    void ShowEquipButton(bool isOn, bool canChange) const;
    void ShowPrice(const std::string& itemID, bool isSoldOut);
    /// The chosen one gets more room.
    void ArrangeCards();
    bool PlaceLargeCard();

    void OnClickEquip();
    static Task<> Equip(std::string weaponID, std::string skinID);
    static Task<> EquipBullets(std::string missionType, std::string bulletsID);
    void OnClickPurchase();
    Task<> FindOffer(std::string itemID);
    Task<> Purchase(std::string skinID, std::string itemID, std::string offerID);

    std::string weaponID; ///< that is being dressed. Empty while the panel isn't there
    std::string selectedSkinID;
    SharedItem selectedCardItem;        ///< null for none
    bool isNewBadgeDue = false;         ///< it is looked at as soon as its card is in view
    std::string purchaseID;             ///< of the chosen skin, if it's for sale
    std::string hint;                   ///< else the key of the reason
    float defaultCardColumnWidth = -1;  ///< in layout units; below 0 until there is a card
    std::int32_t cardsVersion = -1;     ///< of what the list shows
    std::optional<OfferItemData> offer; ///< by which a skin is sold that has no price of its own
    std::string askedFor;               ///< its purchase, once it was asked for
    bool isAnswered = false;            ///< by the server
    TaskHandle request;
};
