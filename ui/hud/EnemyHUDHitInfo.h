// EnemyHUDHitInfo.h: what a hit has earned, as a panel where it was: another look for score messages.
#pragma once

#include <span>

#include "flow/sessions/MissionOrder.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/hud/ScoreMessageHandler.h"

class HitInfo;
class TimelineThread;
class UIRoot;
class UITextBlock;

/// The timeline on its object gives it back to its pool when it has played.
class EnemyHUDHitInfo final : public Widget
{
    REFLECTED_OBJECT(EnemyHUDHitInfo)

public:
    static constexpr int frameOrder = MissionOrder::hudMarkers;

    Ref<UIRoot> uiRoot;                                  ///< without a camera of its own
    std::vector<Ref<UITextBlock>> uiTextBlockScreenName; ///< a line for each message; those beyond them don't show
    std::vector<Ref<TimelineThread>> timelineThreads;    ///< one for each line, which plays only if that has a message
    bool constrainToScreen = true;

    /// Whether it's made of known bits alone: see HitTag.
    static constexpr bool IsValidHitInfoTag(int tag) { return (tag & ~0xFE) == 0; }

    /// It begins anew there, without a text.
    void Init(Vector3 position);
    void Init(const HitInfo& hit);
    /// An empty message leaves its line blank. Nothing if there is no such line.
    void SetHitMessage(int line, std::string_view message, Color colour);
    void DisplayScoreMessages(Vector3 position, std::span<const ScoreMessageHandler::Message> messages);

    void EachFrameLate() override;

private:
    Vector3 worldPos;
};
