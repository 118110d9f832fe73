// GuardDrill.h: lets a developer watch how guards walk and take cover.
#pragma once

#include <vector>

#include "engine/Component.h"

class AIBrain;

/// In a level: plays a scenario without a mission.
///
/// The key A alerts everybody, C calms them, and N sends them to other covers. E opens the exit, and one leaves by it. His spawn point then
/// makes another one.
class GuardDrill final : public Component
{
    REFLECTED_OBJECT(GuardDrill)

public:
    std::string level; ///< in which this stands
    std::string region;
    std::string scenario;
    std::string exit; ///< the name of that cover

    void WhenStarted() override;
    void EachFrame() override;

private:
    Task<> Begin();
    void SendOneAway(const std::vector<AIBrain*>& guards);
    bool IsLeaving(const AIBrain& guard) const;
    void OpenExit(bool open) const;

    TRANSIENT Ref<AIBrain> leaver; ///< until he has gone
};
