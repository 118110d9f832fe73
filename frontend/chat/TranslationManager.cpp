/*
 * Answers from the nearest source that has a translation: the text itself, then the cache of the
 * language, then the server. Each cache is read from the preferences when its language is first
 * used, and written back after each new translation and when the game pauses. Saving also prunes,
 * so the cache in memory shrinks along with the stored one. A boot drops the caches and the
 * decision whether the system is on.
 */
#include "frontend/chat/TranslationManager.h"

#include <unicode/uchar.h>

#include "cards/VIPManager.h"
#include "core/Hashes.h"
#include "core/StringHelper.h"
#include "core/TextClusters.h"
#include "data/PlayerPrefsHelper.h"
#include "data/ZubJson.h"
#include "engine/Log.h"
#include "engine/platform/Preferences.h"
#include "frontend/chat/MetaTranslationItem.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/LanguageManager.h"

namespace
{

std::string GetPreference(const std::string& language)
{
    return "transDict_" + language;
}

// Both sides are put into lower case, so "DE" in the list matches the region "de".
bool IsInListedRegion(const MetaConsts& consts)
{
    const std::string region = StringHelper::ToLower(LanguageManager::GetSystemRegion());
    return std::ranges::any_of(consts.chatTranslateRegionEnabled,
                               [&](const std::string& each) { return StringHelper::ToLower(each) == region; });
}

/// By the modes that the server knows.
bool IsOpen(const MetaConsts& consts)
{
    const bool isPermitted = ProfileManager::CheckPermit(MetaUserPermitIndex::ChatTranslate);
    switch (consts.chatTranslateEnabled) {
    case 1:
        return true;
    case 2:
        return isPermitted || ProfileManager::Instance()->HasCard("commodityIAPsBought");
    case 3:
        return isPermitted || VIPManager::Instance()->GetIsVIP();
    case 4:
        return IsInListedRegion(consts);
    case 5:
        return isPermitted;
    // Here the list names the regions that are left out.
    case 6:
        return !IsInListedRegion(consts);
    // Any other number, 0 included, switches it off for everybody.
    default:
        return false;
    }
}

} // namespace

// Decided at the first call and then remembered, so a permit or card that comes later counts only
// after OnBootStart has reset it.
bool TranslationManager::IsSystemEnabled()
{
    if (!isEnabled)
        isEnabled = IsOpen(*MetaConstsManager::metaConsts);
    return *isEnabled;
}

bool TranslationManager::CanTranslate(std::string_view text)
{
    // Marks, separators, control and format characters, punctuation, symbols and unassigned codes
    // don't count. "Hi!" passes by its H, while "?! ..." has nothing that passes.
    constexpr std::uint32_t others = U_GC_M_MASK | U_GC_Z_MASK | U_GC_CC_MASK | U_GC_CF_MASK | U_GC_P_MASK | U_GC_S_MASK | U_GC_CN_MASK;
    return std::ranges::any_of(StringHelper::ConvertToUtf32(text), [](char32_t letter) {
        return !StringHelper::IsEmojiCodepoint(static_cast<std::int32_t>(letter)) &&
               (U_GET_GC_MASK(static_cast<UChar32>(letter)) & others) == 0;
    });
}

Task<std::optional<std::string>> TranslationManager::Translate(std::string language, std::string text)
{
    // Comes before the check of the system, so such a text is returned even where translations are
    // off.
    if (language.empty() || !CanTranslate(text))
        co_return text;
    if (!IsSystemEnabled())
        co_return std::nullopt;
    if (std::optional<std::string> cached = FindCached(language, text))
        co_return cached;
    const auto reply = co_await Replied(SendRecordRequest<MetaTranslationItem>(
        "TranslateQ", {.s = CardMessage::Texts{MetaUTF8String::Encode(language), MetaUTF8String::Encode(text)},
                       .i = CardMessage::Numbers{StringHelper::GetHashCode(text)}}));
    // An empty translation counts as a failure. Nothing is cached then, so the next call asks the
    // server again.
    if (reply.outcome != Outcome::Done || !reply.result || reply.result->text.text.empty())
        co_return std::nullopt;
    Keep(language, std::move(text), reply.result->text.text);
    co_return reply.result->text.text;
}

// ---- What is known already

TranslationManager::Cache& TranslationManager::GetCache(const std::string& language)
{
    const auto [found, isNew] = caches.try_emplace(language);
    // The preference is read only when the entry is new. If that fails, the cache stays empty and
    // isn't read again before the next boot.
    if (!isNew)
        return found->second;
    try {
        for (CachedItem& item : ZubJson::ToObject<std::vector<CachedItem>>(PlayerPrefsHelper::ReadString(GetPreference(language), "[]"),
                                                                           ZubJson::JsonLib::RezeZovo))
            found->second[item.source] = item;
    } catch (const std::exception&) { // What players write doesn't belong into the log.
        Log::Warning("[TRANSLATE] The stored translations can't be read.");
    }
    return found->second;
}

std::optional<std::string> TranslationManager::FindCached(const std::string& language, const std::string& text)
{
    CachedItem* item = GetCache(language).TryGet(text);
    if (!item)
        return std::nullopt;
    // Renewed so that a text still in use isn't pruned. The new time is stored with the next Save.
    item->timeStamp = ServerTime(ServerClock::GetServerTime());
    return item->text;
}

void TranslationManager::Keep(const std::string& language, std::string source, std::string translation)
{
    Cache& cache = GetCache(language);
    // The right side of the assignment below is evaluated first, so cache[source] would look up a
    // string that has already been moved from.
    const std::string key = source;
    cache[key] = {.source = std::move(source), .text = std::move(translation), .timeStamp = ServerTime(ServerClock::GetServerTime())};
    Save(language);
}

// Drops what is older than maxAge, then keeps the newest maxItems. Of 130 recent items, sorted
// from old to new, the first 30 are erased.
void TranslationManager::Prune(Cache& cache)
{
    const ServerTime oldest(ServerClock::GetServerTime() - maxAge);
    std::vector<CachedItem> items;
    for (const auto& [source, item] : cache)
        if (item.timeStamp >= oldest)
            items.push_back(item);
    std::ranges::stable_sort(items, {}, &CachedItem::timeStamp);
    if (items.size() > maxItems)
        items.erase(items.begin(), items.end() - maxItems);
    cache.clear();
    for (const CachedItem& item : items)
        cache[item.source] = item;
}

void TranslationManager::Save(const std::string& language)
{
    Cache& cache = GetCache(language);
    Prune(cache);
    std::vector<CachedItem> items;
    for (const auto& [source, item] : cache)
        items.push_back(item);
    PlayerPrefsHelper::WriteString(GetPreference(language), ZubJson::ToJson(items, ZubJson::JsonLib::RezeZovo));
    Preferences::Save();
}

/// The next player has preferences of his own.
Task<> TranslationManager::OnBootStart(int /*bootCount*/)
{
    isEnabled.reset();
    caches.clear();
    co_return;
}

void TranslationManager::WhenPaused(bool paused)
{
    // Stores the times that FindCached has renewed. Save looks each language up again, finds it
    // and adds nothing, so caches keeps its entries during this loop.
    if (paused && ProfileManager::ProfileValid())
        for (const auto& [language, cache] : caches)
            Save(language);
}

#include "frontend/chat/TranslationManager.described.h"
