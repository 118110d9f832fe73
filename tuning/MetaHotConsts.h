// MetaHotConsts.h: the few constants that the server can change in a running game: "HotTweak….JSON".
#pragma once

#include "engine/GlobalState.h"
#include "tuning/MetaABTest.h"

class IDataFileProvider;

struct MetaHotConsts {
    REFLECTED(MetaHotConsts)

    std::int32_t tweakVersion = 0;
    MetaABTestInt testVar1;
    MetaABTestString testVar2;

    // The next maintenance: see MaintenanceSchedule.
    std::string scheduleDownDate;         ///< as in "2024-03-01", on the server's clock; empty if there is none
    std::int32_t scheduleDownTime = 0;    ///< in seconds after midnight
    std::int32_t scheduleDownMinutes = 0; ///< how long it takes
};

class MetaHotConstsManager
{
public:
    static inline Global<MetaHotConsts> metaConsts;

    /// Requests the file.
    static void LoadData(IDataFileProvider& provider);
    /// The server has sent new ones. Throws JsonError, and changes nothing, if they can't be read.
    static void UpdateData(std::string_view json);

    /// See MetaConstsManager.
    static void ConcreteABTests();
};
