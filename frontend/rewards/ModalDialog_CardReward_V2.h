// ModalDialog_CardReward_V2.h: packs open one after the other, and the player turns their cards over. ShowRewards opens it.
#pragma once

#include "cards/CardLayoutPackSetup.h"
#include "frontend/rewards/CardItems.h"
#include "timeline/TimelineCallbacks.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class Camera;
class CardPack;
class RewardRays;
class TimelineController;
class UIButton;
class XUIButtonHelper;
class XUICardRewardDetails;
class XUIFullScreenCard;
class XUIPurchaseButton;

class ModalDialog_CardReward_V2 final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_CardReward_V2)

public:
    struct Payload {
        CardLayoutPackSetup packSetup;
        std::vector<std::vector<CardItem>> packs; ///< none of them empty
        std::string additionalText;
        std::string bragText;       ///< as in CardRewards
        std::string advertZone;     ///< likewise; its advert is offered at the end
        Callback<void()> onVisible; ///< when it covers everything
        /// When the player has seen all and it begins to go, for what follows. With the new cards that adverts have brought.
        Callback<void(const SharedCards& moreNewCards)> onAllTurned;
    };
    using Answer = bool; ///< whether he has turned all cards over

    /// So many are on the table at once. Larger packs open several times.
    static constexpr std::size_t cardsShownPerSequence = 6;

    static bool IsActive() { return FindOpen<ModalDialog_CardReward_V2>() != nullptr; }
    /// As if the player had touched it: the pack is open at once, or the next card turns, or the next pack comes. While an advert is
    /// offered, only its two buttons lead on.
    void ForceNextCard();
    bool IsOffering() const { return phase == Phase::Offer && !payload.advertZone.empty(); }

    Ref<UIButton> uiButtonDismiss;                 ///< all of the screen
    Ref<TimelineController> timelineChestSequence; ///< has the CardPack
    Ref<XUICardRewardDetails> cardDetails;
    Ref<UITextBlock> uiTextBlockAdditionalText;
    Ref<UIElement> uiElementCardRewardHistory; ///< the next three: the offer of an advert
    Ref<UITextBlock> uiTextBlockAdInfo;
    Ref<XUIPurchaseButton> buttonAdAction;
    Ref<XUIButtonHelper> buttonSkipAd;
    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

    void EachFrame() override;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnPreHide() override;
    void OnHideComplete() override;
    /// Who is offered an advert declines it so.
    void OnAndroidBackButton() override { IsOffering() ? SkipAdvert() : ForceNextCard(); }

private:
    enum class Phase : std::uint8_t {
        Starting, ///< the dialog comes
        Opening,  ///< the pack does something
        Cards,    ///< the player turns them over
        Offer     ///< he may watch an advert for more
    };

    CardPack& GetPack() const;
    /// Puts the next cards of the pack on the table, face down.
    void Deal();
    void PlayPack(std::string_view range);
    /// The cards lie on the table, and the player is told what to do with them, unless there is another text.
    void BeginTurning();
    TimelineEventCallbackData::ReturnType OnTimelineEvent(const TimelineEventCallbackData& event);
    /// How many of the pack's cards lie on the table.
    std::size_t GetDealtCount() const { return std::min(cards.size(), cardsShownPerSequence); }
    bool IsTouched(const XUIFullScreenCard& card) const;
    void TurnCard(std::size_t index);
    void ShowTurnedCard();
    void ClearTable();
    /// With the next cards that there are. After the last it offers an advert, or goes.
    void GoOn();
    void OfferAdvert();
    Task<> WatchAdvert();
    void SkipAdvert();
    /// The camera moves until the table is in the middle, or left of the details.
    void MakeRoom(bool forDetails);

    std::vector<Ref<XUIFullScreenCard>> cardWidgets;
    Ref<Camera> sceneCamera;
    Ref<RewardRays> rays; ///< behind the pack, and behind a card that comes alone
    Phase phase = Phase::Starting;
    std::size_t packIndex = 0;
    std::vector<CardItem> cards;            ///< of the pack, as far as they haven't left the table
    std::optional<std::size_t> loadingCard; ///< turns as soon as its picture is there
    float loadingTime = 0;                  ///< seconds
    TaskHandle advert;
    SharedCards moreNewCards;
};
