/*
 * Shows the player's equipped buffs in a fixed set of panels that are made once and then reused.
 * Begin makes the panels and starts a short countdown, which Update runs down while the HUD is
 * visible; then the buffs meant for the start are shown. Both ways to show a buff, by its id or by
 * a moment, end in Show, which builds the text and looks for a panel. Only the way by moment goes
 * through CanShow first.
 */
#include "ui/hud/HUDBuffs.h"

#include "cards/buffs/BuffManager.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "missions/EventServices.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/hud/XUIActiveBuffPanel.h"
#include "ui/hud/XUIInGameControl.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"
#include "world/player/PlayerController.h"
#include "world/weapons/WeaponController.h"

// May be called again without End in between: it clears the old panels first, so they don't pile
// up.
void HUDBuffs::Begin()
{
    constexpr int count = 6;
    constexpr float delay = 0.25f; // in seconds
    End();
    for (int i = 0; i < count; ++i) {
        auto& panel = Widget::Make<XUIActiveBuffPanel>(*MenuController::uiPrefabs()->prefabPanelActiveBuff,
                                                       elements.uiStackPanelBuffs->GetTransform());
        elements.uiStackPanelBuffs->AddChild(&panel.GetSceneObject().RequireComponent<UIElement>());
        panels.emplace_back(&panel);
    }
    if (auto* control = elements.uiStackPanelBuffs->GetSceneObject().GetComponent<XUIInGameControl>())
        control->RebakeAlpha();
    startTime = delay;
}

// The pointers go first, so that none is left to a panel whose element is destroyed.
void HUDBuffs::End()
{
    panels.clear();
    elements.uiStackPanelBuffs->DestroyChildElements();
}

void HUDBuffs::Update()
{
    // Once the countdown has reached 0 or less, this returns at once, so the start buffs are shown
    // once for each Begin. While the HUD is hidden the time stands still.
    if (startTime <= 0 || elements.uiElementHUD->GetVisibility() != UIElement::VisibilityType::Visible)
        return; // During a film nobody would see them.
    startTime -= Time::delta;
    // With frames of 0.1 s the time goes from 0.25 to 0.15, 0.05 and -0.05, so the buffs appear in
    // the third frame.
    if (startTime <= 0)
        ShowAll("start");
}

bool HUDBuffs::IsShowing() const
{
    return std::ranges::any_of(panels, [](const XUIActiveBuffPanel* panel) { // Also one that fades.
        return panel->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == UIElement::VisibilityType::Visible;
    });
}

// ---- Which of them show

void HUDBuffs::ShowIfEquipped(std::string_view buffID, DisplayType type)
{
    // A buff that isn't found shows nothing. Here the caller chooses how the first value is
    // displayed; ShowAll takes that from the buff itself.
    const auto [buff, values] = BuffManager::Instance()->GetBuffEquippedValue(buffID);
    if (buff)
        Show(*buff, values, type);
}

void HUDBuffs::ShowAll(std::string_view moment)
{
    const PlayerController* player = PlayerController::GetActivePlayer();
    const WeaponController* weapon = player ? player->GetWeapon() : nullptr;
    // Without a player or a weapon the type is empty, and the conditions are checked against that.
    const std::string weaponType = weapon ? weapon->weaponType : "";
    for (const EquippedBuff& buff : BuffManager::Instance()->GetEquippedBuffs())
        if (buff.GetDefinition().showUsed == moment && CanShow(buff, weaponType))
            Show(buff, buff.variables, buff.statType);
}

bool HUDBuffs::CanShow(const EquippedBuff& buff, std::string_view weaponType)
{
    const BuffDefinition& definition = buff.GetDefinition();
    // A buff without conditions passes; of several, the first one decides.
    if (!buff.conditionsSub.empty() && !BuffCondition(buff.conditionsSub.front()).Check(weaponType, RandomType::forceTrue))
        return false;
    // These two return here in every case. In a match the service decides; without a mission they
    // may show; otherwise the lesson must be done and the mission's minimum weapon must be a
    // rifle.
    if (definition.friendlyID == "buffGear8" || definition.friendlyID == "buffPVPPerk7") { // For who can see by heat.
        const MissionInstance* mission = MissionManager::Current();
        if (mission && mission->IsPVP())
            return (*MatchServices::canShowBuff)(definition.friendlyID);
        const auto spec = mission ? mission->MinimumWeaponSpec() : nullptr;
        return !mission || ((*LessonServices::isLessonDone)("thermal") && spec && spec->type == "rifle");
    }
    // Holds only if the chance is the one stat that the buff changes. A buff that changes a second
    // stat as well doesn't depend on the event.
    const bool isForRaidBoss = definition.modifyStats.size() == 1 && definition.modifyStats.front() == "RaidBossChance";
    return !isForRaidBoss || (*EventServices::isRaidBossEventOn)();
}

// ---- What they tell

void HUDBuffs::Show(const EquippedBuff& buff, const std::vector<float>& values, DisplayType type)
{
    const BuffDefinition& definition = buff.GetDefinition();
    // The first value decides whether there is anything to tell: none, 0 or less shows nothing.
    // Written as a negation, the test also turns away a value that isn't a number.
    if (values.empty() || !(values.front() > 0) || !(*MatchServices::canShowBuff)(definition.friendlyID))
        return;
    std::string text = definition.desc.empty() ? "" : TextManager::Msg(definition.desc);
    // The count is written both for the token and for a 10 already set in the text. With 10
    // trophies and a factor of 2, both become 20. An unreadable effect counts as 0, a missing
    // factor as 1.
    if (definition.friendlyID == "buffGear1") {
        const std::int64_t trophies = definition.effects.empty() ? 0 : FromText<int>(definition.effects.front()).value_or(0);
        const int factor = ToInteger<int>(LiveTweaksManager::Instance()->GetActivePvPTrophyMult().value_or(1));
        const std::string count = ToText(trophies * factor);
        ReplaceAll(text, "<TROPHY>", count);
        ReplaceAll(text, "<C:BN>10</>", "<C:BN>" + count + "</>");
    }
    ReplaceAll(text, "<SOURCE>", buff.SourceDesc());
    // <VALUE0> takes the display type passed in; <VALUE1> and those after it are shown as
    // integers.
    for (std::size_t i = 0; i < values.size(); ++i)
        ReplaceAll(text, fmt::format("<VALUE{}>", i), FormatValue(values[i], i == 0 ? type : DisplayType::Integer));
    // Comes after the replacements, so that the markup they put in is expanded too, and because
    // the search for the marked 10 needs the text unexpanded.
    text = UIPalette::Expand(text);

    const auto showsIt = [&](const XUIActiveBuffPanel* panel) { return !panel->IsFree() && panel->GetBuffID() == definition.friendlyID; };
    // A buff that already shows gets its own panel again instead of a second one. Otherwise the
    // first free panel is taken; if other buffs hold all six, this one is left out.
    auto panel = std::ranges::find_if(panels, showsIt);
    if (panel == panels.end())
        panel = std::ranges::find_if(panels, [](const XUIActiveBuffPanel* other) { return other->IsFree(); });
    if (panel != panels.end())
        (*panel)->Show(definition, text);
}
