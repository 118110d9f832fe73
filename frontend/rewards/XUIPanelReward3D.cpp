/*
 * Shows one reward at a time, as a 3D model that swings or as a full-size card. Populate and
 * PopulateForOffer both start with Begin, which clears the last reward, and then take one of two
 * ways: ShowCard, or FindModel followed by Load. When the model arrives, OnLoaded places it by its
 * type, aims a camera at it and hands it to EachFrame to be turned. Both viewports stay off until
 * a card or a model turns them on, so a model that fails to load leaves them dark. EachFrameLate
 * holds the stage in its place from the request until CleanUp.
 */
#include "frontend/rewards/XUIPanelReward3D.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/Shader.h"
#include "engine/particles/ParticleSystem.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/XUICardInfoTypeA.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"
#include "frontend/rewards/RewardStage.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/SkeletonMarker.h"
#include "world/weapons/WeaponLocators.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr Vector3 usualCameraPosition{0, 0, -34.74f}; ///< in the stage. Templates and cards are as large as that needs it
// Figures, weapons, bullets and skins are moved to this layer whole. Templates keep the layers
// they come with, as those decide which of the two cameras sees a part.
constexpr Layers modelLayer = Layers::ZubUI_Character;
/// Parts of templates that stand behind the others. Those before them, and cards, are on the layer of a RewardStage.
constexpr Layers backLayer = Layers::Weapon;

void Put(SceneObject& model, const SceneObject& parent)
{
    model.GetTransform().SetParent(&parent.GetTransform(), false);
}

} // namespace

void XUIPanelReward3D::WhenBound()
{
    // Populate alone consults this list. PopulateForOffer shows a card for whatever isn't a
    // weapon, listed or not.
    showAsCardFilter = {std::string(CardStore::CommodityCardType), std::string(CardStore::PerkCardType),
                        std::string(CardStore::SquadCardType)};
    uiViewport3DContentFG->SetRenderShader(Shader::Find("Zub/GUI/Transparent")); // One sees what lies behind it.
    if (buttonReward)
        buttonReward->WhenClicked(Bind<&XUIPanelReward3D::OnClickReward>(this));
    if (fullScreenCardUI) {
        RewardStage::Add(fullScreenCardUI->GetSceneObject());
        fullScreenCardUI->SetActive(false);
    }
    // Besides switching the pictures off, this gives the cameras their usual position and clip
    // planes before anything is placed.
    HideViewports();
}

// Takes effect at the next Populate; what shows now stays as it is. Adding a type twice or
// removing one that isn't there changes nothing.
void XUIPanelReward3D::UpdateShowAsCardFilter(std::string_view cardType, bool showAsCard)
{
    if (cardType.empty())
        return;
    if (showAsCard)
        showAsCardFilter.insert(std::string(cardType));
    else
        showAsCardFilter.erase(std::string(cardType));
}

void XUIPanelReward3D::CleanUp()
{
    // With an empty id, OnClickReward does nothing until another reward is taken.
    rewardID.clear();
    modelType = ModelType::Unknown;
    swinging.clear();
    cardModel.Clear();
    if (weaponEffect)
        World::Destroy(std::exchange(weaponEffect, nullptr));
    // From here on EachFrameLate leaves the stage alone.
    place.reset();
    if (fullScreenCardUI) {
        fullScreenCardUI->CleanUp();
        fullScreenCardUI->SetActive(false);
    }
}

// ---- What it shows

void XUIPanelReward3D::Begin(const std::string& newRewardID, bool forOffer)
{
    // CleanUp has to come before the id is stored, since it empties rewardID. For the same reason
    // newRewardID mustn't be a reference to this object's own rewardID: it would be empty by the
    // time it's copied.
    CleanUp();
    ShowSalesInfo(nullptr, "");
    rewardCardInfoUI->Collapse();
    HideViewports();
    // Offers and cards set no margins of their own, so those of the last model would stay without
    // this.
    SetMargins({});
    rewardID = newRewardID;
    // Has to be set before ShowCard or Load, because the usage of the card, the view of the
    // weapon, its effect and the swing depend on it.
    isForOffer = forOffer;
}

void XUIPanelReward3D::Populate(const std::string& newRewardID)
{
    Begin(newRewardID, false);
    const FriendlyIDData reward(rewardID);
    const CardLook look = CardLook::Of(reward);
    if (!look.definition)
        return;
    // A listed type becomes a card only if the layout has a card to show it in; otherwise it goes
    // on to its model below.
    if (fullScreenCardUI && showAsCardFilter.contains(look.definition->cardType)) {
        ShowCard(reward);
        return;
    }
    const ModelRequest request = FindModel(look);
    // Leaves before the info is shown, so a reward without a kind of model leaves the panel empty.
    // A known kind with an empty id gets further: its info shows, but Load asks for no model.
    if (request.type == ModelType::Unknown)
        return;
    rewardCardInfoUI->Populate(reward);
    rewardCardInfoUI->Show();
    SetMargins(viewportMargins[static_cast<std::size_t>(request.type)].value_or(RectOffset()));
    // The cast relies on FindModel, which gives this type to weapon cards and to no others.
    if (request.type == ModelType::Weapon)
        ShowSalesInfo(static_cast<const WeaponCardDefinition*>(look.definition), "");
    else if (request.type == ModelType::WeaponSkin)
        ShowSalesInfo(nullptr, TextManager::Msg("TX_FULLSCREENCARD_Type_WeaponSkin"));
    Load(request);
}

void XUIPanelReward3D::PopulateForOffer(const std::string& newRewardID)
{
    Begin(newRewardID, true);
    const FriendlyIDData reward(rewardID);
    const CardLook look = CardLook::Of(reward);
    if (look.kind == CardLook::Kind::Weapon)
        Load(FindModel(look));
    else if (look.definition && fullScreenCardUI)
        ShowCard(reward);
}

// Needs a definition, as its id is read before the kind is looked at.
XUIPanelReward3D::ModelRequest XUIPanelReward3D::FindModel(const CardLook& look)
{
    using enum CardLook::Kind;

    const auto* equippable = look.HasProgress() ? static_cast<const EquippableBaseCardDefinition*>(look.definition) : nullptr;
    const auto* base = equippable ? CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(equippable->baseID) : nullptr;
    // The card's own model goes before that of its base card. If the card names none and its base
    // names "X", the result is "X"; if no base is found, it's empty.
    const std::string ownModel = !base ? "" : equippable->cardModel.empty() ? base->cardModel : equippable->cardModel;
    const std::string& id = look.definition->friendlyID;
    switch (look.kind) {
    case Commodity:
        return {ModelType::Commodity, CardModel::Kind::Template, static_cast<const CommodityCardDefinition*>(look.definition)->cardModel};
    case Perk:
        return {ModelType::Perk, CardModel::Kind::Template, ownModel};
    case Squad:
        return {ModelType::Squad, CardModel::Kind::Figure, ownModel};
    case Weapon:
        return {ModelType::Weapon, CardModel::Kind::Weapon, id};
    case BulletSkin:
        return {ModelType::BulletSkin, CardModel::Kind::BulletSkin, id};
    case WeaponSkin:
        return {ModelType::WeaponSkin, CardModel::Kind::WeaponSkin, id};
    case Misc:
        // Such cards borrow the commodity type, and with it the margin and the placing of
        // commodities.
        if (const auto* misc = CardDefinitionManager::CardDefinition<MiscCardDefinition>(id); misc && !misc->cardModel.empty())
            return {ModelType::Commodity, CardModel::Kind::Template, misc->cardModel};
        return {};
    default:
        return {};
    }
}

// Null and an empty text clear the rows and the label, which is how Begin uses it.
void XUIPanelReward3D::ShowSalesInfo(const WeaponCardDefinition* weapon, const std::string& additionalInfo) const
{
    const std::array rows{salesStat1.Get(), salesStat2.Get()};
    const std::vector<std::string> specialties = weapon ? weapon->specialties : std::vector<std::string>();
    // Specialties keep their row and don't move up: with an empty first and a filled second one,
    // the first row collapses and the second shows. Those after the second are left out.
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const bool isShown = i < specialties.size() && !specialties[i].empty();
        if (!rows[i])
            continue;
        if (isShown)
            rows[i]->PopulateSpecialty(specialties[i], weapon, true);
        rows[i]->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isShown ? VisibilityType::Visible
                                                                                      : VisibilityType::Collapsed);
    }
    SafeUI::SetText(uiTextBlockAdditCardInfo, additionalInfo);
    SafeUI::SetVisibility(uiTextBlockAdditCardInfo, additionalInfo.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
}

// Both get the same margin, so that the picture in front stays aligned with the one behind it.
void XUIPanelReward3D::SetMargins(RectOffset margin) const
{
    uiViewport3DContentBG->SetMargin(margin);
    uiViewport3DContentFG->SetMargin(margin);
}

void XUIPanelReward3D::HideViewports() const
{
    for (UIViewport3D* viewport : {uiViewport3DContentBG.Get(), uiViewport3DContentFG.Get()})
        if (viewport)
            viewport->GetSceneObject().SetActive(false);
    for (Camera* camera : {uiCameraContentBG.Get(), uiCameraContentFG.Get()}) {
        if (!camera)
            continue;
        camera->GetSceneObject().SetActive(false);
        // PlaceFigure and PlaceWeapon move and turn the background camera, and PlaceBullet narrows
        // its clip planes too, so the next reward needs these values back. What stands at the
        // origin is then 34.74 away, between the planes at 0.1 and 50.
        camera->GetTransform().SetLocalPosition(usualCameraPosition);
        camera->GetTransform().SetLocalRotation(Quaternion::identity);
        camera->nearClip = 0.1f;
        camera->farClip = 50;
    }
}

void XUIPanelReward3D::Show(UIViewport3D& viewport, Camera& camera, Layers layer)
{
    // The camera sees this one layer, which lets two cameras look at the same template and draw
    // different parts of it.
    camera.cullingMask = DialogCameraHelper::Only({layer});
    camera.GetSceneObject().SetActive(true);
    viewport.GetSceneObject().SetActive(true);
    viewport.SetVisibility(VisibilityType::Visible);
}

// Callers have to check first that fullScreenCardUI is there. The background viewport stays off,
// as the card is drawn in the foreground alone.
void XUIPanelReward3D::ShowCard(const FriendlyIDData& reward)
{
    place.emplace();
    fullScreenCardUI->Populate(reward, isForOffer ? XUIFullScreenCard::Usage::Offer : XUIFullScreenCard::Usage::Unknown);
    fullScreenCardUI->SetActive(true);
    Show(*uiViewport3DContentFG, *uiCameraContentFG, RewardStage::layer);
}

// ---- Models

void XUIPanelReward3D::Load(const ModelRequest& request)
{
    // OnLoaded picks the way to place the model by this, so it has to be set before the model is
    // asked for.
    modelType = request.type;
    if (request.id.empty())
        return;
    place.emplace();
    cardModel.Show(request.kind, request.id, Bind<&XUIPanelReward3D::OnLoaded>(this));
}

// Without a model the viewports stay off, though the place is kept until CleanUp.
void XUIPanelReward3D::OnLoaded(SceneObject* model, SceneObject* second)
{
    if (!model)
        return;
    // The cameras of figures and weapons are aimed by world positions, and the swing starts from
    // world rotations, so the stage has to be settled before either is read.
    EachFrameLate(); // The stage may not be in its place yet.
    switch (modelType) {
    case ModelType::Weapon:
        PlaceWeapon(*model, second);
        break;
    case ModelType::BulletSkin:
        PlaceBullet(*model);
        break;
    case ModelType::WeaponSkin:
        PlaceSkin(*model);
        break;
    case ModelType::Squad:
    case ModelType::Gear:
        PlaceFigure(*model);
        break;
    default:
        PlaceTemplate(*model);
        break;
    }
    placedAt = Time::unscaledTime;
    // The rotations are read after placing, so the swing goes around the final pose.
    for (SceneObject* each : {model, second})
        if (each)
            swinging.push_back({.model = each, .rotation = each->GetTransform().GetRotation()});
}

// The layers of the parts mustn't be overwritten here, as Helper::SetLayer does for other models,
// or the split between the two pictures would be lost. The cameras keep their usual position.
void XUIPanelReward3D::PlaceTemplate(SceneObject& model)
{
    Put(model, *goCardContentGeneric);
    Show(*uiViewport3DContentBG, *uiCameraContentBG, backLayer);
    Show(*uiViewport3DContentFG, *uiCameraContentFG, RewardStage::layer);
}

void XUIPanelReward3D::PlaceFigure(SceneObject& model)
{
    constexpr float distance = 1.3f; ///< from the place that it's marked with, in metres

    Put(model, *goCardContentCharacter);
    Helper::SetLayer(model, modelLayer, true);
    Transform& camera = uiCameraContentBG->GetTransform();
    const auto markers = model.GetComponentsInChildren<SkeletonMarker>(true);
    const auto marker = std::ranges::find(markers, SkeletonMarker::MarkerType::Prefab, &SkeletonMarker::type);
    // The marker's own camera position wins. Without one, the camera goes straight before the
    // marker: if that is 0.1 aside and 1.6 up from the container, the camera gets {0.1, 1.6,
    // -1.3}. Without a marker it stays where HideViewports put it.
    if (marker != markers.end() && (*marker)->cameraPosition) {
        camera.SetPosition((*marker)->cameraPosition->GetPosition());
        camera.SetRotation((*marker)->cameraPosition->GetRotation());
    } else if (marker != markers.end()) {
        const Vector3 shift = (*marker)->GetTransform().GetPosition() - goCardContentCharacter->GetTransform().GetPosition();
        camera.SetLocalPosition({shift.x, shift.y, -distance});
    }
    Show(*uiViewport3DContentBG, *uiCameraContentBG, modelLayer);
}

void XUIPanelReward3D::PlaceWeapon(SceneObject& model, SceneObject* second)
{
    for (SceneObject* each : {&model, second}) {
        if (!each)
            continue;
        Put(*each, *goCardContentWeapon);
        Helper::SetLayer(*each, modelLayer, true);
        each->GetTransform().SetLocalScale(Vector3::one);
    }
    // Has to come before the locators are read, as their world positions follow from the pose of
    // the model.
    model.GetTransform().SetLocalPosition({});
    model.GetTransform().SetLocalRotation(Quaternion::identity);

    const auto locators = model.GetComponentsInChildren<WeaponViewLocator>(true);
    // Offers and cards each have their own view, and "Camera_body" stands in for either. If that
    // is missing too, the camera stays at the weapon's origin.
    auto view = std::ranges::find(locators, isForOffer ? "Camera_reward" : "Camera_card", &WeaponViewLocator::GetName);
    if (view == locators.end())
        view = std::ranges::find(locators, "Camera_body", &WeaponViewLocator::GetName);
    Transform& camera = uiCameraContentBG->GetTransform();
    camera.SetPosition(model.GetTransform().GetPosition());
    if (view != locators.end()) {
        const Transform& locator = (*view)->GetTransform();
        camera.SetPosition(locator.GetPosition() + camBodyOffset);
        // The angles are added one by one: a locator at (0, 90, 0) with an offset of (0, 5, 0)
        // gives (0, 95, 0).
        camera.SetRotation(Quaternion::Euler(locator.GetRotation().GetEuler() + camBodyOffsetRot));
    }
    Show(*uiViewport3DContentBG, *uiCameraContentBG, modelLayer);
    if (isForOffer)
        AddOfferEffect();
}

void XUIPanelReward3D::AddOfferEffect()
{
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    if (!prefabs || !prefabs->prefabWeaponOfferEffect)
        return;
    // It's made inactive so that its parent and layer are set before it starts. It isn't among the
    // swinging objects, so it stands still while the weapon turns, and CleanUp destroys it.
    weaponEffect = &World::InstantiateInactive(*prefabs->prefabWeaponOfferEffect);
    Put(*weaponEffect, *goCardContentWeapon);
    Helper::SetLayer(*weaponEffect, modelLayer, true);
    weaponEffect->SetActive(true);
}

void XUIPanelReward3D::PlaceBullet(SceneObject& model)
{
    Put(model, *goCardContentWeapon);
    Transform& transform = model.GetTransform();
    transform.SetLocalPosition({});
    transform.SetLocalRotation(Quaternion::identity);
    transform.SetLocalScale(Vector3::one);
    Helper::SetLayer(model, modelLayer, true);
    // Lines and particles are switched off with their whole objects, so that the bullet itself is
    // what shows.
    for (const LineRenderer* line : model.GetComponentsInChildren<LineRenderer>(true))
        line->GetSceneObject().SetActive(false);
    for (const ParticleSystem* particles : model.GetComponentsInChildren<ParticleSystem>(true))
        particles->GetSceneObject().SetActive(false);
    Camera& camera = *uiCameraContentBG;
    camera.GetTransform().SetPosition(transform.GetPosition() + Vector3{0.057f, 0, 0});
    camera.GetTransform().SetRotation(Quaternion::Euler(0, -90, -30));
    // The camera is only 0.057 from the bullet, so the usual near plane of 0.1 would cut it away.
    camera.nearClip = 0.01f;
    camera.farClip = 5;
    Show(*uiViewport3DContentBG, camera, modelLayer);
}

void XUIPanelReward3D::PlaceSkin(SceneObject& model)
{
    Put(model, *goCardContentGeneric);
    // The camera stays at its usual distance here, so size and facing are set on the model
    // instead.
    model.GetTransform().SetLocalScale({2, 2, 2});
    model.GetTransform().SetLocalRotation(Quaternion::Euler(0, 180, 0));
    Helper::SetLayer(model, modelLayer, true);
    Show(*uiViewport3DContentBG, *uiCameraContentBG, modelLayer);
}

void XUIPanelReward3D::EachFrame()
{
    if (swinging.empty())
        return;
    // Offers count from placedAt: after one second the phase is a quarter turn and the model
    // stands at 24 degrees, after two it's back in the middle, after three at -24. Elsewhere the
    // clock itself is the phase, so panels swing in step, about 6.3 seconds to and fro.
    const float limit = isForOffer ? 24 : modelType == ModelType::Weapon ? 15 : 30; ///< degrees to each side
    // In radians. In offers a swing takes four seconds, and begins in the middle.
    const double phase = isForOffer ? (Time::unscaledTime - placedAt) * std::numbers::pi / 2 : Time::unscaledTime;
    // The turn is applied to the stored rotation and not to the current one, so nothing adds up
    // from frame to frame. Standing on the left, it goes around the vertical axis of the world
    // however the model is tilted.
    const Quaternion turn = Quaternion::Euler(0, limit * float(std::sin(phase)), 0);
    for (const Swinging& each : swinging)
        if (each.model)
            each.model->GetTransform().SetRotation(turn * each.rotation);
}

void XUIPanelReward3D::EachFrameLate()
{
    if (place)
        place->Hold(goStage->GetTransform());
}

// ---- Touches

void XUIPanelReward3D::OnClickReward()
{
    if (!rewardID.empty())
        ExplainReward(rewardID, *buttonReward->GetUI());
}

#include "frontend/rewards/XUIPanelReward3D.described.h"
