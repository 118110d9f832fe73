// UINotifyCounts.h: how many new things wait behind a button, for its badge.
#pragma once

#include "engine/Reflect.h"

struct UINotifyCounts {
    REFLECTED(UINotifyCounts)

    std::int64_t info = 0;
    std::int64_t alert = 0;
    std::int64_t infoState = 0;
    std::int64_t alertState = 0;

    void Add(const UINotifyCounts& donor)
    {
        info += donor.info;
        alert += donor.alert;
        infoState += donor.infoState;
        alertState += donor.alertState;
    }
    std::int64_t GetTotal() const { return info + alert + infoState + alertState; }
};
