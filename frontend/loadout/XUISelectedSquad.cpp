#include "frontend/loadout/XUISelectedSquad.h"

#include "ai/brain/AIBrain.h"
#include "cards/CardProgress.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "content/GameAssetManager.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "player/ProfileManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/ManagedCharacters.h"
#include "world/characters/SpawnViewer.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/models/WeaponFactory.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr const char* figureID = "squadSelected";
constexpr const char* squadPoints = "commodityGearPts";

} // namespace

// ---- The figure

void XUISelectedSquad::ShowFace(const EquippableBaseCardDefinition& base)
{
    HideFace();
    const auto& member = static_cast<const SquadCardDefinition&>(base);
    const std::string& player = ProfileManager::Instance()->GetUID().Text();
    figureLoad = StartRoutine(LoadFigure({.skinParts = member.ResolvedSkinPartsList(false),
                                          .weaponAsset = WeaponFactory::EncodeAssetKey(member.weapon, player),
                                          .weaponID = member.weapon,
                                          .weaponKey = player}));
}

void XUISelectedSquad::HideFace()
{
    std::exchange(figureLoad, {}).Stop();
    ManagedCharacters::Instance()->ReleaseManagedCharacter(figureID);
    stage->SetActive(false);
}

Task<> XUISelectedSquad::LoadFigure(ManagedCharacter figure)
{
    constexpr float usualDelay = -1;
    const UIHelper::ServerWaitScope wait(usualDelay);
    co_await GameAssetManager::Instance()->LoadAnimators();
    co_await ManagedCharacters::Instance()->LoadManagedCharacter(figureID, std::move(figure));
    PlaceFigure();
}

void XUISelectedSquad::PlaceFigure()
{
    view.Reset();
    stage->SetActive(true);
    spawnViewer->ResetPosition();
    ManagedCharacters::Instance()->SpawnManagedCharacter(figureID, *spawnViewer, {});
    if (const auto* skin = dynamic_cast<CharacterSkinInstance*>(spawnViewer->AssetInstance(0))) {
        Transform& root = spawnViewer->objectRoot->GetTransform();
        root.SetLocalPosition(root.GetLocalPosition() + skin->ResolveViewerOffset());
    }
    AIBrain* brain = spawnViewer->Brain();
    if (Animator* animator = brain ? brain->OwnerAnim() : nullptr)
        animator->SetFlag(AnimationConstants::animTR_WalkInIdle);
}

bool XUISelectedSquad::IsFigureShown() const
{
    return spawnViewer->Brain() != nullptr;
}

void XUISelectedSquad::EachFrame()
{
    if (!IsFigureShown())
        return;
    view.Update(!UIRoot::IsModalActive() && UIRoot::GetAllowedElements().empty());
    view.Place(spawnViewer->objectRoot->GetTransform(), *cameraCharacter);
}

// ---- His numbers

void XUISelectedSquad::ChooseStats(XUIPanelGearPerkStatSlider::Setup& setup) const
{
    setup.hideStat = squadPoints;
    setup.slotNumber = -1; // Boosts are for perks.
}

void XUISelectedSquad::FillMore(const CardProgress& state)
{
    std::string line;
    for (const UpgradeStatItem& item :
         GatherUpgradeStats(GetCard(), {.type = UpgradeStatsType::DetailsOnly, .showUnlockStats = state.GetIsLocked()}))
        if (item.commodityType == squadPoints && item.deltaValue != 0)
            line = TextManager::Msg("TX_LOADOUT_UpgradeGives", {{"<ICON>", fmt::format("<?{}>", item.spriteName)},
                                                                {"<VALUE>", FormatValue(item.deltaValue, item.displayType)}});
    uiTextBlockStatsAdditional->SetText(line);
    uiTextBlockStatsAdditional->SetVisibility(line.empty() ? Collapsed : Visible);
}

#include "frontend/loadout/XUISelectedSquad.described.h"
