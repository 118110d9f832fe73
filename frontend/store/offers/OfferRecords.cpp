/*
 * Keeps a player's offers as JSON in his own file. Standard exceptions while reading or writing
 * end as warnings in the log, so a broken file costs the player's records but doesn't stop the
 * game.
 */
#include "frontend/store/offers/OfferRecords.h"

#include "core/StringHelper.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "player/PlayerFile.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr const char* fileName = "offers";

} // namespace

OfferRecords OfferRecords::Load()
{
    const std::int32_t version = MetaConstsManager::metaConsts->dynamicOfferCacheVersion;
    try {
        if (const std::optional<std::string> text = Files::Read(GetPlayerFile(fileName))) {
            auto records = ZubJson::ToObject<OfferRecords>(*text, ZubJson::JsonLib::MapperJson);
            // Records of any other version are dropped, so changing the constant makes devices
            // start afresh.
            if (records.version == version)
                return records;
        }
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("The player's offers are forgotten: {}", error.what()));
    }
    OfferRecords none;
    // The empty records must carry the current version, or the next Load would drop what was saved
    // from them.
    none.version = version;
    return none;
}

void OfferRecords::Save() const
{
    try {
        Files::Replace(GetPlayerFile(fileName), ZubJson::ToJson(*this, ZubJson::JsonLib::MapperJson));
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("The player's offers can't be kept: {}", error.what()));
    }
}

// The pointer leads into the vector itself: changes through it are kept, but adding or removing
// offers can make it invalid.
KeptOffer* OfferRecords::Find(std::vector<KeptOffer>& offers, std::string_view type)
{
    const auto found = std::ranges::find_if(offers, [&](const KeptOffer& kept) { return StringHelper::EqualsIgnoreCase(kept.type, type); });
    return found == offers.end() ? nullptr : &*found;
}

#include "frontend/store/offers/OfferRecords.described.h"
