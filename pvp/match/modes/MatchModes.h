// MatchModes.h: the phases of a match. PVPMatch::Mode has their numbers, and each goes on to the next by itself.
#pragma once

#include "engine/Tween.h"
#include "flow/logic/LogicMode.h"
#include "pvp/match/PVPMatch.h"
#include "ui/framework/lookup/UIHelper.h"

class MatchMode : public LogicMode
{
public:
    explicit MatchMode(PVPMatch& match) : match(match) {}

protected:
    void DoBegin(int prevMode) override;
    void DoEnd(int nextMode) override;

    PVPMatch& match; ///< whose modes they are
};

/// Until the level is there.
class MatchMode_Lobby final : public MatchMode
{
    using MatchMode::MatchMode;
    void Begin(int prevMode) override;
    void End(int nextMode) override;
};

/// The players look at the level, and wait for each other before the first round.
class MatchMode_MissionIntro final : public MatchMode
{
    using MatchMode::MatchMode;
    void Begin(int prevMode) override;
    void Update() override;
    /// Whether they have agreed on when to begin, or the player waits no longer.
    bool AgreeOnStart();
    void ShowWaiting(bool show);
    void End(int nextMode) override;
    /// The server hears from the lobby's owner when the first round begins.
    void TellStart();

    DateTime opponentUpdate; ///< when the other one was last heard of as it began
    bool isAgreed = false;
    bool isWaitingShown = false;
    bool isTold = false;
    std::shared_ptr<RequestHandle> request;
};

class MatchMode_MissionPlay final : public MatchMode
{
    using MatchMode::MatchMode;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
};

class MatchMode_MissionWaitKillResponse final : public MatchMode
{
public:
    using MatchMode::MatchMode;
    /// The server has told how the round stands.
    void OnRoundEndResponse();

private:
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    void ChangeSpeed(float from, float to, float seconds, Ease ease);

    bool hasResponse = false;
    bool isLeaving = false;
    Tween speed; ///< of the kill camera
};

/// Who has won the round. Meanwhile the server begins the next one.
class MatchMode_MissionWaitRoundEnd final : public MatchMode
{
    using MatchMode::MatchMode;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    /// Whether it does. One of the two asks it to.
    bool CanAdvance();
    bool IsBannerDue(bool isWon) const;

    bool isResultShown = false;
    std::optional<UIHelper::ServerWaitScope> wait;
    TaskHandle restart;
    double nextRequest = 0; ///< in seconds of real time
};

class MatchMode_MissionOutro final : public MatchMode
{
    using MatchMode::MatchMode;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
};

/// The last shot is seen to its end.
class MatchMode_MissionMatchEnd final : public MatchMode
{
    using MatchMode::MatchMode;
    void Begin(int prevMode) override;
    void Update() override;
};

class MatchMode_MissionMatchResumedEnded final : public MatchMode
{
    using MatchMode::MatchMode;
    void Update() override;
};
