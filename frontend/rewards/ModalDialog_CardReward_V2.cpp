/*
 * Runs a small state machine over the packs in the payload: the timeline opens a pack, the player
 * turns its cards, and the table is cleared for the next ones. Deal and PlayPack start each round,
 * BeginTurning ends the opening, and ForceNextCard decides what a touch means in the current
 * phase. TurnCard only fills a card; EachFrame turns it once its picture is there. GoOn chooses
 * what follows an empty table, including packs that an advert has added. An empty advertZone means
 * throughout that there is nothing more to offer.
 */
#include "frontend/rewards/ModalDialog_CardReward_V2.h"

#include "core/EnumHelper.h"
#include "core/EventManager.h"
#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/Sound.h"
#include "flow/MissionServices.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/rewards/CardPack.h"
#include "frontend/rewards/RewardRays.h"
#include "frontend/rewards/RewardStage.h"
#include "frontend/rewards/XUICardRewardDetails.h"
#include "frontend/store/AdManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/input/InputManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// Ranges of the pack's timeline. At its thread "FlipCards" the cards lie on the table.
constexpr std::string_view openRange = "ChestReward:Range";
constexpr std::string_view fastRange = "Reward:Range";
constexpr std::string_view dealtRange = "FlipCards:Range";

constexpr float faceDown = 180; ///< degrees about the vertical

void PlaySting(CardRarity rarity)
{
    constexpr std::array<std::string_view, 5> stings{"Music/Sting_Card_Common", "Music/Sting_Card_Rare", "Music/Sting_Card_Epic",
                                                     "Music/Sting_Card_Legendary", "Music/Sting_Card_Mythical"};
    // Stings start at the rarity with value 1. A rarity of 0 wraps round to a huge index here, so
    // the check below rejects it as it does one above 5, and nothing is played.
    const auto index = static_cast<std::size_t>(rarity) - 1;
    if (index < stings.size())
        Sound::Play(stings[index]);
}

void Turn(const XUIFullScreenCard& card, float angle)
{
    card.GetRotateObject().GetTransform().SetLocalRotation(Quaternion::Euler({0, angle, 0}));
}
const HookFiller areShown(MissionServices::areCardRewardsShown, &ModalDialog_CardReward_V2::IsActive);

} // namespace

// ---- Coming and going

CardPack& ModalDialog_CardReward_V2::GetPack() const
{
    return timelineChestSequence->GetSceneObject().RequireComponent<CardPack>();
}

void ModalDialog_CardReward_V2::WhenBound()
{
    SceneObject& scene = timelineChestSequence->GetSceneObject();
    scene.SetActive(false);
    sceneCamera = scene.GetComponentInChildren<Camera>(true);
    rays = scene.GetComponentInChildren<RewardRays>(true);
    // cardWidgets keeps the order of CardPack::cards, and TurnCard uses the same index for the
    // item and its widget.
    for (const Ref<SceneObject>& card : GetPack().cards)
        cardWidgets.emplace_back(card->GetComponentInChildren<XUIFullScreenCard>(true));
    timelineChestSequence->eventCallback.Add(Bind<&ModalDialog_CardReward_V2::OnTimelineEvent>(this));
    uiButtonDismiss->onReleaseEvent.Add(Bind(this, [](ModalDialog_CardReward_V2& self, UIControl&) { self.ForceNextCard(); }));
    // A second click while an advert runs would start another routine and replace the handle that
    // the other checks rely on.
    buttonAdAction->onClick = Bind(this, [](ModalDialog_CardReward_V2& self) {
        if (!self.IsBusy() && !self.advert.IsRunning())
            self.advert = self.StartRoutine(self.WatchAdvert());
    });
    buttonSkipAd->WhenClicked(Bind<&ModalDialog_CardReward_V2::SkipAdvert>(this));
}

void ModalDialog_CardReward_V2::Populate()
{
    // The fast track turns card 0 by itself, which makes sense only if there is exactly one card
    // in all. The size is tested first, so front() isn't called on an empty list.
    payload.packSetup.fastTrackEnabled &= payload.packs.size() == 1 && payload.packs.front().size() == 1;
    uiTextBlockAdditionalText->SetText(payload.additionalText);
    const AdManager& adverts = *AdManager::Instance();
    // With no advert to show, or just after a refusal, the zone is cleared here, and GoOn then
    // ends the dialog without an offer.
    if (!adverts.GetHasItem(AdManager::FindZone(payload.advertZone)) || adverts.HasJustRefused())
        payload.advertZone.clear();
    cardDetails->Hide();
    GetPack().SetLook(payload.packSetup);
}

void ModalDialog_CardReward_V2::OnShowStart()
{
    RewardStage::Add(timelineChestSequence->GetSceneObject());
}

void ModalDialog_CardReward_V2::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    timelineChestSequence->GetSceneObject().SetActive(true);
    HideWorld(RewardStage::hiddenLayers);
    Sound::Play("Music/Crate");
    // This needs at least one pack, and Deal needs at least one card in it.
    cards = payload.packs.front();
    Deal();
    PlayPack(payload.packSetup.fastTrackEnabled ? fastRange : openRange);
    // The callback is taken out of the payload before it runs, so it can't run a second time.
    if (const Callback<void()> action = std::exchange(payload.onVisible, {}))
        action();
}

void ModalDialog_CardReward_V2::OnPreHide()
{
    ModalDialogPrefabBase::OnPreHide();
    EventManager::BroadcastEvent("CardRewardSequencePreHide");
}

void ModalDialog_CardReward_V2::OnHideComplete()
{
    Sound::Stop("Hud/Card_Reward_Crate");
    Sound::Stop("Music/Crate");
    cardDetails->CleanUp();
    for (const Ref<XUIFullScreenCard>& card : cardWidgets)
        card->CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

// ---- Packs

void ModalDialog_CardReward_V2::Deal()
{
    // A card that still waits for its picture must be forgotten, or ShowTurnedCard would turn it
    // over on the new table. Running tweens are cancelled before the cards are laid face down, as
    // their next step would overwrite the angle.
    loadingCard.reset();
    for (const Ref<XUIFullScreenCard>& card : cardWidgets) {
        Tween::Cancel(card->GetSceneObject());
        Turn(*card, faceDown);
    }
    cardDetails->Hide();
    uiElementCardRewardHistory->SetVisibility(UIElement::VisibilityType::Collapsed);
    // MakeRoom reads the phase to find where the camera goes, so this comes first.
    phase = Phase::Opening;
    MakeRoom(false);
    if (rays)
        rays->Show(RewardRays::warm);
    uiTextBlockAdditionalText->SetText(payload.additionalText);
    // The timeline is put back to its start, and applied at once, before Layout shows the cards.
    // CardPositionAnimation fixes its way when it is enabled and would otherwise start from where
    // the last round left things.
    timelineChestSequence->SetLocalTime(0);
    timelineChestSequence->DoUpdate();
    GetPack().Layout(GetDealtCount());
    // The sting follows the first card that is dealt, not the rarest one.
    PlaySting(cards.front().rarity);
}

void ModalDialog_CardReward_V2::PlayPack(std::string_view range)
{
    phase = Phase::Opening;
    Sound::Play("Hud/Card_Reward_Crate");
    timelineChestSequence->PlayRange(range, true);
}

TimelineEventCallbackData::ReturnType ModalDialog_CardReward_V2::OnTimelineEvent(const TimelineEventCallbackData& event)
{
    if (event.eventType == TimelineEvent::EventTypes::OnEnable && event.thread->GetSceneObject().GetName() == "FlipCards") {
        // If the player has cut the opening short, BeginTurning has already run and the phase is
        // Cards, so it isn't repeated when the timeline gets here. On the fast track the card
        // still turns, and TurnCard ignores it if that has happened before.
        if (phase == Phase::Opening)
            BeginTurning();
        if (payload.packSetup.fastTrackEnabled && !cards.empty())
            TurnCard(0);
    }
    return TimelineEventCallbackData::ReturnType::Continue;
}

void ModalDialog_CardReward_V2::BeginTurning()
{
    // Set before MakeRoom, which then centres the cards instead of moving the pack aside.
    phase = Phase::Cards;
    if (rays)
        rays->Hide();
    MakeRoom(false);
    if (payload.additionalText.empty() && !payload.packSetup.fastTrackEnabled)
        uiTextBlockAdditionalText->SetText(TextManager::Msg("TX_DIALOG_CardReward_Turn"));
}

void ModalDialog_CardReward_V2::ForceNextCard()
{
    if (IsBusy() || phase == Phase::Starting || phase == Phase::Offer || UIHelper::IsWaitingForServer())
        return;
    if (phase == Phase::Opening) {
        // BeginTurning goes first, so that the event from the range played next finds the phase
        // changed.
        BeginTurning();
        timelineChestSequence->PlayRange(dealtRange, true);
        return;
    }
    // One card at a time: touches are ignored while the last one waits for its picture, which
    // ShowTurnedCard limits to about three seconds.
    if (loadingCard)
        return;
    std::optional<std::size_t> next; // The one that is touched, or else the first.
    // The first unturned card is the fallback, and a later one replaces it only if it is touched.
    // With card 0 turned and cards 1 and 2 not, a touch on 2 picks 1 and then 2, while a touch
    // beside the cards leaves 1.
    for (std::size_t i = 0; i < GetDealtCount(); ++i)
        if (!cards[i].turned && (!next || IsTouched(*cardWidgets[i])))
            next = i;
    if (next)
        TurnCard(*next);
    else
        ClearTable();
}

void ModalDialog_CardReward_V2::ClearTable()
{
    Sound::Play("Hud/Select");
    // Only the cards on the table go. A pack of 8 loses 6 here, and GoOn deals the other 2.
    cards.erase(cards.begin(), cards.begin() + static_cast<std::ptrdiff_t>(GetDealtCount()));
    GoOn();
}

void ModalDialog_CardReward_V2::GoOn()
{
    // packIndex stays on the last pack when there is no next one. So if one pack was opened and an
    // advert appends another, 0 + 1 < 2 holds on the next call and the new one is taken.
    if (cards.empty() && packIndex + 1 < payload.packs.size())
        cards = payload.packs[++packIndex];
    if (!cards.empty()) {
        Deal();
        PlayPack(openRange);
    } else if (!payload.advertZone.empty()) {
        OfferAdvert();
    } else {
        answer = true;
        // The callback gets the new cards before the dialog begins to hide.
        if (payload.onAllTurned)
            payload.onAllTurned(moreNewCards);
        HideI();
    }
}

void ModalDialog_CardReward_V2::MakeRoom(bool forDetails)
{
    constexpr float packAside = -0.95f; // In metres. One or two cards lie nearer to the camera, and less far aside.
    constexpr float duration = 0.25f;
    if (!sceneCamera)
        return;
    // Two tweens on the camera would pull x to different places, so the one before is stopped, and
    // the new one starts from where the camera is now.
    Tween::Cancel(sceneCamera->GetSceneObject());
    Tween::Start<float>(sceneCamera->GetSceneObject(), {.from = sceneCamera->GetTransform().GetLocalPosition().x,
                                                        .to = forDetails              ? 0
                                                              : phase == Phase::Cards ? GetPack().GetMiddle()
                                                                                      : packAside,
                                                        .duration = duration,
                                                        .ease = Ease::OutCubic,
                                                        .time = TweenTime::Real,
                                                        .step = Bind(sceneCamera.Get(), [](Camera& camera, float x) {
                                                            // The position is read again at each step and only x
                                                            // replaced, so movement in y and z from elsewhere is
                                                            // kept.
                                                            Vector3 place = camera.GetTransform().GetLocalPosition();
                                                            place.x = x;
                                                            camera.GetTransform().SetLocalPosition(place);
                                                        })});
}

// ---- An advert for more

void ModalDialog_CardReward_V2::OfferAdvert()
{
    phase = Phase::Offer;
    cardDetails->Hide();
    uiTextBlockAdditionalText->SetText("");
    const std::string key = fmt::format("TX_DIALOG_CardReward_AdPrompt_{}", EnumHelper::EnumName(AdManager::FindZone(payload.advertZone)));
    // A text with the ending "_Alt" takes precedence over the plain one wherever it exists.
    uiTextBlockAdInfo->SetText(TextManager::Msg(TextManager::GetHasMessage(key + "_Alt") ? key + "_Alt" : key));
    buttonAdAction->ShowText(TextManager::Msg("TX_DIALOG_CardReward_AdAction"), XUIPurchaseButton::viewAd);
    uiElementCardRewardHistory->SetVisibility(UIElement::VisibilityType::Visible);
}

/// If he gets nothing he has been told why, and the offer stays.
Task<> ModalDialog_CardReward_V2::WatchAdvert()
{
    using enum AdManager::Zone;
    const AdManager::Zone zone = AdManager::FindZone(payload.advertZone);
    const std::optional<RewardTable> rewards =
        co_await AdManager::Instance()->Play(zone, &buttonAdAction->GetSceneObject().RequireComponent<UIElement>());
    // Neither phase nor zone has changed yet, so both buttons work again.
    if (!rewards)
        co_return;
    CardItemGroups more = BuildCardItems(InOneChest(*rewards), payload.packSetup.mergeDuplicates);
    // Other zones keep their name, so the offer returns once the new packs are empty. If nothing
    // came, clearing it makes GoOn below end the dialog instead of offering the same again.
    if (more.packs.empty() || zone == PvPChestExtra || zone == SupplyChestExtra) // These come once.
        payload.advertZone.clear();
    // The fast track was meant for a single card; these packs are turned by hand.
    payload.packSetup.fastTrackEnabled = false;
    std::ranges::move(more.packs, std::back_inserter(payload.packs));
    std::ranges::move(more.newCards, std::back_inserter(moreNewCards));
    GoOn();
}

void ModalDialog_CardReward_V2::SkipAdvert()
{
    if (IsBusy() || advert.IsRunning())
        return;
    AdManager::Instance()->NoteRefusal();
    // Must be empty before GoOn, which would otherwise make the same offer again.
    payload.advertZone.clear();
    GoOn();
}

// ---- Cards

/// It has an object at each corner.
bool ModalDialog_CardReward_V2::IsTouched(const XUIFullScreenCard& card) const
{
    // Without a camera or a corner no card counts as touched, and ForceNextCard falls back to the
    // first unturned one.
    if (!sceneCamera)
        return false;
    const Vector2 touch = Zub::InputManager::TouchPosition(0);
    std::vector<float> xs;
    std::vector<float> ys;
    for (const char* name : {"Datum 1", "Datum 2", "Datum 3", "Datum 4"}) {
        const SceneObject* corner = Helper::FindInChildren(&card, name);
        if (!corner)
            return false;
        const Vector3 point = sceneCamera->WorldToScreen(corner->GetTransform().GetPosition());
        xs.push_back(point.x);
        ys.push_back(point.y);
    }
    // The touch is compared with the upright box round the four projected corners, so a tilted
    // card counts as slightly larger than it looks. With corners at x 100, 220, 110 and 210, any x
    // from 100 to 220 fits, edges included.
    const auto [left, right] = std::ranges::minmax(xs);
    const auto [bottom, top] = std::ranges::minmax(ys);
    return left <= touch.x && touch.x <= right && bottom <= touch.y && touch.y <= top;
}

void ModalDialog_CardReward_V2::TurnCard(std::size_t index)
{
    CardItem& item = cards[index];
    // Marked at once, before the picture is there, so a second call for the same card does nothing
    // and the next touch goes to another one.
    if (std::exchange(item.turned, true))
        return;
    uiTextBlockAdditionalText->SetText(payload.additionalText);
    XUIFullScreenCard& widget = *cardWidgets[index];
    const CardLook look = CardLook::Of(item.card);
    widget.Populate(look, XUIFullScreenCard::Usage::Reward);
    // Only weapons get the sequence of their own rarity; every other kind plays the common one.
    if (look.definition)
        widget.PlayRaritySequence(look.kind == CardLook::Kind::Weapon ? look.rarity : CardRarity::Common);
    if (look.HasProgress())
        widget.ShowNumberAndType("", TextManager::Msg("TX_MINICARD_Count", {{"<VALUE>", FormatNumber(item.GetAmount())}}), "");
    cardDetails->Show(item, payload.bragText);
    MakeRoom(true);
    // The rays take the card's colour only if it is alone on the table, since several cards could
    // differ in rarity.
    if (rays && GetDealtCount() == 1)
        rays->Show(GetRarityColour(look.rarity));
    Sound::Play("Hud/Card_Reward");
    // From here EachFrame takes over, and the card stays face down until ShowTurnedCard lets it
    // turn.
    loadingCard = index;
    loadingTime = 0;
}

/// With its picture, or without one that doesn't come.
void ModalDialog_CardReward_V2::ShowTurnedCard()
{
    constexpr float patience = 3; ///< seconds
    constexpr float duration = 0.2f;

    // Real time is counted, so waiting for the picture also ends while the game stands still.
    loadingTime += Time::unscaledDelta;
    XUIFullScreenCard& card = *cardWidgets[*loadingCard];
    if (card.IsLoading() && loadingTime < patience)
        return;
    // Cleared before the tween starts, so this runs once for each card and the next touch is
    // accepted while the card still turns.
    loadingCard.reset();
    Tween::Start<float>(card.GetSceneObject(), {.from = faceDown,
                                                .duration = duration,
                                                .ease = Ease::OutQuad,
                                                .time = TweenTime::Real,
                                                .step = Bind(&card, [](XUIFullScreenCard& self, float angle) { Turn(self, angle); })});
    // Only the cards on the table count here, not those of a large pack that are still to be
    // dealt.
    if (payload.additionalText.empty() && std::ranges::all_of(cards | std::views::take(GetDealtCount()), &CardItem::turned))
        uiTextBlockAdditionalText->SetText(TextManager::Msg("TX_DIALOG_CardReward_GoOn"));
}

void ModalDialog_CardReward_V2::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    if (loadingCard)
        ShowTurnedCard();
}

#include "frontend/rewards/ModalDialog_CardReward_V2.described.h"
