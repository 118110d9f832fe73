// ModalDialog_RegionCardUnlocks.h: the perks that can be had from a region on. Those that the player lacks are grey.
//
//     ModalDialog_RegionCardUnlocks::Show(1);
#pragma once

#include "player/CardStore.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"

class UIScrollViewer;
class UIStackPanel;

class ModalDialog_RegionCardUnlocks final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_RegionCardUnlocks)

public:
    struct RegionCards {
        SharedCards ownedCards;
        std::vector<std::string> lockedFIDs; ///< of those that the player doesn't have

        bool IsEmpty() const { return ownedCards.empty() && lockedFIDs.empty(); }
    };
    /// Regions count from 0.
    static RegionCards GetRegionLockedCards(std::int32_t regionIndex);
    /// Nothing happens if there is nothing to list.
    static void Show(std::int32_t regionIndex);

    struct Payload {
        std::int32_t regionIndex = 0;
        RegionCards cards;
    };

    Ref<UIScrollViewer> uiScrollViewerCards;
    Ref<UIStackPanel> uiStackPanelCards;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    static void OnCardCreated(const XUIGroupedCardListBase::UIActionPayload& created);

    XUIGroupedCardList cardGrid;
};
