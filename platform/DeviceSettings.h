// DeviceSettings.h: how much the game may ask of the device.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"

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

    /// Takes the levels from the server's constants, as after each login. If these list models, the next run begins with the same levels.
    void ApplyTweakSheetProperties();

    /// The year in which such devices were usual, from 2008 to 2016; -1 if nothing is known. Memory is in MiB and 0 if it's unknown, as is
    /// the frequency, in megahertz.
    static int CategorizeByYear(std::int64_t memory, int processors, int frequency);

    void OnCreate() override;
    Task<> OnProfileReady(int bootCount) override;

private:
    int memoryLevel = 0;
    int performanceLevel = 0;
};
