// The hits of a boss whom many players fight together. The server keeps his health; each mission has a part in it.
#include "ai/hits/AIAction_Hit.h"

#include "ai/brain/AIBrain.h"
#include "cards/ThemeManager.h"
#include "cards/buffs/BuffManager.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// Of this fight, in whole numbers, as the server counts.
struct RaidBossHealth {
    std::int64_t start = 0; ///< all that he can have
    std::int64_t current = 0;
    std::int64_t maxDamage = 0; ///< that this fight may do
};
Global<RaidBossHealth> ledger; ///< whichever figure is hit; the fight that began last has it

bool Contains(const std::vector<std::string>& list, std::string_view word)
{
    return std::ranges::find(list, word) != list.end();
}

class AIAction_RaidBossHit final : public AIAction_Hit
{
    REFLECTED_OBJECT(AIAction_RaidBossHit)

public:
    bool updateBrainHealth = true; ///< as the server would have it, after each hit

    void LateInit() override
    {
        if (const MissionInstance* mission = GetRaid()) {
            const MissionEvent& event = *mission->event;
            *ledger = {event.raidBossMaxHealth, event.raidBossHealth, event.raidBossHealth};
            ShowLedger();
        }
        AIAction_Hit::LateInit();
        for (const std::string& buff : ThemeManager::GetAllDamageBuffs())
            if (const std::size_t damage = buff.find("Damage"); damage != std::string::npos && Contains(buffTypesList, buff))
                buffTypesList.push_back(std::string(buff).insert(damage, "RB"));
    }
    int EvaluateWeight() override { return Evaluation(ActionWeights::INACTIVE, "ONLY TAKES HITS"); }
    void TakeHit(HitInfo& hit) override
    {
        AIBrain& brain = OwnerBrain();
        if (brain.IsDead())
            return;
        const AIBrain* attacker = hit.attackingWeapon ? hit.attackingWeapon->GetOwnerBrain() : nullptr;
        if (attacker && attacker->IsBuddy())
            hit.damage = 0;
        if (hit.damage <= 0)
            return;
        const MissionInstance* mission = GetRaid();
        if (!mission)
            return AIAction_Hit::TakeHit(hit);
        BuffManager& buffs = *BuffManager::Instance();
        hit.damage = buffs.ModifyStat(hit.damage, BuffManager::RaidBossDamageHash) * mission->raidBossMult;
        if (hit.IsHeadShot())
            hit.damage = buffs.ModifyStat(std::ceil(hit.damage), BuffManager::RaidHeadDamageHash);
        const float health = brain.GetHealth();
        AIAction_Hit::TakeHit(hit);
        Record(hit, std::min(hit.damage, health), *mission);
    }

protected:
    void ApplyBuffs(HitInfo& hit) override
    {
        AIAction_Hit::ApplyBuffs(hit);
        if (GetRaid())
            hit.damage = std::ceil(hit.damage); // Or he could lose his last health in the books alone, and never fall.
    }
    bool CanBleed() const override { return false; }

private:
    /// Null if the mission isn't one of those.
    static const MissionInstance* GetRaid()
    {
        const MissionInstance* mission = MissionManager::Current();
        return mission && mission->IsRaidBossEvent() ? mission : nullptr;
    }
    void ShowLedger() const { OwnerBrain().SetFullHealth(static_cast<float>(ledger->current), static_cast<float>(ledger->start)); }
    void Record(HitInfo& hit, float done, const MissionInstance& mission) const
    {
        auto damage = ToInteger<std::int64_t>(std::ceil(done));
        hit.RecordRBDamage(damage, mission.raidBossDamage, ledger->maxDamage);
        hit.damage = static_cast<float>(damage);
        if (!hit.IsHitTestTypeNormal() || damage <= 0)
            return;
        ledger->current -= damage;
        AIBrain& brain = OwnerBrain();
        if (hit.AttackerIsPlayer()) {
            hit.RequestDisplayDamageAmount(damage, 1);
            brain.Flash();
        }
        if (!updateBrainHealth || brain.IsDead())
            return;
        ShowLedger();
        Log::Info(fmt::format("Raid Boss {} sets health to {}/{}", brain.GetName(), ledger->current, ledger->start));
        brain.ForceHealthShow();
    }
};
DESCRIBE(AIAction_RaidBossHit, AIAction_Hit){.fields = {FIELD(updateBrainHealth)}};

const AIActionRegistration<AIAction_RaidBossHit> raidBossHit("raidbosshit");

} // namespace
