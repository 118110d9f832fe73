// BuffManager.h: perks, squad members, weapons and pickups change the numbers of the game. Whoever needs such a number asks for it:
//
//     const float damage = BuffManager::Instance()->ModifyStat(weaponDamage, BuffManager::PlyDamageHash, {.weaponType = "rifle"});
#pragma once

#include "cards/buffs/BuffStats.h"
#include "cards/buffs/EquippedBuff.h"
#include "core/ScratchList.h"
#include "core/Singletons.h"

class IDataFileProvider;

/// What buffs do to a match against another player. The times are in seconds.
struct PVPSessionBuffs {
    REFLECTED(PVPSessionBuffs)

    KEY("d") float decoyTime = 0;
    KEY("m") float missTagTime = 0;
    KEY("t") float thermalScramblerTime = 0;
    KEY("l") float laserGlowDistance = 0; ///< in metres
    KEY("h") float hotCold = 0;
};

class BuffManager : public MonoSingletonAuto<BuffManager>, public BuffStats
{
    REFLECTED_OBJECT(BuffManager)

public:
    // ---- What buffs there are

    /// Requests the files of buffs and of the weapons' level buffs.
    void LoadData(IDataFileProvider& provider);
    void SetBuffList(std::vector<BuffDefinition> list);
    void SetWeaponLevelBuffs(std::vector<WeaponLevelBuff> list) { weaponLevelBuffs = std::move(list); }

    /// Null if there is none.
    std::shared_ptr<const BuffDefinition> GetBuff(std::string_view fid) const;
    /// How many values it takes.
    std::size_t GetNumValues(std::string_view buffID) const;
    /// Null if there is none.
    const WeaponLevelBuff* GetWeaponLevelBuff(std::string_view wepLevelBuffID) const;
    /// What the player's copies of a weapon add to that stat; 0 for nothing.
    float GetWeaponBuffValue(std::string_view wepID, std::int32_t stat) const;

    // ---- The mission

    /// That which the player is about to play, or looks at. Conditions go by it rather than by the mission that is being played.
    void RegisterMissionType(std::string missType, bool isRaidBoss);
    /// The kind of loadouts that it takes. Empty if none is registered.
    std::string_view GetSimplifiedRegisteredMissionType() const;
    const std::string& GetRegisteredMissionType() const { return registeredMissionType; }
    /// Whether the mission is one of that mode: its type, "story" for several of them, "event", or "zombieRB" and "zombieKC" for a theme's
    /// two kinds.
    bool IsInMode(std::string_view mode) const;

    /// The player's own figure and the other one, by their base ids. Empty for nobody.
    static inline Global<std::array<std::string, 2>> squad;

    // ---- Buffs in force

    struct Equip {
        std::vector<float> values = {};       ///< those of the definition if there are none
        std::string_view extraCondition = {}; ///< that must hold, too
        EquippedBuff::SourceType sourceType = EquippedBuff::none;
        float timeLimit = -1;           ///< in seconds; no end unless above 0
        std::string_view statType = {}; ///< "Seconds": how its value is shown
        std::string sourceID = {};
    };
    /// Does nothing if there is no such buff. One can be in force several times.
    void EquipBuff(std::string_view buffid, Equip how);
    /// With the value of that level, if it has one.
    void EquipWeaponLevelBuff(std::string_view wepLevelBuffID, std::int64_t wepLevel, std::string sourceID);
    void ClearEquippedBuffs() { equippedBuffs.clear(); }
    /// In the order in which they came.
    const std::vector<EquippedBuff>& GetEquippedBuffs() const { return equippedBuffs; }

    struct Question {
        EquippedBuff::SourceType buffTypes = EquippedBuff::all;
        std::string_view weaponType = {}; ///< with which a hit was made
        RandomType randType = RandomType::random;
    };
    /// What the buffs make of a number. Those that change it may rest then, and chance plays its part: see BuffRehearsal.
    float ModifyStat(float value, std::int32_t stat, const Question& question);
    float ModifyStat(float value, std::int32_t stat) { return ModifyStat(value, stat, {}); }
    bool HasBuffWithStat(std::int32_t stat) const;

    struct EquippedValues {
        const EquippedBuff* buff = nullptr; ///< the first with that id
        std::vector<float> values;          ///< with what the server adds to them at present
    };
    EquippedValues GetBuffEquippedValue(std::string_view buffID) const;

    float GetPVPMissTagTime() { return ModifyStat(0, PVPMissTagHash); }
    float GetPVPDecoyTime() { return ModifyStat(0, PVPDecoyHash); }
    float GetPVPThermalScramblerTime() { return ModifyStat(0, PVPThermalScramblerHash); }
    float GetPVPLaserGlowDistance() { return ModifyStat(0, PVPLaserGlowHash); }
    float GetPVPHotCold() { return ModifyStat(0, PVPHotColdHash); }
    /// Nothing for a match of vehicles.
    PVPSessionBuffs GetPVPSessionBuffs(bool isVehicle);

    void EachFrame() override;

private:
    friend class BuffRehearsal;
    friend class BuffFitting;

    Map<std::string, std::shared_ptr<const BuffDefinition>> buffDefs;
    std::vector<WeaponLevelBuff> weaponLevelBuffs;
    std::vector<EquippedBuff> equippedBuffs;
    std::string registeredMissionType;
    std::vector<std::string> registeredModes; ///< in which it is
};

/// As long as it lives, questions to the buffs are only for trying something out, such as whether a shot would kill: at its end all rests
/// are as they were. The draws are those of Rand, so the real shot finds the same answers with the same seed. No buff may come or go
/// meanwhile.
class BuffRehearsal
{
public:
    BuffRehearsal();
    ~BuffRehearsal();
    BuffRehearsal(const BuffRehearsal&) = delete;

private:
    ScratchList<float> rests;
};

/// As long as it lives, only those buffs are in force that were equipped since, and the mission may be another one. After that all is as
/// it was before.
class BuffFitting
{
public:
    BuffFitting();
    ~BuffFitting();
    BuffFitting(const BuffFitting&) = delete;

private:
    std::vector<EquippedBuff> own;
    std::array<std::string, 2> squad;
    std::string missionType;
    std::vector<std::string> modes;
};
