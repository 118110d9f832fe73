// ModalDialog_GachaChoosePrizes.h: the player turns over what he has got, place by place, and then sees it as any reward.
//
//     co_await ModalDialog_GachaChoosePrizes::Present({.id = "packSupply", .rewards = *rewards});
#pragma once

#include "cards/FriendlyIDData.h"
#include "ui/shell/RewardLists.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIButton;
class UIGrid;
class XUIFullScreenCard;
struct CardRewards;

/// He has it all already. Which place he touches only decides where the next card shows.
class ModalDialog_GachaChoosePrizes final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_GachaChoosePrizes)

public:
    struct Payload {
        std::string id; ///< of the purchase item that was opened; may be empty
        RewardTable rewards;
        Callback<void()> onVisible = {};
        Callback<void(Callback<void()> onCovered)> onCollect = {}; ///< filled in by Present
    };
    using Answer = bool; ///< whether he has collected them
    /// Ends when he has seen all.
    static Task<> Present(Payload payload);

    Ref<UIGrid> gridPositioner; ///< the places are in its columns 0, 2 and 4
    Ref<UITextBlock> textBlockUnlock;
    Ref<UITextBlock> textBlockInfo; ///< how many tokens the next pack takes
    Ref<SceneObject> cardPrefab;    ///< has an XUIFullScreenCard
    Ref<XUIButtonHelper> buttonCollect;
    std::vector<Ref<UIButton>> buttonPlaces; ///< each with an "Image" for the back of a card, and a "Positioner: Card"

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

    void EachFrame() override;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    void OnShowComplete() override;

private:
    /// Of the tokens that open such packs. Nothing if it takes none.
    std::optional<std::int64_t> CountMissingTokens() const;
    void OnClickPlace(std::size_t index);
    void Reveal(std::size_t index);
    void PlaceCards(float height) const;
    void Collect();

    std::vector<std::string> rewards;                    ///< still face down
    std::vector<std::optional<FriendlyIDData>> revealed; ///< by places; empty for one without a card
    std::vector<bool> isTouched;                         ///< by places
    std::vector<Ref<XUIFullScreenCard>> cards;           ///< that lie there
};
