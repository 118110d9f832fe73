/*
 * Shows the bosses of a region as a row of panels that slides sideways, and plays one of two
 * animations over it. Begin reads the request, lets Populate find the boss and fill the panels,
 * and then starts PlayIntro or PlayWin, which both move the row through Scroll and FocusOnPanel.
 * At the end of a region the row is hidden, and a click first collects what the region has
 * brought. GoOn then chooses the next screen by the type of the story.
 */
#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/missionflow/MugShotUI.h"
#include "frontend/missionflow/NewRegion.h"
#include "frontend/missionflow/StoryRequest.h"
#include "frontend/missionflow/XUIRegionEnd.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;
using State = MugShotUI::State;

namespace
{

const MenuModeRegistration<MenuMode_MugShot_LineUp> registration(MenuModes::mugShotLineUp);

constexpr const char* loopSound = "Hud/BossTauntPanel_Loop";
constexpr const char* loopEndSound = "Hud/BossTauntPanel_LoopEnd";
constexpr const char* introSound = "Hud/BossTauntPanel_Intro";
constexpr const char* successSound = "Hud/BossTauntPanel_Success";

constexpr float scrollDuration = 0.54f; ///< by one boss, in seconds

} // namespace

std::vector<std::string> MenuMode_MugShot_LineUp::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_MugShot_LineUp.prefab"};
}

void MenuMode_MugShot_LineUp::Awake()
{
    MenuMode::Awake();
    elements.regionEnd->buttonContinue->WhenClicked(Bind<&MenuMode_MugShot_LineUp::OnClickContinue>(this));
}

void MenuMode_MugShot_LineUp::Begin(int prevMode)
{
    MenuMode::Begin(prevMode);
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_MugShot_LineUp::OnClickContinue>(this));
    story = MenuController::RequestOf<Story>();
    const bool isWon = story.type == StoryType::Win;
    if (isWon)
        Sound::Stop("Group/Music"); // Only the wind is heard.
    Populate();
    // This has to follow Populate, which sets count and focus. Populate leaves count at 0 if there
    // is no mission, so the test of count also guards the reading of the mission.
    isRegionEnd = isWon && count > 0 && focus + 1 == count && XUIRegionEnd::HasStory(story.mission->regionHash);
    elements.regionEnd->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isRegionEnd ? Visible : Hidden);
    elements.uiElementCarousel->SetVisibility(isRegionEnd ? Hidden : Visible);
    if (isRegionEnd)
        elements.regionEnd->Populate(story.mission->regionHash);
    if (count > 0)
        animation = StartCoroutine(isWon ? PlayWin() : PlayIntro());
}

void MenuMode_MugShot_LineUp::End(int nextMode)
{
    std::exchange(animation, {}).Stop();
    std::exchange(collecting, {}).Stop();
    // Scroll stops its loop only when it arrives. If it's broken off above, the loop would go on
    // in the next screen.
    for (const char* sound : {loopSound, loopEndSound, introSound, successSound})
        Sound::Stop(sound);
    for (MugShotUI* panel : mugShotUIs)
        panel->CleanUp();
    elements.regionEnd->CleanUp();
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_MugShot_LineUp::OnClickContinue>(this));
    MenuMode::End(nextMode);
}

void MenuMode_MugShot_LineUp::OnClickContinue()
{
    // While the collection is running, further clicks do nothing. CollectAndGoOn leaves by itself
    // when it's done.
    if (!isRegionEnd)
        GoOn();
    else if (!collecting.IsRunning())
        collecting = StartCoroutine(CollectAndGoOn());
}

Task<> MenuMode_MugShot_LineUp::CollectAndGoOn()
{
    co_await elements.regionEnd->Collect();
    GoOn();
}

void MenuMode_MugShot_LineUp::GoOn() const
{
    if (story.type == StoryType::Intro) {
        MenuController::TransitionToMode(MenuModes::map, {}); // There he goes on to the mission.
        return;
    }
    // This is the key of a further story about the win. Without one, the player goes straight to
    // the map.
    const std::string& win = story.mission->GetMissionData()->storyWin2;
    if (win.empty()) {
        LeaveForMap();
        return;
    }
    MenuController::TransitionToMode(MenuModes::storyBoard, StoryRequest{.key = win, .type = ::StoryType::Win});
}

// ---- Who is there

void MenuMode_MugShot_LineUp::Populate()
{
    count = 0;
    if (!story.mission)
        return;
    const MissionInstance& mission = *story.mission;
    MissionManager& missions = *MissionManager::Instance();
    const auto campaign = missions.GetCampaign(mission.regionHash);
    const auto strand =
        campaign ? BossStrandHelper::GetBossStrand2(mission.regionHash, campaign->bossMissions, false) : BossStrandHelper::Strand();
    const auto found = std::ranges::find_if(
        strand, [&](const CarouselItem& item) { return item.setID == mission.missionHash && item.missionID == mission.stageHash; });
    count = strand.size();
    // A mission that isn't found in the strand puts the focus on the first boss.
    focus = found == strand.end() ? 0 : static_cast<std::size_t>(found - strand.begin());

    // Panels are kept for later visits. After a region with 6 bosses, one with 4 makes no new
    // panels, fills the first four and hides the other two.
    while (mugShotUIs.size() < count) {
        auto& panel = Widget::Make<MugShotUI>(*elements.prefabMugShot, elements.uiElementCarousel->GetTransform());
        panel.buttonContinue->WhenClicked(Bind<&MenuMode_MugShot_LineUp::OnClickContinue>(this));
        mugShotUIs.emplace_back(&panel);
    }
    for (std::size_t i = 0; i < mugShotUIs.size(); ++i) {
        if (i < count)
            mugShotUIs[i]->Populate(*missions.MissionData(strand[i].regionID, strand[i].setID, strand[i].missionID),
                                    i < focus ? State::Completed : State::Default);
        else
            mugShotUIs[i]->Show(false);
    }
    FocusOnPanel(0);
}

// ---- How they move

void MenuMode_MugShot_LineUp::ShowAll(bool show)
{
    for (std::size_t i = 0; i < count; ++i)
        mugShotUIs[i]->Show(show);
}

void MenuMode_MugShot_LineUp::Present(std::size_t index)
{
    Sound::Play(introSound);
    ShowAll(false);
    mugShotUIs[index]->Show();
    mugShotUIs[index]->PopulateState(State::Selected);
    mugShotUIs[index]->Grow();
}

Task<> MenuMode_MugShot_LineUp::PlayIntro()
{
    // The boss with index 2 is in the middle at place 3, so the way to him from place 0 takes 3 ×
    // 0.54 = 1.62 seconds.
    co_await Scroll(0, static_cast<float>(focus + 1));
    co_await RealSeconds{0.08};
    Present(focus);
}

Task<> MenuMode_MugShot_LineUp::PlayWin()
{
    const bool isLast = focus + 1 == count;
    const auto place = static_cast<float>(focus + 1);
    MugShotUI& beaten = *mugShotUIs[focus];
    Sound::Play(successSound);
    FocusOnPanel(place);
    ShowAll(false);
    beaten.Show();
    beaten.PopulateState(State::Defeated);
    beaten.Scale(MugShotUI::largeScale);
    // Nobody steps forward after the last boss, so his panel stays large and its button isn't
    // hidden.
    if (isLast)
        co_return;
    beaten.buttonContinue->SetVisibility(Hidden);
    co_await RealSeconds{3};

    // He goes back to the common size and state before the others appear, so that the row is even
    // while it moves.
    beaten.Scale(1);
    beaten.PopulateState(State::Completed);
    ShowAll(true);
    co_await Scroll(place, place + 1);
    // The last boss has returned above, so focus + 1 is still below count.
    mugShotUIs[focus + 1]->uiGridNextBoss->SetVisibility(Visible);
    Present(focus + 1);
}

Task<> MenuMode_MugShot_LineUp::Scroll(float from, float to)
{
    Sound::Play(loopSound);
    // The clock is the unscaled one, so the speed of the game doesn't matter. The callers pass a
    // goal beyond the start, which keeps the duration above 0, as the division below needs.
    const double start = Time::unscaledTime, duration = scrollDuration * (to - from);
    double part = 0;
    while (part < 1) {
        co_await NextFrame{};
        // The cap at 1 lets the last step land exactly on the goal. OutQuad is fast at first: on
        // the way from 0 to 3, half the time gives 0.75 of the way, which is place 2.25.
        part = std::min(1.0, (Time::unscaledTime - start) / duration);
        FocusOnPanel(Lerp(from, to, Evaluate(Ease::OutQuad, static_cast<float>(part))));
    }
    Sound::Stop(loopSound);
    Sound::Play(loopEndSound);
}

void MenuMode_MugShot_LineUp::FocusOnPanel(float place)
{
    constexpr float start = 320, width = 360; // In layout units.

    // At place 3 the row is moved by -(320 + 3 × 360) = -1400.
    elements.uiElementCarousel->SetOffset({-(start + width * place), 0});
    const auto getColumn = [](float stars) { return UIGridColumn{.width = {.value = stars}}; };
    // The middle column is always one part of count + 1. With 5 bosses, place 3 divides the bar
    // into 3 : 1 : 2, and place 0 puts that column at the very start.
    elements.uiGridScrollBar->SetColumnDefinitions({getColumn(place), getColumn(1), getColumn(static_cast<float>(count) - place)});
}

#include "frontend/missionflow/MenuMode_MugShot_LineUp.described.h"
