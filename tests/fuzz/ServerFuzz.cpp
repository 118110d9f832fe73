#include "engine/Json.h"
#include "server/LiveTweakItem.h"
#include "tests/fuzz/Fuzz.h"

FUZZ(LiveTweak)
{
    try {
        const LiveTweakItem tweak(FromJson<SSLiveTweakInfo>(input));
        if (tweak.GetIsActive() && !tweak.GetIsScheduled())
            std::abort();
    } catch (const JsonError&) {
    } catch (const std::invalid_argument&) {
    }
}
