// TranslationManager.h: translates what other players write into the player's language. The server does it, and each text only once.
//
//     if (const auto translated = co_await TranslationManager::Instance()->Translate("de", text))
#pragma once

#include <optional>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "server/ServerTime.h"

class TranslationManager final : public MonoSingletonAuto<TranslationManager>, public IGameFlow
{
    REFLECTED_OBJECT(TranslationManager)

public:
    /// Whether the player gets translations. It stays so until the game boots again.
    bool IsSystemEnabled();
    /// Not if it has neither letters nor digits.
    static bool CanTranslate(std::string_view text);
    /// The language is a code such as "de". A text that can't be translated is its own translation. Nothing if the server has none.
    Task<std::optional<std::string>> Translate(std::string language, std::string text);

    /// Those that were asked for in the last days. They are stored as a preference of each language.
    struct CachedItem {
        REFLECTED(CachedItem)

        std::string source;
        std::string text;
        ServerTime timeStamp; ///< when it was last asked for
    };
    static constexpr std::size_t maxItems = 100;
    static constexpr std::chrono::days maxAge{7};

    Task<> OnBootStart(int bootCount) override;
    void WhenPaused(bool paused) override;

private:
    /// By the texts.
    using Cache = Map<std::string, CachedItem>;
    Cache& GetCache(const std::string& language);
    std::optional<std::string> FindCached(const std::string& language, const std::string& text);
    void Keep(const std::string& language, std::string source, std::string translation);
    static void Prune(Cache& cache);
    void Save(const std::string& language);

    Map<std::string, Cache> caches; ///< by the codes of the languages
    std::optional<bool> isEnabled;
};
