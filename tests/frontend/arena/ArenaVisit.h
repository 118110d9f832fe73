// ArenaVisit.h: somebody who plays in the arena by touches, for tests.
#pragma once

#include "flow/menus/MenuController.h"
#include "frontend/arena/ArenaManager.h"
#include "frontend/arena/MenuMode_ArenaMission.h"
#include "frontend/arena/map/XUIPanelArenaMini.h"
#include "frontend/arena/map/XUIPanelMapDetails_Arena.h"
#include "frontend/arena/results/XUIArenaResults.h"
#include "frontend/map/MenuMode_Map.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/widgets/XUIButtonHelper.h"

// The steps of a visit, to be called in order: GoThere ends at the intro, Search with the
// opponents found, Enter in the started mission and EndMatch at the results. Each begins where the
// one before has ended and returns false if its own end doesn't come.
class ArenaVisitTest : public MissionTest
{
protected:
    using InterfaceMode = MenuMode_ArenaMission::InterfaceMode;

    // Given in the constructor, so that he has it before a test calls Start.
    ArenaVisitTest() { GiveEnergy(); }

    // Null in every other mode, so whoever may have left the arena must check it. Elements()
    // doesn't, and may be called only while the mode is arenaMission.
    static MenuMode_ArenaMission* GetScreen()
    {
        return MenuController::GetMode() == MenuModes::arenaMission ? MenuController::RawLogicMode<MenuMode_ArenaMission>() : nullptr;
    }
    static UIElementCollection_ArenaMission& Elements()
    {
        return *static_cast<UIElementCollection_ArenaMission*>(GetScreen()->GetElements());
    }
    static bool AwaitState(InterfaceMode state)
    {
        return AwaitThat([=] { return GetScreen() && GetScreen()->GetInterfaceMode() == state && !GetScreen()->TransitionInActive(); });
    }

    /// From the map, by its panel.
    static bool GoThere()
    {
        if (!AwaitMode(MenuModes::map))
            return false;
        Run(1);
        // Details that are open already are closed by a tap on the ground, so that the arena's
        // panel is touched on a map that shows none.
        if (const auto* map = MenuMode_Map::GetInstance(); map->GetShownDetails()) {
            Touch("Button: Ground");
            Run(0.5f);
        }
        Touch(MenuMode_Map::GetInstance()->FindMiniPanelElement<XUIPanelArenaMini>()->GetSceneObject());
        Run(0.5f);
        // The half second before this gives the details time to appear, as they are looked up only
        // now.
        Touch(World::FindObject<XUIPanelMapDetails_Arena>()->buttonContinue->GetSceneObject());
        return AwaitState(InterfaceMode::Intro);
    }
    /// Until the opponents are there. The first touch may download the level of the match that is on.
    static bool Search()
    {
        Run(0.2f);
        const XUIDownloadButton& button = *Elements().buttonActionRight;
        Touch(button.GetSceneObject());
        // A touch that starts a download doesn't start the search, so it takes a second one when
        // the download is done.
        if (button.IsDownloading()) {
            AwaitThat([&] { return !button.IsDownloading(); });
            Run(0.1f);
            Touch(button.GetSceneObject());
        }
        return AwaitState(InterfaceMode::Matched);
    }
    static bool Enter()
    {
        if (!AwaitThat([] { return Elements().buttonBegin->IsEnabled(); }))
            return false;
        Touch(Elements().buttonBegin->GetSceneObject());
        return AwaitThat([] {
            return MenuController::GetMode() == MenuModes::inGame && !MenuController::GenericTransitionActive() &&
                   MissionManager::Current() && MissionManager::Current()->missionStarted;
        });
    }
    /// The time is over, and he has so many points. Ends with the result.
    static bool EndMatch(int score)
    {
        // Score and time are set before the timeout is reported, so that the mission ends with
        // these values.
        GetMission().missionScore = score;
        GetMission().timeLimit.secondsLeft = 0;
        GetMission().OnMissionTimeout();
        return AwaitState(InterfaceMode::Results);
    }
    static std::int64_t Get(std::string_view commodity) { return ProfileManager::Instance()->Commodity(commodity); }
};
