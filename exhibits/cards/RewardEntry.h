// RewardEntry.h: developers type what they want to have.
#pragma once

#include "engine/Component.h"

/// Beside an XUITextEntry. The player gets what is typed there, such as "commodityCash:100".
class RewardEntry final : public Component
{
    REFLECTED_OBJECT(RewardEntry)

public:
    void WhenStarted() override;

private:
    void Send();
};
