/*
 * Presents new cards one after another, each as a card face or as a model that can be turned, and
 * lets the player equip weapons and bullet skins. Present filters the cards and opens the dialog;
 * PresentCard resets the shared stage and picks the view for the current card, and ShowNextCard
 * moves on or ends. For a further copy of a weapon a small state machine runs, in which Queue
 * names the next state, EachFrame enters it when its delay is over, and UseTouch lets taps hurry
 * it. Taps reach the next card only when that sequence is done.
 */
#include "frontend/rewards/ModalDialog_NewItem.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffDefinition.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedSkins.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/GameResourceHolder.h"
#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/rewards/RewardRays.h"
#include "frontend/rewards/RewardStage.h"
#include "frontend/rewards/StagePlace.h"
#include "frontend/rewards/XUIPanelWeaponDuplicate.h"
#include "missions/play/MissionWeapon.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/WeaponLocators.h"

using VisibilityType = UIElement::VisibilityType;
using Place = UIElement::VerticalAlignmentType;

namespace
{

constexpr float hiddenPanelOffset = 220; ///< layout units below its place
constexpr Color premiumColour = detail::Rgb(0xF7CF88);
constexpr Color usualColour = detail::Rgb(0xCECECE);

VisibilityType ShownIf(bool isShown)
{
    return isShown ? VisibilityType::Visible : VisibilityType::Collapsed;
}

bool CanBePresented(const SharedCard& card)
{
    using Kind = CardLook::Kind;
    constexpr std::array kinds{Kind::Perk, Kind::Squad, Kind::Weapon, Kind::BulletSkin, Kind::WeaponSkin};
    return card && std::ranges::find(kinds, CardLook::Of(card).kind) != kinds.end();
}

/// How many further copies of the weapon the player had before the last rewards came.
std::int64_t GetLevelBefore(const MetaCard& weapon)
{
    const SharedCards& before = ProfileManager::Instance()->OldCards();
    const auto old = std::ranges::find_if(before, [&](const SharedCard& card) { return card->fID == weapon.fID; });
    // Falls back to one less than now if the old cards don't have it or show no smaller value, so
    // there is always a step to animate. Old 3 and now 5 give 3; old 5 and now 5 give 4.
    return old != before.end() && (*old)->value < weapon.value ? (*old)->value : weapon.value - 1;
}

/// Plays it from the beginning. Those that are off show nothing.
void Rewind(TimelineController& timeline, bool isOn)
{
    timeline.SetLocalTime(0);
    timeline.GetSceneObject().SetActive(isOn);
}

} // namespace

Task<bool> ModalDialog_NewItem::Present(Payload payload)
{
    // Kinds without a view here are dropped first, so the rest of the dialog can rely on a list
    // that isn't empty and on cards that aren't null.
    std::erase_if(payload.cardList, [](const SharedCard& card) { return !CanBePresented(card); });
    if (payload.cardList.empty()) {
        // With nothing to show, the caller still gets the callbacks it would have had from the
        // dialog, in the same order, so whatever waits for them goes on.
        if (payload.onVisible)
            payload.onVisible();
        if (payload.blockClose && payload.onAllSeen)
            payload.onAllSeen();
        co_return true;
    }
    if (payload.missionType.empty())
        payload.missionType = GetCurrentMissionWeaponType().missionType;
    co_return co_await Await<ModalDialog_NewItem>(&UIPrefabContainer::prefabDialogNewItem, std::move(payload),
                                                  {.fader = DialogBasePayload::FaderType::None, .ignoreBackgroundClick = true});
}

void ModalDialog_NewItem::ForceRemove()
{
    if (auto* dialog = FindOpen<ModalDialog_NewItem>())
        dialog->ForceRemoveI();
}

// ---- Coming and going

void ModalDialog_NewItem::WhenBound()
{
    buttonAction->WhenClicked(Bind<&ModalDialog_NewItem::OnClickAction>(this));
    uiButtonDismiss->onReleaseEvent.Add(Bind(this, [](ModalDialog_NewItem& self, UIControl&) { self.OnDismiss(); }));
    weaponDuplicateProgressUI->starBarUI->uiButtonBar->SetVisibility(VisibilityType::Collapsed); // Touches go on there, too.
    const Transform& camera = uiViewportCamera->GetTransform();
    // Remembers the camera as the prefab has it. Models move this same camera, and ShowCardFace
    // needs the original pose back.
    cardPose = {.position = camera.GetLocalPosition(), .rotation = camera.GetLocalRotation(), .fieldOfView = uiViewportCamera->fieldOfView};
}

void ModalDialog_NewItem::Populate()
{
    weaponDuplicateProgressUI->SetVisibleDataKey("NewItem_WeaponDuplicate");
    visibleCardIndex = 0;
}

void ModalDialog_NewItem::OnShowStart()
{
    RewardStage::Add(*goStage);
    HideWorld(RewardStage::hiddenLayers);
    PresentCard();
}

void ModalDialog_NewItem::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    // Taken out of the payload before it's called, so it can't run a second time.
    if (const Callback<void()> action = std::exchange(payload.onVisible, {}))
        action();
}

void ModalDialog_NewItem::OnHideComplete()
{
    Clear();
    ModalDialogPrefabBase::OnHideComplete();
}

void ModalDialog_NewItem::Clear()
{
    // Runs before each card and once more after hiding, so it must cope with parts that have never
    // been started. Whatever a card leaves running has to be ended here, or it would reach into
    // the next one.
    cardModel.Clear();
    orbit.reset();
    isModelDue = false;
    if (vfxPrefabInstance)
        World::Destroy(vfxPrefabInstance);
    // The popup is up only in this state, so the state has to be looked at before it's reset
    // below.
    if (weaponDuplicateAnimState == AnimState::ShowNewReward)
        XUIPanelWeaponDuplicate::HideRewardPopup();
    weaponDuplicateAnimState = AnimState::Disabled;
    nextWeaponDuplicateAnimState.reset();
    if (cardUI)
        cardUI->CleanUp();
    if (weaponDuplicateProgressUI) {
        // A slide still under way would otherwise go on moving the panel, and its end would queue
        // IncreaseBar for a card that may not be a weapon.
        Tween::Cancel(weaponDuplicateProgressUI->GetSceneObject());
        weaponDuplicateProgressUI->CleanUp();
    }
}

void ModalDialog_NewItem::ShowNextCard()
{
    if (IsBusy() || answer)
        return;
    // With three cards, index 1 leads on to 2, and at index 2 the test 3 < 3 fails, so the
    // presentation ends.
    if (visibleCardIndex + 1 < payload.cardList.size()) {
        ++visibleCardIndex;
        PresentCard();
        return;
    }
    // Doubles as the mark that all cards have been seen. Further taps stop at the test above, so
    // onAllSeen is called once even though a dialog with blockClose stays open.
    answer = true;
    if (!payload.blockClose) {
        HideI();
        return;
    }
    buttonAction->DisableButton();
    if (payload.onAllSeen)
        payload.onAllSeen();
}

// ---- A card

void ModalDialog_NewItem::PresentCard()
{
    // Everything that one kind of card may have changed goes back to neutral first, since the
    // views below set only what they need themselves.
    Clear();
    HideAction();
    weaponDuplicateProgressUI->Hide();
    uiBorderWeaponLevel->SetVisibility(VisibilityType::Collapsed);
    for (UIElement* part : {uiElementWeaponRarityNonPremium.Get(), uiElementWeaponRarityPremium.Get()})
        SafeUI::SetVisibility(part, VisibilityType::Collapsed);
    uiImageWeaponRarity->SetVisibility(VisibilityType::Collapsed);
    uiTextBlockWeaponRarity->SetText("");
    uiTextBlockInfoFooter->SetFontColour(usualColour);
    Rewind(*mainTimelineController, true);
    Rewind(*upgradeTimelineController, true);
    // Stays off until a boost is collected; EnterCollect then swaps it with the upgrade timeline.
    Rewind(*boostUnlockTimelineController, false);

    const CardLook look = CardLook::Of(GetCard());
    using enum CardLook::Kind;
    if (auto* rays = uiViewportCamera->GetSceneObject().GetComponentInChildren<RewardRays>(true))
        rays->Show(look.kind == Weapon ? RewardRays::warm : GetRarityColour(look.rarity));
    if (look.kind == Weapon)
        ShowWeapon();
    else if (look.kind == BulletSkin)
        ShowBulletSkin();
    else
        ShowCardFace({.title = TextManager::Msg("TX_DIALOG_NewItem_Title_Card"),
                      .header = TextManager::Msg(look.kind == Perk    ? "TX_FULLSCREENCARD_Type_Perk"
                                                 : look.kind == Squad ? "TX_FULLSCREENCARD_Type_Squad"
                                                                      : "TX_FULLSCREENCARD_Type_WeaponSkin"),
                      .footer = look.name});
}

void ModalDialog_NewItem::ShowTexts(const Texts& texts, Place place) const
{
    uiTextBlockTitle->SetText(texts.title);
    uiTextBlockInfoHeader->SetText(texts.header);
    uiTextBlockInfoFooter->SetText(texts.footer);
    uiElementInfo->SetVerticalAlignment(place);
}

void ModalDialog_NewItem::ShowCardFace(const Texts& texts)
{
    ShowTexts(texts, Place::Bottom);
    Transform& camera = uiViewportCamera->GetTransform();
    // An earlier weapon or bullet may have left the camera in the orbit's pose, which wouldn't fit
    // the flat card.
    camera.SetLocalPosition(cardPose.position);
    camera.SetLocalRotation(cardPose.rotation);
    uiViewportCamera->fieldOfView = cardPose.fieldOfView;
    cardUI->Populate(GetCard(), XUIFullScreenCard::Usage::Reward);
    cardUI->SetActive(true);
}

void ModalDialog_NewItem::ShowWeapon()
{
    const MetaCard& card = *GetCard();
    const auto* definition = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card.fID);
    // Decides the whole course: a further copy has its texts at the top and runs the level
    // sequence, while a first one has them at the bottom and can be equipped at once.
    const bool isCopy = GetShowWeaponLevel(card);
    const bool isPremium = definition && definition->GetIsPremiumWeapon();
    const std::string kind = definition ? (isPremium ? "TX_WeaponTypePremium_" : "TX_WeaponType_") + definition->weaponType : "";
    ShowTexts({.title = TextManager::Msg(isCopy ? "TX_DIALOG_NewItem_Title_WeaponLevelUp" : "TX_DIALOG_NewItem_Title_Weapon"),
               .header = GetResolvedWeaponNameText(card.fID),
               .footer = definition ? TextManager::Msg(kind) : ""},
              isCopy ? Place::Top : Place::Bottom);
    const std::string region = GetResolvedWeaponRegionText(card.fID);
    uiTextBlockWeaponRarity->SetText(region);
    uiTextBlockInfoFooter->SetFontColour(isPremium ? premiumColour : usualColour);
    uiElementWeaponRarityPremium->SetVisibility(ShownIf(isPremium && !region.empty()));
    uiElementWeaponRarityNonPremium->SetVisibility(ShownIf(!isPremium && !region.empty()));
    cardUI->SetActive(false);
    // Set before the loading starts, because the callback clears it. In the other order a callback
    // that came at once would leave it set, and the level sequence would never begin.
    isModelDue = true;
    cardModel.Show(CardModel::Kind::Weapon, card.fID, Bind<&ModalDialog_NewItem::OnWeaponLoaded>(this));
    if (isCopy)
        StartWeaponDuplicate();
    else
        OfferToEquip();
}

void ModalDialog_NewItem::ShowBulletSkin()
{
    const MetaCard& card = *GetCard();
    const auto* skin = CardDefinitionManager::CardDefinition<BulletSkinCardDefinition>(card.fID);
    const bool isPremium = skin && GetIsPremiumBulletSkin(*skin);
    ShowTexts(
        {.title = TextManager::Msg(card.fID == "bltskinFerrin" ? "TX_DIALOG_NewItem_Title_Ferrin" : "TX_DIALOG_NewItem_Title_BulletSkin"),
         .header = CardLook::Of(GetCard()).name,
         .footer = TextManager::Msg(isPremium ? "TX_BulletSkinTypePremium" : "TX_BulletSkinType")},
        Place::Bottom);
    uiImageWeaponRarity->SetVertexColour(isPremium ? UIPalette::cBk : UIPalette::cW);
    uiImageWeaponRarity->SetVisibility(VisibilityType::Visible);
    cardUI->SetActive(false);
    isModelDue = true;
    cardModel.Show(CardModel::Kind::BulletSkin, card.fID,
                   Bind(this, [](ModalDialog_NewItem& self, SceneObject* model, SceneObject*) { self.OnBulletLoaded(model); }));
    // Skins have no copies to count, so the offer doesn't wait for the model.
    OfferToEquip();
}

// ---- Its model

void ModalDialog_NewItem::OnWeaponLoaded(SceneObject* model, SceneObject* second)
{
    // Cleared even when no model came, so that the level sequence isn't held up by it.
    isModelDue = false;
    if (!model)
        return;
    PlaceWeapon(*model, second, transform3DModelPositioner->GetTransform());
    for (SceneObject* each : {model, second})
        if (each)
            RewardStage::Add(*each);
    StartViewer(*model);
    if (second) { // It hangs below the first one, and would be hidden by the counter.
        // These changes have to follow StartViewer, which resets the view and creates the orbit.
        // They show from the next UpdateViewer on.
        modelView.distance *= 1.4f;
        orbit->aside.y -= 0.07f;
    }
}

void ModalDialog_NewItem::OnBulletLoaded(SceneObject* model)
{
    isModelDue = false;
    if (!model)
        return;
    Transform& transform = model->GetTransform();
    // The model takes the positioner as its parent and then a neutral local pose, so the
    // positioner alone decides where it stands and how large it is.
    transform.SetParent(&transform3DModelPositioner->GetTransform(), false);
    transform.SetLocalPosition({});
    transform.SetLocalRotation(Quaternion::identity);
    transform.SetLocalScale(Vector3::one);
    RewardStage::Add(*model);
    StartViewer(*model);
    orbit->canEnlarge = false;
    orbit->comeBack = 4; // It turns by itself.
}

void ModalDialog_NewItem::StartViewer(const SceneObject& model)
{
    const Transform& stage = goStage->GetTransform();
    const Vector3 pivot = transform3DModelPositioner->GetTransform().GetPosition();
    // Kept in the stage's own space and turned back into world space in UpdateViewer, so the pivot
    // follows if the stage moves.
    modelView = {.pivot = stage.InverseTransformPoint(pivot)};
    // The model's own camera locator gives distance and direction. Without one, the defaults of
    // the view stay.
    for (const auto* locator : model.GetComponentsInChildren<WeaponViewLocator>(true))
        if (locator->GetName() == "Camera_body") {
            modelView.distance = Distance(pivot, locator->GetTransform().GetPosition());
            modelView.direction = locator->GetTransform().GetRotation();
            break;
        }
    // The orbit works on the same control that takes the tap for the next card, which is why
    // OnDismiss has to tell drags from taps.
    orbit.emplace(*uiButtonDismiss);
    orbit->aside = {offsetRight, offsetUp};
    UpdateViewer();
}

void ModalDialog_NewItem::UpdateViewer()
{
    constexpr float usualShape = 16.f / 9; ///< of a screen. Narrower ones show the model smaller, or it would be cut off

    ModelOrbit::View view = modelView;
    view.pivot = goStage->GetTransform().TransformPoint(modelView.pivot);
    // Applied to a copy, so it doesn't build up from frame to frame. A 1024 by 768 screen gives
    // 16/9 * 768/1024 = 1.33 and moves the camera a third further away; screens wider than 16:9
    // stay at 1.
    view.distance *= std::max(usualShape * static_cast<float>(Screen::height) / static_cast<float>(Screen::width), 1.f);
    orbit->SetView(view, ModelOrbit::Pace::AtOnce);
    orbit->Update();
    orbit->Place(*uiViewportCamera);
}

void ModalDialog_NewItem::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    if (orbit)
        UpdateViewer();
    if (!IsBusy() && !isModelDue) // A further copy counts, too, if its model doesn't come.
        UpdateWeaponDuplicate();
}

// ---- What the player does

void ModalDialog_NewItem::OnDismiss()
{
    constexpr float longestTap = 0.02f; ///< in parts of the screen

    // UseTouch comes last because it has effects: it moves the level sequence on and reports the
    // tap as spent. It mustn't run while the dialog is busy or the server is awaited.
    if (UIHelper::IsWaitingForServer() || IsBusy() || UseTouch())
        return;
    // Card faces have no orbit, so there any release counts as a tap. With a model, a longer drag
    // has turned it and shouldn't skip the card.
    if (!orbit || orbit->GetDragLength() < longestTap)
        ShowNextCard();
}

void ModalDialog_NewItem::OnClickAction()
{
    // The same button serves for collecting a boost and for equipping. During the level sequence
    // UseTouch takes the click, and what gets past it means equipping.
    if (IsBusy() || answer || UseTouch())
        return;
    // Disabled until Equip has its answer, so one click can't start it twice. It's enabled again
    // only if equipping failed.
    buttonAction->DisableButton();
    StartRoutine(Equip());
}

void ModalDialog_NewItem::ShowAction(const std::string& text, XUIAudioHelper::SFX sound, const std::string& tag, Layers layer,
                                     int zIndex) const
{
    buttonAction->SetText(text);
    buttonAction->SetClickSFX(sound);
    buttonAction->EnableButton();
    buttonAction->SetActive(true);
    uiTextBlockActionTag->SetText(tag);
    uiElementActionTag->SetVisibility(ShownIf(!tag.empty()));
    // The layer is set on each showing because the uses differ: collecting lies on the
    // confirmation overlay with the popup, equipping on the dialog's own layer.
    Helper::SetLayer(uiElementAction->GetSceneObject(), layer, true);
    uiElementAction->SetZIndex(zIndex);
}

void ModalDialog_NewItem::HideAction() const
{
    uiElementActionTag->SetVisibility(VisibilityType::Collapsed);
    buttonAction->SetActive(false);
}

void ModalDialog_NewItem::OfferToEquip() const
{
    const std::string& id = GetCard()->fID;
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id);
    // A weapon already in its slot for this mission type isn't offered. Cards without a weapon
    // definition, which here are bullet skins, are offered without that test.
    if (payload.showEquipButton && (!weapon || GetEquippedLocalWeaponByType(payload.missionType, weapon->weaponType) != id))
        ShowAction(TextManager::Msg("TX_WeaponPurchase_Equip"), XUIAudioHelper::SFX::Equip, "", GetLayer(), 1);
}

Task<> ModalDialog_NewItem::Equip()
{
    // The card and mission type are held as copies, since the visible card can change during the
    // waits below.
    const SharedCard card = GetCard();
    const std::string missionType = payload.missionType;
    bool isEquipped = false;
    {
        const UIHelper::ServerWaitScope wait;
        if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card->fID)) {
            const std::string weaponType = weapon->weaponType;
            EquipWeaponLocal(missionType, weaponType, card->fID);
            co_await CommitLocalEquippedWeaponsToProfile_Async();
            // Success is read back from the profile after the commit, not assumed from the local
            // change.
            isEquipped = GetEquippedProfileWeaponByType(missionType, weaponType, false) == card->fID;
        } else {
            isEquipped = co_await EquipBulletSkinCardAsync(missionType, card->fID);
        }
    }
    // The button may by now belong to another card, whose state mustn't be overwritten.
    if (card != GetCard())
        co_return; // He has gone on.
    if (isEquipped)
        buttonAction->SetText(TextManager::Msg("TX_WeaponPurchase_Equipped"));
    else
        buttonAction->EnableButton();
}

// ---- A further copy of a weapon

void ModalDialog_NewItem::StartWeaponDuplicate()
{
    const SharedCard card = GetCard();
    const std::int64_t before = GetLevelBefore(*card);
    const WeaponLevelBuff& buff = *XUIPanelWeaponDuplicate::FindBuff(*card);
    newBoosts.clear();
    // Collects the thresholds above the old level and up to the new one. From 3 to 6 with
    // thresholds 3, 5 and 10, just 5 is new. Levels without a matching buff value are ignored.
    for (std::size_t i = 0; i < std::min(buff.weaponLevels.size(), buff.buffValues.size()); ++i)
        if (before < buff.weaponLevels[i] && buff.weaponLevels[i] <= card->value)
            newBoosts.push_back(buff.weaponLevels[i]);
    uiTextBlockWeaponLevel->SetText("+" + FormatNumber(before));
    uiBorderWeaponLevel->SetVisibility(VisibilityType::Visible);
    timelineControllerWeaponLevel->PlayRange("Default", true);
    weaponDuplicateProgressUI->Show(card, {.level = before});
    // The panel is filled with the old level and put below its place, from where the first state
    // slides it up. That state is only queued, so it waits until the dialog has opened and the
    // model's loading has ended.
    weaponDuplicateProgressUI->GetUI().SetOffset({0, hiddenPanelOffset});
    Queue(AnimState::SlideUpPanel);
}

void ModalDialog_NewItem::Queue(AnimState state, float delay)
{
    // There is room for one state: a later call replaces what was queued before, together with its
    // delay.
    nextWeaponDuplicateAnimState = state;
    nextWeaponDuplicateAnimStateDelay = delay;
}

void ModalDialog_NewItem::UpdateWeaponDuplicate()
{
    if (!nextWeaponDuplicateAnimState)
        return;
    // Counts in unscaled time, so a slowed or paused game doesn't hold it up.
    nextWeaponDuplicateAnimStateDelay -= Time::unscaledDelta;
    // The slot is emptied before Enter runs, because Enter may queue the following state. Emptying
    // it afterwards would lose that one.
    if (nextWeaponDuplicateAnimStateDelay <= 0)
        Enter(*std::exchange(nextWeaponDuplicateAnimState, {}));
}

void ModalDialog_NewItem::Enter(AnimState state)
{
    weaponDuplicateAnimState = state;
    XUIPanelWeaponDuplicate& panel = *weaponDuplicateProgressUI;
    // The order is SlideUpPanel, IncreaseBar, ShowNewLevel, then ShowNewReward and CollectReward
    // once for each new boost, and Finished. The first two go on when their animation reports its
    // end, the others queue their successor themselves or wait for the player.
    switch (state) {
    case AnimState::SlideUpPanel:
        Tween::Start<float>(panel.GetSceneObject(),
                            {.from = hiddenPanelOffset,
                             .duration = 0.5f,
                             .ease = Ease::OutCubic,
                             .time = TweenTime::Real,
                             .step = Bind(&panel, [](XUIPanelWeaponDuplicate& self, float y) { self.GetUI().SetOffset({0, y}); }),
                             .done = Bind(this, [](ModalDialog_NewItem& self) { self.Queue(AnimState::IncreaseBar); })});
        break;
    case AnimState::IncreaseBar:
        // Opens the page on which the old level lies, so the bar starts counting from where the
        // player knew it.
        panel.Show(GetCard(), {.rewardsPage = panel.GetRewardPage(GetLevelBefore(*GetCard())),
                               .asNew = false,
                               .showTexts = false,
                               .onBarCounted = Bind(this, [](ModalDialog_NewItem& self) { self.Queue(AnimState::ShowNewLevel); })});
        break;
    case AnimState::ShowNewLevel:
        EnterNewLevel();
        break;
    case AnimState::ShowNewReward:
        // Queues nothing: the sequence rests here until the popup, the button or a tap calls
        // UseTouch. It's entered only while newBoosts has an entry, so front() is valid.
        panel.ShowRewardPopup(newBoosts.front(), true, Bind(this, [](ModalDialog_NewItem& self) { self.UseTouch(); }));
        ShowAction(TextManager::Msg("TX_GENERIC_COLLECT"), XUIAudioHelper::SFX::Select, TextManager::Msg("TX_DIALOG_NewItem_BoostUnlocked"),
                   Layers::ZubUI_ConfirmationOverlay, 20);
        break;
    case AnimState::CollectReward:
        EnterCollect();
        break;
    case AnimState::Finished:
        OfferToEquip();
        // Back to Disabled with nothing queued, which makes UseTouch return false: from now on
        // taps lead to the next card and the button equips.
        weaponDuplicateAnimState = AnimState::Disabled;
        break;
    case AnimState::Disabled:
        break;
    }
}

void ModalDialog_NewItem::EnterNewLevel()
{
    const MetaCard& card = *GetCard();
    uiTextBlockWeaponLevel->SetText("+" + FormatNumber(card.value));
    timelineControllerWeaponLevel->PlayRange("Animate", true);
    weaponDuplicateProgressUI->ShowTexts(card, card.value, false, newBoosts.empty());
    weaponDuplicateProgressUI->AnimateLevelTextToCurrent(card);
    // Without a new boost the reward states are left out. Otherwise the level stays in view for a
    // second before the popup covers it.
    if (newBoosts.empty())
        Queue(AnimState::Finished);
    else
        Queue(AnimState::ShowNewReward, 1);
}

void ModalDialog_NewItem::EnterCollect()
{
    // Closing the popup also yields the place it had, from which the reward text then sets out
    // towards the panel.
    const Rect place = XUIPanelWeaponDuplicate::HideRewardPopup();
    HideAction();
    const MetaCard& card = *GetCard();
    weaponDuplicateProgressUI->AnimateRewardText(card, newBoosts.front(), place);
    // Removed only after its text has been started. With boosts 5 and 10, the first pass takes 5
    // and queues ShowNewReward for 10, and the second empties the list and queues Finished.
    newBoosts.erase(newBoosts.begin());
    Rewind(*upgradeTimelineController, false);
    Rewind(*boostUnlockTimelineController, true);

    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card.fID);
    std::string effect = weapon ? weapon->weaponType : "";
    // The prefab names have a capital after the common part, so a type "sniper" asks for
    // "PF_UI_FlamingbackgroundSniper". The cast matters because toupper is undefined for negative
    // values.
    if (!effect.empty())
        effect.front() = char(std::toupper(static_cast<unsigned char>(effect.front())));
    const auto* resources = GameResourceHolder::NullableInstance();
    const SceneObject* original = resources ? resources->GetReferencedVFXPrefab("PF_UI_Flamingbackground" + effect) : nullptr;
    // One background serves all boosts of a card; Clear removes it before the next card. Without
    // the resources or the prefab the sequence goes on without it.
    if (original && !vfxPrefabInstance) {
        vfxPrefabInstance = &World::Instantiate(*original, &transform3DModelPositioner->GetTransform());
        RewardStage::Add(*vfxPrefabInstance);
    }
    if (newBoosts.empty())
        Queue(AnimState::Finished);
    else
        Queue(AnimState::ShowNewReward, 1);
}

bool ModalDialog_NewItem::UseTouch()
{
    XUIPanelWeaponDuplicate& panel = *weaponDuplicateProgressUI;
    switch (weaponDuplicateAnimState) {
    case AnimState::Disabled:
        // The sequence may be queued but not begun, as while the model loads. The tap is then
        // swallowed, or it would skip the card before its new level was shown.
        return nextWeaponDuplicateAnimState.has_value();
    case AnimState::SlideUpPanel:
        // A cancelled slide doesn't reach its end, so the panel is put in place and the next state
        // queued here instead.
        Tween::Cancel(panel.GetSceneObject());
        panel.GetUI().SetOffset({});
        Queue(AnimState::IncreaseBar);
        break;
    case AnimState::IncreaseBar:
        // Shows the page again without counting up to it and without a callback, so ShowNewLevel
        // is queued by hand.
        panel.Show(GetCard(), {.rewardsPage = panel.GetRewardPage(GetLevelBefore(*GetCard())), .showTexts = false});
        Queue(AnimState::ShowNewLevel);
        break;
    case AnimState::ShowNewReward:
        // The state changes only when the queued one is entered in a later update, so the button
        // is taken away at once.
        HideAction();
        Queue(AnimState::CollectReward);
        break;
    case AnimState::ShowNewLevel:
    case AnimState::CollectReward:
    case AnimState::Finished:
        // These states have queued their successor already. A tap just cuts its delay short, so
        // it's entered at the next update.
        nextWeaponDuplicateAnimStateDelay = 0;
        break;
    }
    return true;
}

#include "frontend/rewards/ModalDialog_NewItem.described.h"
