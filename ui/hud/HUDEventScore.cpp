/*
 * Keeps the score of a live event on the HUD: a bar of kill medals, or the damage done to a raid
 * boss. New medals gather until the next Update, which sends them off as one award; the total and
 * the bar grow only as the awards report arrivals. Begin must come first, since it sets the limits
 * and the sprite that the rest relies on.
 */
#include "ui/hud/HUDEventScore.h"

#include "cards/ThemeManager.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/hud/XUIInGameKillMedalAward.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"

using enum UIElement::VisibilityType;

void HUDEventScore::Begin(const MissionInstance& mission)
{
    hasMedals = mission.IsKillCountEvent() && mission.event;
    elements.uiElementKillMedals->SetVisibility(hasMedals ? Visible : Collapsed);
    elements.uiElementRaidBoss->SetVisibility(mission.IsRaidBossEvent() ? Visible : Collapsed);
    // Set before ShowBossDamage, which writes the health beside the damage.
    bossHealth = mission.IsRaidBossEvent() ? mission.event->raidBossHealth : 0;
    ShowBossDamage(mission.raidBossDamage);
    // Both are cleared before the return, so medals of an earlier mission can't leak into a later
    // one.
    newMedals = 0;
    medals = 0;
    if (!hasMedals)
        return;
    medalsMax = mission.event->killMedalsMax;
    medalSprite = ThemeManager::GetAtlasSprite_Medal(ThemeManager::GetThemeFromMissionType(mission.MissionType()));
    if (UIAtlas* atlas = UIAtlas::FindWithSprite(medalSprite)) {
        elements.uiImageKillMedal->SetAtlas(atlas);
        elements.uiImageKillMedal->SetAtlasSprite(medalSprite);
    }
    ShowMedals();
}

void HUDEventScore::End()
{
    for (XUIInGameKillMedalAward* award : awards)
        World::Destroy(&award->GetSceneObject());
    awards.clear();
    // Stops Update until the next Begin.
    hasMedals = false;
}

void HUDEventScore::Update()
{
    if (!hasMedals)
        return;
    if (newMedals != 0)
        ShowAward(std::exchange(newMedals, 0));
    float arrived = 0;
    for (XUIInGameKillMedalAward* award : awards)
        arrived += award->TakeArrived();
    if (arrived == 0)
        return;
    // Arrivals beyond the maximum are lost: with 48 of 50, another 5 give 50. The total is a
    // float, as arrivals are, and is rounded only for the text.
    medals = std::clamp(medals + arrived, 0.f, float(medalsMax));
    Sound::Play("Hud/EventPointsTally");
    ShowMedals();
}

// Takes the first award that is over, and makes a new one only if all are still busy. So the list
// grows no longer than the most that were ever under way at once.
void HUDEventScore::ShowAward(int count)
{
    auto award = std::ranges::find_if(awards, [](const XUIInGameKillMedalAward* other) { return other->IsOver(); });
    if (award == awards.end())
        award = awards.emplace(award, &Widget::Make<XUIInGameKillMedalAward>(*MenuController::uiPrefabs()->prefabGameKillMedalAward,
                                                                             elements.uiElementMedalAwardLocator->GetTransform()));
    (*award)->Show(medalSprite, count, *elements.uiImageKillMedal);
}

// The bar is a grid of two columns that share its width: 15 of 50 medals give 0.3 and 0.7. A
// maximum of 0 gives an empty, hidden bar in place of a division by zero.
void HUDEventScore::ShowMedals()
{
    const float share = medalsMax > 0 ? medals / float(medalsMax) : 0;
    std::vector<UIGridColumn> columns = elements.uiGridKillMedalsProgress->GetColumnDefinitions();
    columns.resize(2);
    columns[0].width.value = share;
    columns[1].width.value = 1 - share;
    elements.uiGridKillMedalsProgress->SetColumnDefinitions(columns);
    elements.uiGridKillMedalsProgress->SetVisibility(share > 0 ? Visible : Hidden);
    elements.uiTextBlockKillMedalsValue->SetText(FormatNumber(std::lrint(medals)) + " / " + FormatNumber(medalsMax));
}

void HUDEventScore::ShowBossDamage(std::int64_t damage)
{
    elements.uiTextBlockRaidBossValue->SetText(fmt::format("{} / {}", FormatNumber(damage), FormatNumber(bossHealth)));
}
