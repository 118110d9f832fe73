/*
 * Once a frame, UpdateHeatAndDirection measures how far the nearest opponent stands from the line
 * of aim, and passes that on twice: to an arrow that shows for a moment at intervals, and to two
 * bars that grow at a steady rate. Begin has to come first, as the bars stay hidden while the
 * sample rate is 0. The arrow and the bars keep their own timers, which advance by the frame's
 * time. GetArrow reads the visibility that UpdateArrow set last, so the lesson points at what is
 * really on screen.
 */
#include "pvp/hud/MatchHeat.h"

#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "player/ProfileManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/ReplicaManager.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIImage.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "world/player/PlayerController.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float innerDistance = 4, outerDistance = 32; // In metres: the heat is full up to the first, and nothing beyond the second.
constexpr float holdTime = 0.5f;                       // Of an arrow, in seconds.

// The number of matches played picks the entry. With three entries, a player with two matches
// behind him gets the last one, and with three he gets the usual 4 seconds. Infinity keeps the
// wait from ever reaching the interval outside of play.
float GetArrowInterval(const PVPMatch& match)
{
    constexpr float usual = 4;
    if (!match.MatchPlayModeActive())
        return std::numeric_limits<float>::infinity();
    const ProfileManager& player = *ProfileManager::Instance();
    const std::int64_t played =
        player.Commodity("commodityWinPvP") + player.Commodity("commodityLosePvP") + player.Commodity("commodityDrawPvP");
    const std::vector<float>& intervals = MetaConstsManager::metaConsts->pvpDirectionFreq;
    return played >= 0 && played < std::ssize(intervals) ? intervals[static_cast<std::size_t>(played)] : usual;
}

} // namespace

void MatchHeat::Begin(float newSampleRate)
{
    sampleRate = newSampleRate;
    directionWait = directionFade = 0;
    hasToldNear = hasToldArrow = isLessonCancelled = false;
    lessonArrow.reset();
}

std::optional<MatchHeat::Measurement> MatchHeat::Measure(const PVPMatch& match)
{
    PlayerController* player = PlayerController::GetActivePlayer();
    const Camera* camera = PlayerController::GetMainCamera();
    const std::optional<Ray> aim = player ? player->GetAimRay() : std::nullopt;
    if (!aim || !camera)
        return std::nullopt;
    std::optional<Measurement> nearest;
    for (const MetaPvPProfile& profile : match.PVPSearch()->profiles) {
        const IPVPReplica* replica =
            profile.team == match.GetTeam(match.MyKey()) ? nullptr : ReplicaManager::Instance()->ReplicaInterface(profile.ReplicaKey());
        CharController* figure = replica && replica->Brain() ? replica->Brain()->OwnerChar() : nullptr;
        if (!figure)
            continue;
        const Vector3 place = (figure->GetGameRootPos() + figure->GetHeadPos()) / 2;
        // Taking away the part along the aim leaves the distance at a right angle to it. For an
        // aim along z and an offset of (3, 4, 50), (3, 4, 0) is left, which is 5 metres.
        const float distance = Length(place - aim->origin - Project(place - aim->origin, aim->direction));
        if (nearest && nearest->distance <= distance)
            continue;
        const Transform& eye = camera->GetTransform();
        const Vector3 way = place - eye.GetPosition();
        const float right = Dot(eye.GetRight(), way), up = Dot(eye.GetRotation() * Vector3::up, way);
        // The larger offset decides: 3 to the left and 2 up gives Left. Equal ones count as above
        // or below.
        const Side side = std::abs(right) > std::abs(up) ? (right < 0 ? Side::Left : Side::Right) : up < 0 ? Side::Below : Side::Above;
        nearest = {side, distance};
    }
    return nearest;
}

void MatchHeat::UpdateHeatAndDirection(const PVPMatch& match)
{
    const std::optional<Measurement> seen = Measure(match);
    const float distance = seen ? seen->distance : std::numeric_limits<float>::infinity();
    // Within 8 metres. The result is kept as the flag, so the event is sent again in later frames
    // until it is accepted.
    if (distance <= outerDistance / 4 && !hasToldNear)
        hasToldNear = GameHUDManager::Instance()->ProcessEvent("OnNearTarget");
    // A distance of 0 is within innerDistance, so it neither starts an arrow nor cancels the
    // lesson.
    UpdateArrow(match, seen.value_or(Measurement{.distance = 0})); // Nobody to point at.
    // At 18 metres the heat is 1 - 14 / 28 = 0.5. An infinite distance is clamped and gives 0.
    UpdateBars(1 - std::clamp((distance - innerDistance) / (outerDistance - innerDistance), 0.f, 1.f));
}

void MatchHeat::UpdateArrow(const PVPMatch& match, const Measurement& seen)
{
    constexpr float lessonTime = 7; // in seconds
    directionWait += Time::delta;
    // This comes before the loop that sets the visibility, so that the lesson's arrow goes in the
    // same frame in which it stops being true.
    if (lessonArrow && seen.distance > innerDistance && seen.side != *lessonArrow) {
        directionFade = 0;
        lessonArrow.reset();
        isLessonCancelled = true;
    }
    if (directionWait >= GetArrowInterval(match)) {
        // The wait restarts even if the aim is too close for an arrow, so the next chance comes a
        // whole interval later.
        directionWait = 0;
        if (seen.distance > innerDistance) {
            direction = seen.side;
            directionFade = holdTime;
        }
    }
    for (std::size_t i = 0; i < uiImagesDirection.size(); ++i) {
        UIImage& arrow = *uiImagesDirection[i];
        const bool isShown = directionFade > 0 && i == static_cast<std::size_t>(direction);
        arrow.SetVisibility(isShown ? Visible : Hidden);
        // Above half a second the quotient is capped, so an arrow held longer stays opaque and
        // fades only at its end.
        if (isShown)
            arrow.SetVertexColour({1, 1, 1, std::min(directionFade / holdTime, 1.f)});
    }
    if (directionFade <= 0)
        return;
    if (!hasToldArrow && GameHUDManager::Instance()->ProcessEvent("OnDirArrow")) {
        hasToldArrow = true;
        lessonArrow = direction;
        // The first arrow whose event is accepted gets 0.5 + 7 seconds.
        directionFade += lessonTime;
    }
    directionFade = std::max(directionFade - Time::delta, 0.f);
    // Held at 0 while an arrow shows, so the interval counts from its end.
    directionWait = 0;
}

void MatchHeat::UpdateBars(float heat)
{
    uiElementHeat->SetVisibility(sampleRate > 0 ? Visible : Hidden);
    if (sampleRate <= 0)
        return;
    if (heatTime >= sampleRate) {
        heatTime = display = 0;
        // No heat still fills half of the bars, and full heat all of them. The colour below uses
        // the upper half: cold at 0.5, hot at 1.
        displayTarget = 0.5f + heat / 2;
        heatFade = 1;
    }
    Color colour = Lerp(colourCold, colourHot, (display - 0.5f) * 2);
    colour.a = heatFade;
    for (UIImage* bar : {&*uiImageHeatL, &*uiImageHeatR}) {
        bar->SetFillAmount(display);
        bar->SetVertexColour(colour);
    }
    // A full bar takes half the sample time, but at most half a second: 0.3 seconds at a rate of
    // 0.6, and 0.5 at a rate of 2. So it is done before the next sample, and the fade of one
    // second can start.
    display = std::min({displayTarget, display + Time::delta / std::min(sampleRate / 2, 0.5f), 1.f});
    heatFade = display < displayTarget ? 1 : std::max(heatFade - Time::delta, 0.f);
    heatTime += Time::delta;
}

TutorialPlace MatchHeat::GetArrow(const PVPMatch& match) const
{
    using enum FocusOrientation;
    constexpr std::array sides{BottomRight, TopRight, TopLeft, Left}; // Of the arrows, by Side.
    if (match.UIMatchRound() != 1 || isLessonCancelled)
        return {.hidesMessage = true};
    for (std::size_t i = 0; i < std::min(uiImagesDirection.size(), sides.size()); ++i)
        if (uiImagesDirection[i]->GetVisibility() == Visible)
            return {.element = uiImagesDirection[i], .side = sides[i]};
    return {.hidesMessage = true};
}

#include "pvp/hud/MatchHeat.described.h"
