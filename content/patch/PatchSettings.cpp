/*
 * Takes over new settings, filling their gaps from the current ones.
 */
#include "content/patch/PatchSettings.h"

void PatchSettings::ApplyTweakPatchSettings(TweakPatchSettings tweak)
{
    // Runs once for each member named below. A retryCntMax of 0 or -1 gives way to the current
    // one, such as 75.
    const auto keepUnlessPositive = [&](auto... members) {
        ((tweak.*members = tweak.*members > 0 ? tweak.*members : (*current).*members), ...);
    };
    using Settings = TweakPatchSettings;
    keepUnlessPositive(&Settings::dnldChunkBufSize, &Settings::unpackChunkSize, &Settings::fileCopyChunkSize, &Settings::retryCntMax,
                       &Settings::retryMin, &Settings::retryMax);
    for (const auto codes : {&Settings::rcOk, &Settings::rcErr})
        if ((tweak.*codes).empty())
            tweak.*codes = (*current).*codes;
    // Comes last, because the gaps are filled from the old values.
    current = std::move(tweak);
}
