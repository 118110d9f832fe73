/*
 * Turns what a figure is and what has hit it into the number of a death, and finds the looks that
 * belong to that death. LoadData asks for a JSON table whose first record is a heading: ReadMatrix
 * makes the name-to-number map from it, then uses that map to turn the cells of the other rows
 * into numbers. Lookups go from the narrowest row to the widest and end at the source's own name,
 * unless the override, set when a round starts, decides for all figures. The static functions
 * below read DeathResources instead of the table, and cope with its absence.
 */
#include "world/characters/death/DeathMatrixManager.h"

#include "ai/brain/AIBrain.h"
#include "core/EnumHelper.h"
#include "core/StringHelper.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/animation/AnimatorController.h"
#include "engine/graphics/Material.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"
#include "player/ProfileManager.h"

namespace
{

using Death = DeathMatrixManager::DeathOverrideTypes;

const BootFiles files(ProfileManager::idBoot4, &DeathMatrixManager::LoadData);

constexpr const char* matrixFile = "DeathMatrix.JSON";

/// None if there is no such death.
Death FindDeath(std::string_view name)
{
    // Case doesn't matter here, so "freeze" and "Freeze" both give Death::Freeze. The dissolvers
    // pass their IDs through this.
    for (const std::string_view known : EnumHelper::EnumNames(*reflect::TypeOf<Death>()))
        if (StringHelper::EqualsIgnoreCase(known, name))
            return *EnumHelper::EnumValue<Death>(known);
    return Death::None;
}

// The pointer goes into the vector of DeathResources, so it must not be kept across a change of
// that vector. With several entries for one death, the first counts.
const DeathShaderInfo* FindShaderInfo(Death death)
{
    const DeathResources* resources = DeathResources::Instance();
    if (!resources)
        return nullptr;
    const auto found = std::ranges::find(resources->deathShaderInfo, death, &DeathShaderInfo::deathID);
    return found == resources->deathShaderInfo.end() ? nullptr : &*found;
}

} // namespace

// ---- The table

std::array<std::string_view, 7> DeathMatrixEntry::Cells() const
{
    // The order is a rule: a cell's place here is its number in DeathOverrideTypes, from Normal
    // (0) to Gravity (6). ReadDeathTypes counts on it, and ReadMatrix pairs heading and row by it.
    return {deathIndexNormal, deathIndexSplash, deathIndexFreeze, deathIndexPetrify, deathIndexOil, deathIndexZap, deathIndexGravity};
}

Map<std::string, std::int32_t> DeathMatrixEntry::ReadDeathTypes() const
{
    Map<std::string, std::int32_t> types;
    const auto add = [&](std::string_view name, std::int32_t index) {
        if (!types.try_emplace(name, index).second)
            throw std::invalid_argument(fmt::format("Two deaths are named {}.", name));
    };
    std::int32_t column = 0;
    for (const std::string_view name : Cells()) {
        if (!name.empty())
            add(name, column);
        // Counts empty headings too, or all later names would slip by one. If the splash heading
        // is empty, the freeze heading still gets 2.
        ++column;
    }
    // Deaths from Splat (7) on have no column and come from the enum itself, so "splat_blue" gives
    // 100. A heading that already uses one of these names makes add throw.
    for (const std::string_view name : EnumHelper::EnumNames(*reflect::TypeOf<Death>()))
        if (const Death death = *EnumHelper::EnumValue<Death>(name); death >= Death::Splat)
            add(StringHelper::ToLower(name), static_cast<std::int32_t>(death));
    return types;
}

void DeathMatrixManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2(matrixFile, Bind<&DeathMatrixManager::ReadMatrix>(this));
}

void DeathMatrixManager::ReadMatrix(const std::string& json)
{
    std::vector<std::string> leftOut;
    const auto records = ZubJson::ToRecords<DeathMatrixEntry>(json, matrixFile, &leftOut);
    // Nothing has been changed yet at this point, so a file that is turned down leaves the earlier
    // table whole.
    if (records.empty() || !leftOut.empty())
        return; // Perhaps without its heading.
    // Must come before the loop, since GetDeathTypeIndex looks up the cells in this map. If
    // ReadDeathTypes throws, the old map and rows both stay.
    deathTypeToIndex = records.front().ReadDeathTypes();
    const auto sources = records.front().Cells();
    for (const DeathMatrixEntry& record : std::span(records).subspan(1)) {
        // An enemyType "guard" with the suffix "headshot" gives the key "guard_headshot"; without
        // a suffix it is "guard". A row that exists already is written over cell by cell.
        auto& row = deathMatrix[record.hitModifierSuffix.empty() ? record.enemyType : record.enemyType + "_" + record.hitModifierSuffix];
        const auto cells = record.Cells();
        // The heading's cell is the key and the row's cell the value: "freeze" over "splat" stores
        // 7 under "freeze". An empty cell is stored as 0.
        for (std::size_t column = 0; column < cells.size(); ++column)
            if (!sources[column].empty())
                row[sources[column]] = GetDeathTypeIndex(cells[column]);
    }
}

int DeathMatrixManager::GetDeathTypeIndex(std::string_view name) const
{
    const std::int32_t* index = deathTypeToIndex.TryGet(name);
    return index ? *index : 0;
}

const std::int32_t* DeathMatrixManager::Find(std::string_view row, std::string_view deathSource) const
{
    const auto* found = deathMatrix.TryGet(row);
    return found ? found->TryGet(deathSource) : nullptr;
}

int DeathMatrixManager::GetDeathMatrixIndex(const AIBrain* ownerBrain, std::string_view deathSource, HitModifierTypes hitModifier) const
{
    // With a brain the enemy's type picks the row. Without one no row is read, and the source
    // itself is taken as the name of a death.
    if (ownerBrain)
        return GetDeathMatrixIndex(ownerBrain->EnemyTypeID(), deathSource, hitModifier);
    if (overrideHitType != Death::None)
        return static_cast<int>(overrideHitType);
    return GetDeathTypeIndex(deathSource.empty() ? "normal" : deathSource);
}

int DeathMatrixManager::GetDeathMatrixIndex(std::string_view enemyType, std::string_view deathSource, HitModifierTypes hitModifier) const
{
    // Comes before all lookups, so that in a match neither the type nor the hit modifier matters.
    if (overrideHitType != Death::None)
        return static_cast<int>(overrideHitType);
    if (deathSource.empty())
        deathSource = "normal";
    if (enemyType.empty())
        enemyType = "default";
    // The suffix in the file must be spelt like the enumerator. For "guard", "freeze" and headshot
    // this tries "guard_headshot", then "guard" below, and at last the death named "freeze".
    if (hitModifier != HitModifierTypes::NoModifier)
        if (const auto* death = Find(fmt::format("{}_{}", enemyType, EnumHelper::EnumName(hitModifier)), deathSource))
            return *death;
    const auto* death = Find(enemyType, deathSource);
    return death ? *death : GetDeathTypeIndex(deathSource);
}

void DeathMatrixManager::OnRoundStart(int /*round*/)
{
    const auto session = GameSessionController::ActiveSession();
    const bool isMatch = session && session->MissionInstance() && session->MissionInstance()->IsPVP();
    overrideHitType = isMatch ? Death::Holo : Death::None; // The last match may have been broken off.
}

void DeathMatrixManager::OnMissionEnd(SessionMission& /*mission*/)
{
    overrideHitType = Death::None;
}

// ---- Its looks

AnimatorController* DeathMatrixManager::GetAnimatorOverrideController(std::string_view enemyType)
{
    const DeathResources* resources = DeathResources::Instance();
    if (!resources)
        return nullptr;
    // The type is the outer loop, so a controller of its own wins over "default" wherever it
    // stands in the list. Only the controller's name is put in small letters; the type must come
    // in them.
    for (const std::string_view type : {enemyType, std::string_view("default")})
        for (AnimatorController* controller : resources->animators)
            if (controller && StringHelper::ToLower(StringHelper::RemovePrefix(controller->GetName(), "DeathVFXAnimator_")) == type)
                return controller;
    return nullptr;
}

std::string DeathMatrixManager::GetDeathShaderKeyword(std::string_view deathType)
{
    const DeathShaderInfo* info = FindShaderInfo(FindDeath(deathType));
    return info ? info->shaderKeyword : "";
}

std::vector<std::string> DeathMatrixManager::GetDeathShaderKeywords()
{
    // The set keeps a keyword once even if several deaths share it.
    Set<std::string> keywords;
    if (const DeathResources* resources = DeathResources::Instance())
        for (const DeathShaderInfo& info : resources->deathShaderInfo)
            if (!info.shaderKeyword.empty())
                keywords.insert(info.shaderKeyword);
    return {keywords.begin(), keywords.end()};
}

void DeathMatrixManager::SetPlayerMaterial(Material& material, std::string_view deathType, float initialDissolveValue)
{
    const Death death = FindDeath(deathType);
    if (death == Death::None)
        return;
    const DeathShaderInfo* info = FindShaderInfo(death);
    if (!info)
        return Log::Error(fmt::format("Could not find deathType '{}' in SetPlayerMaterial", EnumHelper::EnumName(death)));
    // The dissolve value isn't written either in this case; MaterialDissolver::StartDissolve
    // writes it afterwards.
    if (!info->overrideMaterial)
        return;
    // Properties that the override lacks keep the values of the figure's own material.
    for (const char* property : {"_ThermalHeat", "_BlendMode", "_SrcBlend", "_DstBlend", "_Culling", "_ZWrite", "_ZTest", "_ColorMask",
                                 "_DissolveMap", "_DissolveColor", "_FresnelPower", "_FresnelColor"})
        if (const auto* value = info->overrideMaterial->Find(property)) {
            material.SetVector(property, value->number);
            material.SetTexture(property, value->texture);
        }
    material.SetFloat("_DissolveValue", initialDissolveValue);
}

#include "world/characters/death/DeathMatrixManager.described.h"
