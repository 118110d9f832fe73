/*
 * Checks how a device is sorted by year, how levels for memory and performance follow from it, and
 * what happens when memory runs short. The levels come from defaults, then from a table by year,
 * then from overrides by model, each going before the one ahead of it. They take effect through
 * ApplyTweakSheetProperties, so a test changes the constants first and applies them afterwards.
 * The last test drives memory warnings through the application's event and watches the events that
 * follow.
 */
#include "platform/DeviceSettings.h"

#include "core/Core.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/platform/Application.h"
#include "platform/PlatformEvents.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/FontFallbacks.h"

namespace
{

TEST(DeviceSettingsTest, KnowsTheAgeOfADevice)
{
    // Memory is in MiB and its limits are inclusive: 2048 still gives 2013, 2049 gives 2014. At
    // 1024 the frequency decides, with 1299 giving 2011 and 1300 giving 2012. A zero leaves the
    // decision to the other values, and three zeros give -1.
    const struct {
        int memory, processors, frequency, year;
    } cases[] = {
        {768, 1, 0, 2009},  {512, 2, 0, 2010},  {1024, 4, 1299, 2011}, {1024, 4, 1300, 2012}, {1536, 4, 1800, 2013},
        {2048, 1, 0, 2013}, {2049, 1, 0, 2014}, {5121, 1, 0, 2016},    {0, 4, 1500, 2012},    {0, 2, 2500, 2012},
        {0, 0, 528, 2008},  {0, 1, 0, 2008},    {0, 0, 0, -1},
    };
    for (const auto& [memory, processors, frequency, year] : cases)
        EXPECT_EQ(DeviceSettings::CategorizeByYear(memory, processors, frequency), year) << memory << " " << processors << " " << frequency;
}

TEST(DeviceSettingsTest, TheServerDecides)
{
    World::Reset();
    const auto levels = [] {
        const DeviceSettings& settings = *DeviceSettings::Instance();
        return fmt::format("{} {}", settings.DeviceCapsMemLevel(), settings.DeviceCapsPerfLevel());
    };
    const auto apply = [&] {
        DeviceSettings::Instance()->ApplyTweakSheetProperties();
        return levels();
    };
    EXPECT_EQ(levels(), "0 5");
    EXPECT_TRUE(DeviceSettings::Instance()->UseSmallMemoryModel());
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.devCapsMemDefaultLevelMax = 1;
    consts.devCapsPerfDefaultLevelMax = 6;
    EXPECT_EQ(apply(), "1 6");
    // Level 6 lies between these two devices, which pins down both comparisons.
    EXPECT_TRUE(DeviceSettings::PerfIsAtLeast(Hardware::iDevice::iPad4));
    EXPECT_TRUE(DeviceSettings::PerfIsLessThan(Hardware::iDevice::iPadMini2));
    // The shift turns bytes into the MiB that CategorizeByYear expects.
    const int year =
        DeviceSettings::CategorizeByYear(Device::GetMemory().total >> 20, Device::GetProcessorCount(), Device::GetProcessorFrequency());
    // Groups of three: year, memory level, performance level. The first group for the device's own
    // year counts, so the result is 2 and 7, not 9 and 9.
    consts.devCapsData = {1990, 8, 8, year, 2, 7, year, 9, 9};
    EXPECT_EQ(apply(), "2 7");
    const std::string model = Device::GetModel();
    // Entries read model, memory, performance. Another model and incomplete entries are passed
    // over, and the first complete one wins, so 3 and 8 go before 4 and 9.
    consts.devCapsOverride = {"Other|5|5", model, model + "|3", model + "|3|8", model + "|4|9"};
    EXPECT_EQ(apply(), "3 8");
    // A level that isn't a number counts as 0, and the trailing bar does no harm.
    consts.devCapsOverride = {model + "|many|9|"};
    EXPECT_EQ(apply(), "0 9");

    EXPECT_EQ(DeviceSettings::Instance()->DeviceCapsYear(), year);
    EXPECT_EQ(DeviceSettings::Instance()->DeviceCapsModel(), model);
    EXPECT_EQ(*FontFallbacks::devicePerformance, 9);

    // The next run begins with them.
    World::DestroyImmediate(DeviceSettings::Instance());
    // A new instance starts with the last applied levels instead of 0 and 5.
    EXPECT_EQ(levels(), "0 9");
}

TEST(DeviceSettingsTest, WarnsWhenMemoryRunsShort)
{
    World::Reset();
    DeviceSettings::Create();
    std::int64_t told = 0;
    PlatformEvents::memoryWarned->Add(Bind([&](std::int32_t resident) { told = resident; }));
    int unloads = 0;
    Core::unloadingUnusedAssets->Add(Bind([&] { ++unloads; }));
    const LogCapture log;
    Application::lowMemory->Broadcast("");
    EXPECT_TRUE(log.Has("MemoryWarning! c:0,gc:", LogLevel::Warning));
    EXPECT_GT(told, 0);
    EXPECT_GE(DeviceSettings::GetMemStats().residentPeak, told);

    // The count of unloads is never set back, so the one call that expects true has to be the
    // last.
    const auto allowUnload = [&](bool allowed) {
        DeviceSettings::SetLowMemoryUnloadUnused(allowed, true);
        World::Frame(0);
        return unloads > 0;
    };
    EXPECT_FALSE(allowUnload(false));
    EXPECT_FALSE(allowUnload(true)) << "Memory was never short meanwhile";
    EXPECT_FALSE(allowUnload(false));
    // A warning that arrives while unloading is forbidden is remembered, and the unload follows in
    // the frame after it is allowed again.
    Application::lowMemory->Broadcast("");
    EXPECT_TRUE(log.Has("c:1,"));
    EXPECT_TRUE(allowUnload(true));
}

} // namespace
