#include "content/patch/PatchSettings.h"

void PatchSettings::ApplyTweakPatchSettings(TweakPatchSettings tweak)
{
    for (const auto size :
         {&TweakPatchSettings::dnldChunkBufSize, &TweakPatchSettings::unpackChunkSize, &TweakPatchSettings::fileCopyChunkSize})
        if (tweak.*size < 1)
            tweak.*size = (*current).*size;
    for (const auto codes : {&TweakPatchSettings::rcOk, &TweakPatchSettings::rcErr})
        if ((tweak.*codes).empty())
            tweak.*codes = (*current).*codes;
    current = std::move(tweak);
}
