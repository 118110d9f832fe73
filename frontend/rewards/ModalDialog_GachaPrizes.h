// ModalDialog_GachaPrizes.h: what a pack can bring, before the player buys it, grouped by kind and stars.
//
//     ModalDialog_GachaPrizes::ShowPacks({.packs = {"Supply"}, .highestRegion = 2});
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"

class UIBorder;
class UIScrollViewer;
class UIStackPanel;

class ModalDialog_GachaPrizes final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_GachaPrizes)

public:
    /// What a line says of how likely they are. Below a flat chance stand those of all rarities, as the server tells them.
    enum class Chance : std::int32_t { Unknown = 0, Event = 1, Flat = 2 };

    struct Packs {
        std::vector<std::string> packs; ///< the names of GachaManager
        std::int64_t highestRegion = 0; ///< that the player has opened, counted from 0
        std::vector<std::string> exclusiveItems = {};
        Chance chance = Chance::Unknown;
    };
    /// Nothing happens if there is nothing to list.
    static void ShowPacks(const Packs& packs);
    /// These friendly ids. The list is empty if the server doesn't want players to know them.
    static void ShowItems(const std::vector<std::string>& itemIDs);

    struct Payload {
        std::vector<std::string> prizes; ///< friendly ids, perhaps with amounts
        std::vector<std::string> exclusiveItemIDs = {};
        Chance chance = Chance::Unknown;
        std::string pack = {}; ///< whose chances are shown
    };

    Ref<UITextBlock> uiTextBlockInfo;
    Ref<UIElement> uiElementChances;
    std::vector<Ref<UIBorder>> uiBorderShares;         ///< parts of one bar, for rarities from common to mythical
    std::vector<Ref<UIElement>> uiElementRarities;     ///< what each colour means
    std::vector<Ref<UIBorder>> uiBorderRarities;       ///< its colour
    std::vector<Ref<UITextBlock>> uiTextBlockRarities; ///< its name and chance
    Ref<UIScrollViewer> uiScrollViewerCards;
    Ref<UIStackPanel> uiStackPanelCards;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowInfo(const char* key) const;
    Task<> ShowChances();
    void ShowCards();
    void OnCardCreated(const XUIGroupedCardListBase::UIActionPayload& created) const;

    XUIGroupedCardList cardGrid;
};
