// XUIPanelReward3D.h: a reward within a screen: its 3D model swings to and fro, or its card shows.
//
//     rewardUI->Populate("weaponRifle");
//
// sample/templates/cards/Reward3D.json is what it looks like.
#pragma once

#include <array>
#include <optional>

#include "engine/Map.h"
#include "frontend/rewards/CardModel.h"
#include "frontend/rewards/StagePlace.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class Camera;
class UIViewport3D;
class XUIButtonHelper;
class XUICardInfoTypeA;
class XUIFullScreenCard;
class XUISalesInfoSpecialty;
enum class Layers;
struct CardLook;
struct FriendlyIDData;
struct WeaponCardDefinition;

/// A touch shows the card in full size, or what is in a pack. Any number of them may stand side by side.
class XUIPanelReward3D final : public Widget
{
    REFLECTED_OBJECT(XUIPanelReward3D)

public:
    enum class ModelType : std::int32_t {
        Unknown = 0,
        Commodity = 1,
        Gear = 2,
        Perk = 3,
        Weapon = 4,
        BulletSkin = 5,
        WeaponSkin = 6,
        Squad = 7
    };

    /// A friendly id, which an amount may follow. What has neither model nor card shows nothing.
    void Populate(const std::string& newRewardID);
    /// As offers show it, which have their own labels: a weapon swings amid an effect, and all else is its card.
    void PopulateForOffer(const std::string& newRewardID);
    void CleanUp();

    /// Whether rewards of that kind are shown as cards, if it has one. At first commodities, perks and squad members are.
    void UpdateShowAsCardFilter(std::string_view cardType, bool showAsCard);
    /// Around models of that kind, in layout units.
    void SetVPMargin(ModelType kind, RectOffset margin) { viewportMargins[static_cast<std::size_t>(kind)] = margin; }
    // By how much the camera of weapons stands elsewhere than their models say, in metres and degrees.
    Vector3 camBodyOffset;
    Vector3 camBodyOffsetRot;

    Ref<SceneObject> goStage; ///< the 3D scene, with the next three and the cameras
    Ref<SceneObject> goCardContentGeneric;
    Ref<SceneObject> goCardContentCharacter;
    Ref<SceneObject> goCardContentWeapon;
    // Models are in the first picture. A template can have parts in the second, which lies before it, and has the card.
    Ref<UIViewport3D> uiViewport3DContentBG;
    Ref<UIViewport3D> uiViewport3DContentFG;
    Ref<Camera> uiCameraContentBG;
    Ref<Camera> uiCameraContentFG;
    Ref<XUICardInfoTypeA> rewardCardInfoUI;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonReward;
    MARKED(SafeUIAttribute) Ref<XUIFullScreenCard> fullScreenCardUI;
    MARKED(SafeUIAttribute) Ref<XUISalesInfoSpecialty> salesStat1; ///< what weapons are good at
    MARKED(SafeUIAttribute) Ref<XUISalesInfoSpecialty> salesStat2;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockAdditCardInfo;

    void EachFrame() override;
    void EachFrameLate() override;
    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    /// Which model it is, and how CardModel knows it.
    struct ModelRequest {
        ModelType type = ModelType::Unknown;
        CardModel::Kind kind = CardModel::Kind::Template;
        std::string id = {}; ///< empty for none
    };
    struct Swinging {
        Ref<SceneObject> model;
        Quaternion rotation; ///< as it was placed, in the world
    };

    /// Shows nothing any more, and takes that reward.
    void Begin(const std::string& newRewardID, bool forOffer);
    static ModelRequest FindModel(const CardLook& look);
    void ShowSalesInfo(const WeaponCardDefinition* weapon, const std::string& additionalInfo) const;
    void ShowCard(const FriendlyIDData& reward);
    void Load(const ModelRequest& request);
    void OnLoaded(SceneObject* model, SceneObject* second);
    void PlaceTemplate(SceneObject& model);
    void PlaceFigure(SceneObject& model);
    void PlaceWeapon(SceneObject& model, SceneObject* second);
    void PlaceBullet(SceneObject& model);
    void PlaceSkin(SceneObject& model);
    void AddOfferEffect();
    static void Show(UIViewport3D& viewport, Camera& camera, Layers layer);
    void HideViewports() const;
    void SetMargins(RectOffset margin) const;
    void OnClickReward();

    std::optional<StagePlace> place; ///< while it shows something
    Set<std::string> showAsCardFilter;
    std::array<std::optional<RectOffset>, 8> viewportMargins; ///< by ModelType
    std::string rewardID;
    ModelType modelType = ModelType::Unknown;
    bool isForOffer = false;
    CardModel cardModel;
    std::vector<Swinging> swinging;
    double placedAt = 0; ///< when the model came, in unscaled time
    Ref<SceneObject> weaponEffect;
};
