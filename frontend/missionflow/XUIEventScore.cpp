/*
 * Counts the score of a mission into a total, or out of a boss's health, within two seconds.
 * Populate has to come first and shows what is known; Play then asks for newer figures, lets Fill
 * read everything again, and runs the count. Each moment of it is one number, the rest still to be
 * counted: EventScore::At turns that into figures, and Show draws them if they differ from the
 * last. A non-empty rbPack marks the fight against a boss throughout. For a cartel's boss
 * FollowBoss keeps asking for his health afterwards.
 */
#include "frontend/missionflow/XUIEventScore.h"

#include "engine/Time.h"
#include "engine/World.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/Participation.h"
#include "frontend/events/screen/XUIOverkillBar.h"
#include "frontend/raids/RaidSlots.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/options/XUIProgressBar.h"

using enum UIElement::VisibilityType;

namespace
{

/// Waits while time may stand still.
Task<> WaitUnscaled(double seconds)
{
    for (const double end = Time::unscaledTime + seconds; Time::unscaledTime < end;)
        co_await NextFrame{};
}

} // namespace

// The total is the state after the mission, so the rest is taken back from it. With score 30,
// total 70, limit 100 and rest 10, a boss's fight shows 20 and 80; without a boss, score 30 and
// total 500 show 30 and 490.
EventScoreView EventScore::At(std::int64_t rest) const
{
    if (!counts)
        return {score, total, overkill};
    // A full bar stays full throughout the count; otherwise it rises as the rest falls.
    const bool isFull = overkill >= overkillThreshold;
    const std::int64_t filled = isFull ? overkill : std::max<std::int64_t>(overkill - rest, 0);
    if (limit > 0)
        return {score - rest, std::clamp<std::int64_t>(total + rest, 0, limit), filled};
    return {score, std::max<std::int64_t>(total - rest, 0), filled};
}

float EventScore::GetLength() const
{
    constexpr float shortest = 0.25f, longest = 2, scoreOfLongest = 500;
    // 250 is halfway to 500, so it takes 1.125 seconds; from 500 on it's 2. With 0, Play skips the
    // count.
    return counts && score > 0 ? std::lerp(shortest, longest, std::min(static_cast<float>(score) / scoreOfLongest, 1.f)) : 0;
}

std::int64_t XUIEventScore::GetScore(const MissionInstance& mission)
{
    return mission.isDeclined ? 0 : mission.IsRaidBossEvent() ? mission.raidBossDamage : mission.numKillMedals;
}

void XUIEventScore::Populate(std::shared_ptr<MissionInstance> newMission)
{
    mission = std::move(newMission);
    event = GetEventRequest(*mission).event;
    // A score that no view has, so that the first Show draws even if all figures are 0.
    shown = {.score = -1};
    score = {};
    rbPack = mission->IsRaidBossEvent() ? mission->event->raidBossPack : "";
    if (!rbPack.empty()) {
        score.limit = mission->event->raidBossMaxHealth;
        // An estimate from the health in the mission's event, until FetchBoss brings newer
        // figures. Damage beyond that health ends at 0.
        score.total = std::max<std::int64_t>(mission->event->raidBossHealth - mission->raidBossDamage, 0);
    }
    overkillBar->canAct = false;
    ShowCounting(false);
    Fill();
}

void XUIEventScore::EachFrame()
{
    glow.Follow(*uiElementRaidBossHealthFilled, {uiBorderRaidBossHealthGlow});
}

void XUIEventScore::ShowCounting(bool isCounting) const
{
    if (zombieScoreTimeline)
        zombieScoreTimeline->PlayRange(isCounting ? "Play" : "Default",
                                       isCounting ? TimelineRange::EndAction::Loop : TimelineRange::EndAction::Pause);
}

void XUIEventScore::Fill()
{
    const bool isRaid = !rbPack.empty();
    const Participation participation = event ? GetParticipation(*event) : Participation::Full;
    score.counts = participation != Participation::WithoutScoring && participation != Participation::JoinedTooLate;
    score.score = GetScore(*mission);
    // A boss's health is set by Populate or FetchBoss and must not be overwritten here.
    if (!isRaid)
        score.total = event ? GetTotalTrackedCommodity(*event) : 0;
    const OverkillPoints overkill = event ? GetOverkillPoints(*event) : OverkillPoints();
    score.overkill = overkill.GetClamped();
    score.overkillThreshold = overkill.threshold;
    sprite = event ? event->GetTrackedCommodityAtlasSprite(isRaid) : "Medal";
    uiTextBlockScorePrompt->SetTextManagerMessage(isRaid ? "TX_INGAME_Complete_ZombieMode_MissionDamage"
                                                         : "TX_INGAME_Complete_ZombieMode_Score");
    uiTextBlockTotalPrompt->SetTextManagerMessage(isRaid ? "TX_INGAME_Complete_ZombieMode_BossHealth"
                                                  : !event || event->cat == LeaderboardCategory::Personal
                                                      ? "TX_INGAME_Complete_ZombieMode_PersonalScore"
                                                      : "TX_INGAME_Complete_ZombieMode_CartelScore");
    uiElementTotal->SetVisibility(score.counts ? Visible : Collapsed);
    uiElementNoScore->SetVisibility(score.counts ? Collapsed : Visible);
    progressBarHealth->SetVisibility(isRaid && score.counts ? Visible : Collapsed);
    // All of it is still to be counted, so a score that counts starts from the state before the
    // mission.
    Show(score.score, false);
}

void XUIEventScore::Show(std::int64_t rest, bool withSound)
{
    constexpr double leastPause = 1. / 15;

    const EventScoreView view = score.At(rest);
    if (view == shown)
        return;
    shown = view;
    // At most 15 sounds a second, however fast the figures run.
    if (withSound && Time::unscaledTime > lastTallySound + leastPause) {
        XUIAudioHelper::Play(XUIAudioHelper::SFX::Tally_NoRestrict);
        lastTallySound = Time::unscaledTime;
    }
    uiTextBlockScore->SetText(fmt::format("<?{}> {}", sprite, FormatNumber(view.score)));
    uiTextBlockTotal->SetText(score.limit > 0 ? fmt::format("{}/{}", FormatNumber(view.total), FormatNumber(score.limit))
                                              : FormatNumber(view.total));
    progressBarHealth->SetRange(0, static_cast<double>(score.limit));
    progressBarHealth->SetValue(static_cast<double>(view.total));
    overkillBar->Show(score.counts ? event : nullptr, XUIOverkillBar::Points{view.overkill, score.overkillThreshold});
}

Task<> XUIEventScore::Play()
{
    constexpr double delay = 2;
    constexpr float largestScale = 1.1f;

    if (event && event->cat == LeaderboardCategory::Cartel) {
        CartelDataManager::Instance()->DropPlayerCardsCache();
        co_await CartelDataManager::Instance()->FetchPlayerCartel();
    }
    if (!rbPack.empty())
        co_await FetchBoss();
    Fill(); // Without the others' part if that can't be had.
    co_await WaitUnscaled(delay);
    // Only now, as Fill has just set the score and whether it counts.
    const double length = score.GetLength(), begin = Time::unscaledTime, end = begin + length;
    ShowCounting(length > 0);
    while (Time::unscaledTime < end) {
        // The rest falls evenly: with 500 and 2 seconds, 250 are left after one. A length of 0
        // never gets here, so nothing is divided by it.
        Show(static_cast<std::int64_t>((end - Time::unscaledTime) / length * static_cast<double>(score.score)), true);
        const float scale = std::min(1 + static_cast<float>(Time::unscaledTime - begin), largestScale);
        uiTextBlockTotal->SetScale({scale, scale});
        co_await NextFrame{};
    }
    ShowCounting(false);
    uiTextBlockTotal->SetScale({1, 1});
    // The loop can end with a rest left, so the final figures are set here.
    Show(0, true);
    // Not awaited, so Play ends here while the asking goes on.
    if (!rbPack.empty() && event && event->cat == LeaderboardCategory::Cartel)
        StartRoutine(FollowBoss());
}

Task<bool> XUIEventScore::FetchBoss()
{
    const Reply reply = co_await Replied(RequestRBGetOne(rbPack));
    if (reply.outcome != Outcome::Done || !event)
        co_return false;
    const std::optional<RaidBossPack> pack = ExtractRBPack(rbPack);
    // Taken before the new figures, so that onBossFallen comes only for the step from alive to
    // dead, and not if the mission's own damage had already brought the total to 0.
    const bool wasDead = IsBossDead();
    // Slot, level and time must all agree. If no boss does, the figures stay, and it still counts
    // as an answer.
    for (const MetaRaidBoss& boss : raidBossData->bosses)
        if (pack && boss.slot == pack->slot && boss.level == pack->level && boss.foundTime == pack->timeFound) {
            score.total = boss.health;
            score.limit = boss.totalHealth;
        }
    if (!wasDead && IsBossDead() && onBossFallen)
        onBossFallen();
    co_return true;
}

/// A failed request changes nothing: the next turn asks again.
Task<> XUIEventScore::FollowBoss()
{
    const double period = MetaConstsManager::metaConsts->raidBossCartelHealthUpdateTimer;
    // A period of 0 or less turns this off. The phase is looked at before each wait, so one more
    // request can follow the end of the event.
    while (period > 0 && GetPhase(*event).state == EventItem::ActiveState::Live) {
        co_await WaitUnscaled(period);
        if (co_await FetchBoss())
            Show(0, true);
    }
}

#include "frontend/missionflow/XUIEventScore.described.h"
