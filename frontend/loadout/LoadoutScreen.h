// LoadoutScreen.h: what the screens for perks and for the squad have in common. The player looks at his cards, unlocks, upgrades and buys
// them, and puts them into the slots of a loadout: by a card's button, or by dragging. The server hears of the slots when he leaves.
//
//     class MenuMode_Squad final : public LoadoutScreen
//     {
//     public:
//         MenuMode_Squad() : LoadoutScreen({.cardType = CardStore::SquadCardType, .slotCount = 2, .title = "TX_WEAPON_Button_Squad", ...})
//         {}
//     protected:
//         std::vector<std::string> DoEnumerateAssets() const override { return {"..."}; }
//         XUILoadoutCards::Settings DescribeCards() override { ... }
//     };
//
// Its template has a MenuMode_ElementCollection_LoadoutScreen on its top object.
#pragma once

#include <optional>

#include "flow/menus/MenuMode.h"
#include "frontend/loadout/LoadoutSlots.h"
#include "frontend/loadout/XUILoadoutCards.h"
#include "frontend/rewards/ModalDialog_CardLevelUp.h"
#include "ui/shell/RewardLists.h"

class ExperienceHold;
class XUILoadoutDetails;
class XUILoadoutSlot;
class XUIObjectDragAndDrop;
struct EquippableBaseCardDefinition;

class UIElementCollection_LoadoutScreen final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_LoadoutScreen)

public:
    Ref<UIElement> uiElementActive; ///< has the XUILoadoutSlots, in their order
    Ref<XUILoadoutCards> cards;
    Ref<XUILoadoutDetails> details;            ///< lies over both
    Ref<UIElement> uiElementDragDropFader;     ///< shows while a card is dragged
    Ref<XUIObjectDragAndDrop> cardDragAndDrop; ///< beside a thumbnail, which is what he drags
    Ref<SceneObject> prefabEquipTimeline;      ///< the effect on a slot; its range is "Equipped"
};

/// In the templates of both screens.
class MenuMode_ElementCollection_LoadoutScreen final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_LoadoutScreen)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_LoadoutScreen elements;
};

class LoadoutScreen : public MenuModeWith<UIElementCollection_LoadoutScreen>
{
public:
    struct Kind {
        std::string_view cardType;             ///< CardStore::PerkCardType or SquadCardType
        int slotCount;                         ///< as many as the template has
        const char* title;                     ///< the key of a text
        const char* spentOn;                   ///< "perkUpgrade", for analytics
        std::vector<std::string_view> lessons; ///< the steps that are over once a card is equipped
    };

    /// What he can do with a card when he looks at it, as a caption for a button: "Upgrade". Empty without a card.
    static std::string GetOptionText_View(const SharedCard& card);

    /// For which he equips cards here. Empty if he only looks at them: then there are no slots.
    const std::string& GetMissionType() const { return slots.GetMissionType(); }
    const LoadoutSlots& GetSlots() const { return slots; }

    /// In the details. Without a card nothing happens. One that he can't have yet is only shown in full size.
    void ViewCard(const SharedCard& card);
    void CloseDetails();
    /// Scrolls to it.
    void FocusOnCard(const MetaID& id, XUIGroupedCardList::FocusOptions options = {})
    {
        elements.cards->GetCards().FocusOnCard(id, options);
    }
    /// The first that he could put into a slot, for lessons. Null if there is none.
    SharedCard FindCardToEquip() const;
    /// Of its thumbnail. Null while that isn't in view.
    UIElement* GetEquipButton(const MetaID& id) const;
    /// Into the slot for which he has come, and he goes back; or into the only open one; or he is asked for one. If it's for other
    /// missions, he is told so.
    void EquipCard(const SharedCard& card);

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    Task<> ProcessExit_Async() override;

protected:
    explicit LoadoutScreen(const Kind& kind) : kind(kind), slots(kind.cardType, kind.slotCount) {}

    // ---- What differs

    /// Asked once, when the screen begins.
    virtual XUILoadoutCards::Settings DescribeCards() = 0;
    /// For this type of missions: the names of all groups.
    virtual std::vector<std::string> GetGroupOrder() const { return {}; }
    /// Lines that tell for which missions the card is, and what is still missing until then. Empty if it's for these.
    virtual std::vector<std::string> GetHint(const EquippableBaseCardDefinition& /*base*/) const { return {}; }

private:
    /// The player may drag it, or has just touched it for long.
    struct HeldCard {
        SharedCard card;
        Vector2 start; ///< of the finger, in parts of the screen
        bool canMove;  ///< into a slot
    };

    void ShowSlots();
    /// -1 if the card is in none, or in a closed one, where it counts for nothing.
    int FindOpenSlot(const MetaID& id) const;
    /// All that goes by the player's cards.
    void Refresh();

    void OnClickCard(const SharedCard& card, const std::string& friendlyID);
    XUILoadoutCards::Button ChooseButton(const MetaCard& card) const;
    /// Whether these missions are those that the card is for.
    bool IsOfUse(const MetaCard& card) const;

    void HoldCard(const SharedCard& card, bool isInSlot);
    void UpdateHeldCard();
    void StartDrag(const SharedCard& card);
    void EndDrag();

    /// Whether that has changed anything.
    bool PutIntoSlot(const SharedCard& card, int slot);
    /// As PutIntoSlot, but the player sees and hears it.
    void Equip(const SharedCard& card, int slot);
    void AskForSlot(const SharedCard& card);
    void StopAsking();
    void OnChooseSlot(int slot);

    void OnClickUpgrade();
    void OnClickPurchase(const std::string& itemID);
    Task<> Upgrade(SharedCard card);
    static Task<> Celebrate(ModalDialog_CardLevelUp::Payload upgrade, RewardTable rewards, std::shared_ptr<ExperienceHold> hold);
    Task<> Purchase(SharedCard card, std::string itemID);

    void GoBack();
    Task<> Leave();

    const Kind kind;
    LoadoutSlots slots;
    std::vector<Ref<XUILoadoutSlot>> slotWidgets; ///< in their order
    int wantedSlot = -1;                          ///< for which he has come; -1 for none
    std::int32_t cardsVersion = -1;               ///< these two: of what it shows
    std::int64_t vipVersion = -1;

    std::optional<HeldCard> heldCard;
    Ref<SceneObject> equipEffect; ///< the last one, while it's there
    SharedCard cardToEquip;       ///< while he is asked for a slot; else null
    std::vector<Ref<UIElement>> allowedBefore;

    TaskHandle request;     ///< an upgrade or a purchase
    TaskHandle celebration; ///< shows him what came. Only then his numbers grow
    TaskHandle leaving;
};
