// XUIEventScore.h: what a mission of a live event has brought. It's counted into the total of the player or his cartel, or out of a boss's
// health.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/Callback.h"
#include "engine/Task.h"
#include "frontend/cards/BarParts.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class MissionInstance;
class TimelineController;
class UIBorder;
class UIElement;
class UITextBlock;
class XUIOverkillBar;
class XUIProgressBar;
struct EventItem;

/// What a moment of the count shows.
struct EventScoreView {
    std::int64_t score = 0;
    std::int64_t total = 0; ///< points, or the boss's health
    std::int64_t overkill = 0;

    bool operator==(const EventScoreView&) const = default;
};
struct EventScore {
    std::int64_t score = 0; ///< of the mission: medals or damage
    std::int64_t total = 0; ///< with it
    std::int64_t limit = 0; ///< of a boss's health; 0 for no boss
    std::int64_t overkill = 0;
    std::int64_t overkillThreshold = 0;
    bool counts = true; ///< not for who came into his cartel after the event had begun

    /// While so many of the score are still to be counted.
    EventScoreView At(std::int64_t rest) const;
    /// How long the count takes, in seconds.
    float GetLength() const;
};

class XUIEventScore final : public Widget
{
    REFLECTED_OBJECT(XUIEventScore)

public:
    /// Its damage to the boss, or its medals. 0 if the server didn't accept it.
    static std::int64_t GetScore(const MissionInstance& mission);
    /// With what is known.
    void Populate(std::shared_ptr<MissionInstance> newMission);
    /// Asks what the others have done, and ends when all is counted. From then on it follows a boss whom others fight, too.
    Task<> Play();
    /// Whoever has beaten him.
    bool IsBossDead() const { return !rbPack.empty() && score.total <= 0; }
    Callback<void()> onBossFallen; ///< by somebody else's hand

    Ref<UITextBlock> uiTextBlockScorePrompt;
    Ref<UITextBlock> uiTextBlockScore;
    Ref<UIElement> uiElementTotal;
    Ref<UITextBlock> uiTextBlockTotalPrompt;
    Ref<UITextBlock> uiTextBlockTotal;
    Ref<UIElement> uiElementNoScore; ///< why it doesn't count
    Ref<XUIProgressBar> progressBarHealth;
    Ref<UIElement> uiElementRaidBossHealthFilled; ///< as wide as the filled part of that
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderRaidBossHealthGlow;
    Ref<XUIOverkillBar> overkillBar;
    MARKED(SafeUIAttribute) Ref<TimelineController> zombieScoreTimeline; ///< with the ranges "Default", and "Play" while it counts

    void EachFrame() override;

private:
    void Fill();
    void ShowCounting(bool isCounting) const;
    void Show(std::int64_t rest, bool withSound);
    /// Whether the server has told.
    Task<bool> FetchBoss();
    Task<> FollowBoss();

    std::shared_ptr<MissionInstance> mission;
    std::shared_ptr<const EventItem> event;
    std::string rbPack;
    BarParts::Glow glow;
    EventScore score;
    EventScoreView shown;
    double lastTallySound = 0; ///< in unscaled time
    std::string sprite;
};
