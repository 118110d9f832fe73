/*
 * Reads the build's settings from the package when they are first asked for, and edits the list of
 * packs for each variant. An entry holds the variant, then "|" and the packs joined by "+".
 * ContentPackGroups takes it apart, UpdateSerializedVariantPacks writes it, and
 * AddOrRemoveContentPack uses both.
 */
#include "flow/boot/ZubBuildSettings.h"

#include <ranges>

#include <fmt/format.h>

#include "core/StringHelper.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace
{

Global<std::optional<ZubBuildSettings>> instance; ///< once somebody has asked

/// "full|common+island" is the variant "full".
bool IsOfVariant(std::string_view entry, std::string_view variant)
{
    // Without a "|" the whole entry is compared, so "full" also matches the variant "full", but
    // "fuller|common" doesn't.
    return entry.substr(0, entry.find('|')) == variant;
}

} // namespace

ZubBuildSettings& ZubBuildSettings::Instance()
{
    if (!*instance) {
        // The defaults go in first. If the file is missing or can't be parsed they stay, and later
        // calls don't read it again.
        instance->emplace();
        try {
            if (const auto text = Files::Read(Files::packageFolder / "ZubBuildSettings.json"))
                instance = ZubJson::ToObject<ZubBuildSettings>(*text, ZubJson::JsonLib::VantorJson);
        } catch (const std::exception&) {
            Log::Exception("ZubBuildSettings");
        }
    }
    return **instance;
}

std::vector<std::string> ZubBuildSettings::ContentPackGroups(std::string_view variant) const
{
    std::vector<std::string_view> packs;
    for (const std::string& entry : deployVariantToContentPackages)
        if (const auto parts = StringHelper::Split(entry, "|"); parts.size() == 2 && parts[0] == variant)
            packs = StringHelper::SplitParts(parts[1], "+");
    return {packs.begin(), packs.end()};
}

void ZubBuildSettings::UpdateSerializedVariantPacks(const std::string& variant, const std::vector<std::string>& packs)
{
    const auto found =
        std::ranges::find_if(deployVariantToContentPackages, [&](const std::string& entry) { return IsOfVariant(entry, variant); });
    std::string& entry = found == deployVariantToContentPackages.end() ? deployVariantToContentPackages.emplace_back() : *found;
    // Without packs the entry is the bare variant, which ContentPackGroups reads as an empty list.
    entry = packs.empty() ? variant : fmt::format("{}|{}", variant, fmt::join(packs, "+"));
}

void ZubBuildSettings::AddOrRemoveContentPack(const std::string& variant, const std::string& pack, const std::vector<std::string>& all,
                                              bool add)
{
    std::vector<std::string> packs = ContentPackGroups(variant);
    if (!add)
        std::erase(packs, pack);
    else if (std::ranges::find(packs, pack) == packs.end())
        packs.push_back(pack);
    // Done when removing, too. With "common" and "old" in the entry and only "common" and "island"
    // in all, adding "island" leaves "common" and "island".
    std::erase_if(packs, [&](const std::string& each) { return std::ranges::find(all, each) == all.end(); });
    UpdateSerializedVariantPacks(variant, packs);
}

#include "flow/boot/ZubBuildSettings.described.h"
