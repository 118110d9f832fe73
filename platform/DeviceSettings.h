// DeviceSettings.h: how much the game may ask of the device.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/platform/Device.h"
#include "platform/Hardware.h"

/// The server decides, by the age of the device or by its model. Before the first login it is taken for a small one.
class DeviceSettings final : public MonoSingletonAuto<DeviceSettings>, public IGameFlow
{
    REFLECTED_OBJECT(DeviceSettings)

public:
    /// 0 for devices with little memory.
    int DeviceCapsMemLevel() const { return memoryLevel; }
    /// From 0 to 9, the fastest.
    int DeviceCapsPerfLevel() const { return performanceLevel; }
    /// Whether the game leaves out what isn't needed, and uses the small forms of the rest.
    bool UseSmallMemoryModel() const { return memoryLevel == 0; }
    /// The year in which such devices were usual, and the model, as the server has judged them: -1 and empty before the first login.
    int DeviceCapsYear() const { return year; }
    const std::string& DeviceCapsModel() const { return model; }

    /// Whether it's as fast as that one. Where nothing is known it isn't.
    static bool PerfIsAtLeast(Hardware::iDevice device);
    static bool PerfIsLessThan(Hardware::iDevice device) { return !PerfIsAtLeast(device); }

    /// How many of its pixels a device draws as one, in each direction.
    static constexpr float screenResolutionScalar = 1;

    /// Takes the levels from the server's constants, as after each login, and the fonts for scripts that the game's own lack. If the
    /// constants list models, the next run begins with the same levels.
    void ApplyTweakSheetProperties();

    /// The year in which such devices were usual, from 2008 to 2016; -1 if nothing is known. Memory is in MiB and 0 if it's unknown, as is
    /// the frequency, in megahertz.
    static int CategorizeByYear(std::int64_t memory, int processors, int frequency);

    // ---- Memory

    /// In bytes, like the others.
    struct MemStats : MemoryStatistics {
        std::int64_t residentPeak = 0;     ///< the most that was found in this run
        std::int64_t allocatedAtStart = 0; ///< before the first scene
    };
    static MemStats GetMemStats();
    /// Whether what nobody uses may be unloaded when the system runs short of memory. What has waited for that is unloaded now, if asked
    /// for.
    static void SetLowMemoryUnloadUnused(bool unloadUnused, bool processDelayedUnloads);

    void OnCreate() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    Task<> OnProfileReady(int bootCount) override;

private:
    void WarnOfMemory();

    int memoryLevel = 0;
    int performanceLevel = 0;
    int year = -1;
    std::string model;
    int memoryWarnings = 0;
};
