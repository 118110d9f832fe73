// TickerTapeManager.h: short messages that run over the map, each for a time that the server has set: TickerTape.JSON.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "server/ServerTime.h"

class IDataFileProvider;

class TickerTapeManager final : public MonoSingletonAuto<TickerTapeManager>, public IGameFlow
{
    REFLECTED_OBJECT(TickerTapeManager)

public:
    /// In the file. Days are such as "2024-03-01", and both ends belong to its time.
    struct SSTickerTapeInfo {
        REFLECTED(SSTickerTapeInfo)

        std::string startDate;
        std::int32_t startHour = 0;
        std::string endDate;
        std::int32_t endHour = 0;
        std::string message;   ///< the key of its text
        std::string actionURL; ///< empty if it leads nowhere
    };
    struct TickerTapeItem {
        ServerTime startTime;
        ServerTime endTime;
        std::string messageKey;
        std::string actionURL;

        /// Nothing if there is no such day or hour.
        static std::optional<TickerTapeItem> Create(const SSTickerTapeInfo& info);
        bool GetIsScheduled(DateTime now) const { return startTime.Time() <= now && now <= endTime.Time(); }
    };

    /// Null if there is nothing to tell now. Good until the next frame.
    const TickerTapeItem* GetActiveMessage() const;
    /// Another number whenever that changes. It's looked after once a minute.
    std::int64_t GetCacheVersion() const { return cacheVersion; }

    void LoadData(IDataFileProvider& provider);
    /// In the order of their file: of several at a time, the first one runs until it's over.
    void SetItems(std::vector<TickerTapeItem> newItems);

    void EachFrame() override;
    void OnBootComplete(int bootCount) override;

private:
    void Validate();

    TRANSIENT std::vector<TickerTapeItem> items;
    std::optional<std::size_t> cachedItem; ///< the one that is told now
    std::int64_t cacheVersion = 0;
    std::int64_t lastCacheMinute = -1; ///< of the server's clock
};
