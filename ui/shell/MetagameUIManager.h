// MetagameUIManager.h: what counters and badges of all screens have in common.
#pragma once

#include <cstdint>
#include <vector>

#include "core/IGameFlow.h"
#include "core/Singletons.h"

class MetagameUIManager final : public MonoSingletonAuto<MetagameUIManager>, public IGameFlow
{
    REFLECTED_OBJECT(MetagameUIManager)

public:
    // ---- While a screen shows how something is gained or paid, the counters of commodities stand still.

    bool GetIsCommodityUpdateBlocked() const { return commodityUpdateBlockCounter > 0; }
    void AddCommodityUpdateBlocker() { ++commodityUpdateBlockCounter; }
    void RemoveCommodityUpdateBlocker();
    void ResetCommodityUpdateBlocker() { commodityUpdateBlockCounter = 0; }

    /// They stand still as long as it lives.
    class CommodityUpdateBlock
    {
    public:
        CommodityUpdateBlock() { Instance()->AddCommodityUpdateBlocker(); }
        ~CommodityUpdateBlock();
        CommodityUpdateBlock(const CommodityUpdateBlock&) = delete;
        CommodityUpdateBlock& operator=(const CommodityUpdateBlock&) = delete;
    };

    // ---- Rosettes that show take turns at moving: each second it's another one's. Each has an id, and adds it while it shows.

    std::int64_t AllocateNextRosetteID() { return rosetteNextID++; }
    void AddRosetteID(std::int64_t id);
    void RemoveRosetteID(std::int64_t id);
    void ResetRosetteIDs() { rosetteSequenceIDList.clear(); }
    /// 0 if there is none.
    std::int64_t GetRosetteCyclingSequencedID() const;

    Task<> OnBootStart(int bootCount) override;

private:
    int commodityUpdateBlockCounter = 0;
    std::int64_t rosetteNextID = 0;
    std::vector<std::int64_t> rosetteSequenceIDList;
};
