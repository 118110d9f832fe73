// PatchSettings.h: how patches are fetched and applied, as the server tunes it.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/GlobalState.h"

struct TweakPatchSettings {
    std::int32_t dnldChunkBufSize = 65'536;  ///< bytes that are read from a local patch at a time
    std::int32_t unpackChunkSize = 65'536;   ///< bytes that are unpacked at a time
    std::int32_t fileCopyChunkSize = 65'536; ///< bytes of the pack's files that are read or written at a time
    std::int32_t yieldAfterMs = 16;          ///< of patching in each frame

    std::int32_t retryCntMax = 75; ///< attempts to download a file
    float retryMin = 7;            ///< how long each may take, in seconds: from the least
    float retryMax = 60;           ///< to the most
    float retryGoodStep = 1;       ///< less for each piece that arrives
    float retryBadStep = 5;        ///< more for each attempt that fails

    std::vector<std::int32_t> rcOk{200, 206};  ///< HTTP codes of files that have arrived
    std::vector<std::int32_t> rcErr{403, 404}; ///< and of those that won't come

    bool crcCheckDnld = true; ///< whether what arrives is checked
    bool crcCheckFile = true; ///< and the files that come of it
};

class PatchSettings
{
public:
    /// Each ApplyInfo begins with a copy.
    static inline Global<TweakPatchSettings> current;

    /// Keeps what would be empty or 0 now, such as for a constant that the server doesn't know: with steps of 0 bytes nothing would ever
    /// move. Only yieldAfterMs and the steps of the time may be 0.
    static void ApplyTweakPatchSettings(TweakPatchSettings tweak);
};
