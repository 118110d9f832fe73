// BrainStand.h: lets a developer try brains on figures that fight nobody.
#pragma once

#include "engine/Component.h"

class AIBrain;
class AssetFactoryLoader;
class HitInfo;

/// A figure of the enemies' catalogue lives here, and when it has died, the next one comes out of its pool. It looks at the pointer, and
/// aims there once it is alert.
///
/// The key A alerts all figures, S puts them to sleep and C calms them; W gives them their next weapon. K shoots them, B
/// blows them away, and F freezes them.
class BrainStand final : public Component
{
    REFLECTED_OBJECT(BrainStand)

public:
    std::string enemy;
    std::vector<std::string> weapons; ///< their cards' friendly ids
    std::string addition;             ///< to its behaviour: see BehaviourText.h
    std::string child;                ///< the enemy that it carries, if there is one in its behaviour

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    Task<> Live();
    void Spawn();
    void Watch(AIBrain& living) const;
    void ObeyKeys(AIBrain& living) const;

    std::shared_ptr<AssetFactoryLoader> assets;
    Ref<AIBrain> brain;
};

/// Beside a UITextBlock: shows what goes on in the brain of the figure that was clicked last.
class BrainStatusText final : public Component
{
    REFLECTED_OBJECT(BrainStatusText)

public:
    std::string help = "Click a figure. A alerts, C calms, S puts to sleep, W changes weapons, K shoots, B blows away, F freezes.";

    void EachFrame() override;

private:
    Ref<AIBrain> brain;
};
