/*
 * Tells a story before a mission or after a defeat, and picks the screen for it. TellIntro sends
 * the player to the story board or to the line-up of bosses, and loads the mission's scenario
 * while he reads. TellDefeat only builds the request for the story board and queues the session
 * that lies behind it. Both are reached through hooks or static calls, and the keys of the stories
 * already told are kept in the singleton until the next boot.
 */
#include "frontend/missionflow/MissionStories.h"

#include "flow/FlowServices.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionScenario.h"
#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"
#include "frontend/missionflow/MenuMode_StoryBoard.h"
#include "frontend/missionflow/StoryText.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "server/RequestHandle.h"
#include "ui/text/TextManager.h"

namespace
{

const ServiceRegistration<MissionStories> service;

bool HasBosses(const std::string& region)
{
    // A region without a campaign counts as one without bosses.
    const auto campaign = MissionManager::Instance()->GetCampaign(region);
    return campaign && !BossStrandHelper::GetBossStrand2(region, campaign->bossMissions, false).empty();
}

/// Whether somebody of the mission's scenario speaks.
bool HasWitness(const std::string& text)
{
    return text.find("<SPAWN:") != text.npos;
}

/// Loads who may speak of those in the mission's scenario, but not its level.
void QueueScenario(const GameSession& mission)
{
    constexpr std::uint32_t assets = GameSession::includePlayerWeaponsAll | GameSession::includeEnemyWeapons |
                                     GameSession::includeUIScenarioAssetsOnly | GameSession::includePlayerAssets;
    // The queued session is a remake of the given one, limited to these assets, so the given
    // session itself isn't changed.
    GameSessionController::SetNextSession(std::make_shared<GameSession>(mission, GameSession::Remake{}), assets);
}

/// What takes longest when the mission is loaded, so that it's in memory when the player has read the story.
Task<> LoadWhileReading(std::shared_ptr<SessionScenario> scenario)
{
    // Loading starts only when the change to the story's screen is over.
    while (MenuController::IsLeavingScreen())
        co_await NextFrame{};
    co_await Replied(scenario->RequestLoadScenarioData(GameSession::includeAll));
}

/// Afterwards the map opens where the player can try the mission again.
std::any TellDefeat(const std::string& story)
{
    StoryRequest request{.key = story, .type = StoryType::Fail};
    const auto lost = GameSessionController::ActiveSession();
    // Without an active session or a mission in it, the region and the type in the request keep
    // their defaults.
    if (const auto mission = lost ? lost->MissionInstance() : nullptr) {
        request.region = mission->regionHash;
        request.missionType = mission->MissionType();
    }
    if (lost && HasWitness(TextManager::Msg(story)))
        QueueScenario(*lost);
    else
        GameSessionController::SetNextSession(MenuController::CreateUISession("Mission UI")); // Or the same mission would be loaded again.
    return request;
}

const HookFiller<MissionStories> answers[]{
    {FlowServices::checkAndSetStoryDone, &MissionStories::CheckAndSetTold},
    {FlowServices::tellDefeat, &TellDefeat},
    {LessonServices::beginNaming, []() -> std::any { return MenuMode_StoryBoard::BeginNaming(); }},
};

} // namespace

Task<> MissionStories::OnBootStart(int /*bootCount*/)
{
    told.clear();
    StopRoutines(); // The boot has forgotten what they have asked the server for.
    co_return;
}

bool MissionStories::CheckAndSetTold(const std::string& story)
{
    // The insertion does both the test and the marking: the first call for a key gives false, and
    // each later one gives true until the next boot.
    return !told.insert(story).second;
}

bool MissionStories::TellIntro(const MissionInstance& mission, Teller teller)
{
    const std::string story = mission.GetMissionData()->GetStoryIntro();
    // The order matters: checkAndSetStoryDone marks the story as told, so it's asked last, when
    // nothing else speaks against telling it.
    if (story.empty() || mission.GetMissionData()->GetObjectiveState(0) || FlowServices::checkAndSetStoryDone(story))
        return false;
    const std::string text = TextManager::Msg(story);
    // With AsWritten, a narrator's tag in the text is enough for the story board. With Bosses the
    // tag is ignored, but a region that has none still gets the story board.
    const bool isTold = (teller == Teller::AsWritten && text.find(narratorTag) != text.npos) || !HasBosses(mission.regionHash);
    if (isTold && HasWitness(text))
        QueueScenario(*MenuController::Instance()->gamePlayGameSession);
    if (isTold)
        MenuController::TransitionToMode(MenuModes::storyBoard, StoryRequest{.key = story, .type = StoryType::Intro});
    else
        MenuController::TransitionToMode(MenuModes::mugShotLineUp,
                                         MenuMode_MugShot_LineUp::Story{.mission = std::make_shared<MissionInstance>(
                                                                            mission.regionHash, mission.missionHash, mission.stageHash)});
    // Whether a screen is being left now shows if the change of mode has begun.
    if (!MenuController::IsLeavingScreen())
        return false;
    // The routine belongs to the singleton and not to a screen, so it goes on while screens
    // change. OnBootStart stops it.
    Instance()->StartRoutine(LoadWhileReading(mission.MakeScenario(false, false)));
    return true;
}

#include "frontend/missionflow/MissionStories.described.h"
