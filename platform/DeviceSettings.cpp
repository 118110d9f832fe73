/*
 * Rates the device's memory and speed, and reacts when memory runs short. OnCreate begins with the
 * levels saved in Preferences; when the profile is ready, ApplyTweakSheetProperties sets them anew
 * from MetaConsts: first defaults, then a row for the device's year, then an entry for its model,
 * each going before the last. Memory warnings are logged and broadcast, and one that comes while
 * unloading is forbidden is remembered for SetLowMemoryUnloadUnused.
 */
#include "platform/DeviceSettings.h"

#include "core/Core.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/platform/Application.h"
#include "engine/platform/Preferences.h"
#include "platform/PlatformEvents.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/FontFallbacks.h"
#include "vfx/EffectServices.h"

namespace
{

constexpr const char* memoryKey = "DS_DeviceCapsMemLevel";
constexpr const char* performanceKey = "DS_DeviceCapsPerfLevel";
constexpr int usualPerformance = 5;

Global<std::int64_t> residentPeak = 0;
Global<std::int64_t> allocatedAtStart = 0;
Global<bool> mayUnload = true;
Global<bool> waitsForUnload = false; ///< memory was short while nothing could be unloaded

/// The value beside the first limit that isn't exceeded.
int FindYear(std::int64_t amount, std::initializer_list<std::pair<std::int64_t, int>> limits, int otherwise)
{
    // The limits must rise, as the first that fits wins, and a limit includes its own value: among
    // those for memory, 2048 gives 2013 and 2049 gives 2014.
    const auto* found = std::ranges::find_if(limits, [amount](const auto& limit) { return amount <= limit.first; });
    return found == limits.end() ? otherwise : found->second;
}
// The level is looked up at each call, so the answer follows later changes; without an instance it
// is false.
const HookFiller shadows(EffectServices::canShowShadows, [] { return DeviceSettings::PerfIsAtLeast(Hardware::iDevice::iPadMini2); });

} // namespace

void DeviceSettings::OnCreate()
{
    memoryLevel = Preferences::GetInt(memoryKey);
    performanceLevel = Preferences::GetInt(performanceKey, usualPerformance);
    // Only the first measurement is kept, so a later instance doesn't move the baseline.
    if (allocatedAtStart == 0)
        allocatedAtStart = Device::GetMemory().allocated;
}

void DeviceSettings::WhenEnabled()
{
    Application::lowMemory->Add(Bind<&DeviceSettings::WarnOfMemory>(this));
}

void DeviceSettings::WhenDisabled()
{
    Application::lowMemory->Remove(Bind<&DeviceSettings::WarnOfMemory>(this));
}

// ---- How able the device is

bool DeviceSettings::PerfIsAtLeast(Hardware::iDevice device)
{
    const DeviceSettings* settings = NullableInstance();
    return settings && settings->performanceLevel >= Hardware::DeviceCapsPerfLevel(device);
}

Task<> DeviceSettings::OnProfileReady(int /*bootCount*/)
{
    ApplyTweakSheetProperties();
    co_return;
}

void DeviceSettings::ApplyTweakSheetProperties()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    memoryLevel = consts.devCapsMemDefaultLevelMax;
    performanceLevel = consts.devCapsPerfDefaultLevelMax;

    // The shift turns bytes into megabytes, which CategorizeByYear expects.
    year = CategorizeByYear(Device::GetMemory().total >> 20, Device::GetProcessorCount(), Device::GetProcessorFrequency());
    const std::vector<std::int32_t>& years = consts.devCapsData;
    // The list holds rows of three numbers: year, memory level, performance level. The first row
    // for the year wins, and an incomplete row at the end is never read.
    for (std::size_t i = 0; i + 2 < years.size(); i += 3)
        if (years[i] == year) {
            memoryLevel = years[i + 1];
            performanceLevel = years[i + 2];
            break;
        }

    model = Device::GetModel();
    // The bar belongs to the comparison, so that model "X1" doesn't take the entry of "X10".
    const std::string beginning = model + "|";
    for (const std::string& entry : consts.devCapsOverride) {
        const std::size_t middle = entry.find('|', beginning.size());
        if (!entry.starts_with(beginning) || middle == entry.npos)
            continue;
        // From "X1|3|6" this reads memory level 3 and performance level 6. Anything after a third
        // bar is ignored, and a part that isn't a number counts as 0.
        memoryLevel = FromText<std::int32_t>(entry.substr(beginning.size(), middle - beginning.size())).value_or(0);
        performanceLevel = FromText<std::int32_t>(entry.substr(middle + 1, entry.find('|', middle + 1) - middle - 1)).value_or(0);
        break;
    }
    FontFallbacks::devicePerformance = performanceLevel;
    for (const std::string& fonts : consts.fontFallback)
        FontFallbacks::Register(fonts);
    // Without any overrides nothing is saved, and the next OnCreate reads what was there before.
    if (consts.devCapsOverride.empty())
        return;
    Preferences::SetInt(memoryKey, memoryLevel);
    Preferences::SetInt(performanceKey, performanceLevel);
}

int DeviceSettings::CategorizeByYear(std::int64_t memory, int processors, int frequency)
{
    // Memory decides first, and the frequency or the number of processors only chooses between
    // neighbouring years. If the amount of memory isn't known, those two decide alone.
    if (memory > 1536)
        return FindYear(memory, {{2048, 2013}, {3072, 2014}, {5120, 2015}}, 2016);
    if (memory > 1024)
        return frequency < 1800 ? 2012 : 2013;
    if (memory > 768)
        return frequency < 1300 ? 2011 : 2012;
    if (memory > 0)
        return processors < 2 ? 2009 : 2010;

    // Here -1 stands for an unknown value. If one of the two is unknown, the maximum picks the
    // other; if both are, the year is -1.
    const int byProcessors = FindYear(processors, {{0, -1}, {1, 2008}, {3, 2011}}, 2012);
    const int byFrequency =
        FindYear(frequency, {{0, -1}, {528, 2008}, {620, 2009}, {1020, 2010}, {1220, 2011}, {1520, 2012}, {2020, 2013}}, 2014);
    if (byProcessors == -1 || byFrequency == -1)
        return std::max(byProcessors, byFrequency);
    // The mean is rounded down: 2 processors give 2011 and a frequency of 1300 gives 2012, which
    // makes 2011.
    return (byProcessors + byFrequency) / 2;
}

// ---- Memory

DeviceSettings::MemStats DeviceSettings::GetMemStats()
{
    const MemoryStatistics now = Device::GetMemory();
    // The peak is raised only when somebody asks, so a higher use between two calls goes
    // unnoticed.
    residentPeak = std::max(*residentPeak, now.resident);
    return {now, residentPeak, allocatedAtStart};
}

void DeviceSettings::WarnOfMemory()
{
    const MemStats memory = GetMemStats();
    const auto megabytes = [](std::int64_t bytes) { return fmt::format("{:05.1f}", double(bytes) / (1 << 20)); };
    Log::Warning(fmt::format("MemoryWarning! c:{},gc:{},al:{},re:{},thd:{},avl:{},phy:{},dv:{}", memoryWarnings++,
                             megabytes(memory.allocated), megabytes(memory.allocated), megabytes(memory.reserved),
                             megabytes(memory.threshold), megabytes(memory.available), megabytes(memory.resident), Device::GetModel()));
    waitsForUnload = !mayUnload;
    // The event carries 32 bits, so larger amounts are capped: 3 GB are reported as 2147483647
    // bytes.
    constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max();
    PlatformEvents::memoryWarned->Broadcast("PlatformEvents::memoryWarned", static_cast<std::int32_t>(std::min(memory.resident, most)));
}

void DeviceSettings::SetLowMemoryUnloadUnused(bool unloadUnused, bool processDelayedUnloads)
{
    // Has to read the flag before it is cleared below. Each call ends the waiting, whether or not
    // it starts an unload.
    if (unloadUnused && processDelayedUnloads && waitsForUnload)
        World::StartTask(Core::UnloadUnusedAssets());
    mayUnload = unloadUnused;
    waitsForUnload = false;
}

#include "platform/DeviceSettings.described.h"
