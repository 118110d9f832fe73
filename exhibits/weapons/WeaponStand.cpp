/*
 * Leafs through the weapons and skins of the card definitions and turns the chosen model in front
 * of a camera. ShowNext picks an id and starts the load, OnLoaded puts the model and the camera in
 * place, and ShowSkin dresses what is loaded. ShowNext and ShowSkin set untilNext to 0, which
 * makes EachFrame fill the panel without waiting out its half second.
 */
#include "exhibits/weapons/WeaponStand.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "core/EnumHelper.h"
#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/input/Input.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/options/XUIPanelStatistic.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/models/MetaWeaponRoot.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

/// So many places on in the list, round and round.
std::string GetNext(const std::vector<std::string>& ids, const std::string& id, int step)
{
    const auto place = std::ranges::find(ids, id) - ids.begin();
    const auto count = std::ssize(ids);
    // An id that isn't in the list, such as the empty one at the start, leads to the first,
    // whatever the step. Otherwise, of 4 ids, a step of -1 from place 0 gives (0 - 1 + 4) % 4 = 3.
    // The list must not be empty.
    return place == count ? ids.front() : ids[(place + step + count) % count];
}

} // namespace

void WeaponPanel::Show(const std::string& weapon, const std::string& skin)
{
    textBlockName->SetText(GetResolvedWeaponNameText(weapon));
    textBlockType->SetText(GetResolvedWeaponTypeTextWithPremium(weapon));
    textBlockRegions->SetText(GetResolvedWeaponRegionText(weapon));
    textBlockSkin->SetText(TextManager::Msg(skin.empty() ? "TX_WEAPONS_NoSkin" : "TX_WeaponSkinName_" + skin));
    // The shorter of the two lists sets the end, so a panel with fewer rows shows just the first
    // values.
    for (std::size_t i = 0; i < statistics.size() && i < partWeaponStatIDList.size(); ++i) {
        const WeaponStatID stat = partWeaponStatIDList[i];
        const WeaponStatProgress progress = GetLevelAndStats(weapon, stat);
        statistics[i]->ShowTitle(TextManager::Msg(fmt::format("TX_WEAPONS_{}", EnumHelper::EnumName(stat))));
        statistics[i]->SetTexts(FormatStatValue(stat, progress.value, true, true), FormatStatValue(stat, progress.maxValue, true, true),
                                false);
        statistics[i]->ShowProgress(progress.level);
    }
}

void WeaponStand::EachFrame()
{
    if (!ProfileManager::ProfileValid())
        return;
    // An empty id means that nothing has been chosen yet, so the first weapon comes without a key.
    if (weapon.empty() || Input::WentDown(KeyCode::RightArrow))
        ShowNext(1);
    else if (Input::WentDown(KeyCode::LeftArrow))
        ShowNext(-1);
    if (Input::WentDown(KeyCode::S)) {
        // The empty id stands for no skin and is part of the round, so the bare weapon comes back
        // after the last skin.
        std::vector<std::string> skins{""};
        for (const auto& card : CardDefinitionManager::CardDefinitions<WeaponSkinCardDefinition>())
            skins.push_back(card.friendlyID);
        skin = GetNext(skins, skin, 1);
        ShowSkin();
    }
    // The time of the frame makes the speed independent of the frame rate: 25 degrees a second are
    // half a degree in 0.02 seconds.
    GetTransform().SetLocalRotation(Quaternion::Euler(0, turnSpeed * Time::delta, 0) * GetTransform().GetLocalRotation());
    // Unscaled time lets the panel keep up even while the game's time is stopped.
    untilNext -= Time::unscaledDelta;
    if (untilNext <= 0) {
        untilNext = 0.5f;
        panel->Show(weapon, skin);
    }
}

std::vector<WeaponController*> WeaponStand::GetWeapons() const
{
    std::vector<WeaponController*> shown;
    // The first index without a model ends the loop. A model without a controller is passed over,
    // so the list may be shorter than the number of models.
    for (int i = 0; const SceneObject* model = loader.GetWeaponObject(i); ++i)
        if (auto* controller = model->GetComponent<WeaponController>())
            shown.push_back(controller);
    return shown;
}

void WeaponStand::ShowNext(int step)
{
    std::vector<std::string> weapons;
    for (const auto& card : CardDefinitionManager::CardDefinitions<WeaponCardDefinition>())
        if (!card.hideInMenu)
            weapons.push_back(card.friendlyID);
    // GetNext would take the front of an empty list.
    if (weapons.empty())
        return;
    weapon = GetNext(weapons, weapon, step);
    untilNext = 0;
    // The id changes before the load ends, so for a while GetWeapon may be ahead of the models.
    StartRoutine(loader.LoadBaseOrProfileWeaponAsync(weapon, Bind<&WeaponStand::OnLoaded>(this)));
}

void WeaponStand::OnLoaded(SceneObject* primary, SceneObject* secondary)
{
    // The new model starts unturned, and the camera's place below is read in world space, so the
    // stand's turn must be undone before.
    GetTransform().SetLocalRotation({});
    if (!primary)
        return;
    // The second of a pair hangs on the first and so moves and turns with it.
    if (secondary)
        secondary->GetTransform().SetParent(&primary->GetTransform(), false);
    Transform& model = primary->GetTransform();
    model.SetParent(&GetTransform(), false);
    const Vector3 middle = loader.GetWeaponInstance(0)->GetPivotPos("body"); // As it was before it came here.
    // This brings the pivot to the centre of the stand, round which the model turns: a pivot 0.2
    // above the model's origin puts the model at -0.2.
    model.SetLocalPosition(-middle);
    // If the model has no such child, the camera and the plinth stay as the last weapon left them.
    if (const SceneObject* place = Helper::FindInChildren(primary, "Camera_body")) {
        view->SetPosition(place->GetTransform().GetPosition());
        view->SetRotation(place->GetTransform().GetRotation());
        // The distance is the scale: from 1.5 metres away the plinth is 1.5 times as large, and so
        // looks the same size.
        const float size = Distance(view->GetPosition(), GetTransform().GetPosition());
        plinth->SetLocalScale({size, size, size});
    }
    // A newly loaded model still needs the skin that was chosen earlier.
    ShowSkin();
}

void WeaponStand::ShowSkin()
{
    untilNext = 0;
    for (int i = 0; const WeaponInstance* instance = loader.GetWeaponInstance(i); ++i)
        StartRoutine(instance->WeaponRoot()->LoadAndShowWeaponSkinAsync(skin));
}

#include "exhibits/weapons/WeaponStand.described.h"
