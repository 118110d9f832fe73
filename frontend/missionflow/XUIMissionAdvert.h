// XUIMissionAdvert.h: the film that a mission's result offers now and then: it doubles what the mission has brought, or pays for another
// try.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "ui/framework/lookup/Widget.h"

class MissionInstance;
class XUIPurchaseButton;

/// The server's constants say after how many victories or defeats.
class XUIMissionAdvert final : public Widget
{
    REFLECTED_OBJECT(XUIMissionAdvert)

public:
    enum class AdWatchType { None, DoubleRewards, FreeRetry };

    /// Once for each result.
    void Populate(const MissionInstance& mission, bool canRestart, std::int64_t energyCost);
    AdWatchType GetType() const { return type; }
    /// Whether he gets what it's for. Doubled rewards he has seen then.
    Task<bool> Watch();
    /// Asks him once whether he really wants to leave without what he could double.
    Task<> Remind();

    Ref<XUIPurchaseButton> buttonAdAction;
    TRANSIENT Callback<void()> onClick;

protected:
    void WhenBound() override;

private:
    static AdWatchType Choose(const MissionInstance& mission, bool canRestart, std::int64_t energyCost);

    AdWatchType type = AdWatchType::None;
    std::int64_t cash = 0; ///< that the mission has brought
    bool isReminded = false;

    // Since the program began.
    static inline Global<std::int32_t> victories = 0;
    static inline Global<std::int32_t> defeats = 0;
};
