/*
 * Reads rigs and skins from two JSON files, hands them out by id, and turns bone names into
 * numbers and back. LoadData asks for the files, and ReadArchetypes and ReadSkins fill the maps
 * when the text arrives; before that, lookups find nothing. An id with "+" in it is put together
 * from loaded skins when first asked for and kept in the same map until the skins are read again.
 * The bone functions are static and rest on a fixed table, so they work without the files.
 */
#include "world/characters/CharacterManager.h"

#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "player/ProfileManager.h"
#include "world/characters/CharacterSkinDefinition.h"
#include "world/characters/CharacterSkinFactory.h"

namespace
{

const BootFiles files(ProfileManager::idBoot3, &CharacterManager::LoadData);

constexpr const char* archetypeFile = "CharacterArchetypes.JSON";
constexpr const char* skinFile = "CharacterSkins.JSON";

using enum CharacterManager::HitRegion;

struct MappingBone {
    std::string_view name;
    CharacterManager::HitRegion region;
};
/// Other players' devices have the same order.
constexpr MappingBone mappingBones[] = {
    {"R_Foot", Leg},      {"Root", Body},        {"L_Wrist", Arm},     {"Neck", Body},       {"L_Leg_Lower", Leg}, {"Head", Head},
    {"L_Arm", Arm},       {"Camera_Prop", Body}, {"L_Hand_Prop", Arm}, {"L_Foot", Leg},      {"Spine", Body},      {"Head_End", Head},
    {"L_Wrist_End", Arm}, {"L_Leg", Leg},        {"L_Toe_End", Leg},   {"R_Leg_Lower", Leg}, {"R_Arm_Upper", Arm}, {"R_Hand_Prop", Arm},
    {"R_Leg", Leg},       {"R_Arm_Lower", Arm},  {"L_Arm_Upper", Arm}, {"R_Toe", Leg},       {"Shoulders", Body},  {"L_Toe", Leg},
    {"L_Arm_Lower", Arm}, {"R_Wrist_End", Arm},  {"R_Arm", Arm},       {"R_Wrist", Arm},     {"R_Toe_End", Leg},
};
// The place of Spine in the table, counted from 0.
constexpr int fallbackBone = 10;
// Stops the build if Spine moves. It doesn't notice other entries changing places, though that
// would change their numbers too.
static_assert(mappingBones[fallbackBone].name == "Spine");

// Any number is allowed. The table has 29 entries, so 0 to 28 give their own, while -1 or 29 gives
// Spine.
const MappingBone& FindBone(int id)
{
    return mappingBones[id >= 0 && id < static_cast<int>(std::size(mappingBones)) ? id : fallbackBone];
}

// Searches from the start after each cut, so a match that forms by closing the gap goes too:
// "aabb" without "ab" first becomes "ab" and then nothing. The part mustn't be empty, as that
// would be found forever.
std::string RemoveAll(std::string text, std::string_view part)
{
    for (std::size_t at; (at = text.find(part)) != text.npos;)
        text.erase(at, part.size());
    return text;
}

// Returns a shared pointer of its own, or null for an unknown id. A caller's definition thus stays
// alive when a later read replaces it in the map.
template<class T>
std::shared_ptr<const T> Get(const Map<std::string, std::shared_ptr<const T>>& map, std::string_view id)
{
    const auto* found = map.TryGet(id);
    return found ? *found : nullptr;
}

} // namespace

void CharacterManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2(archetypeFile, Bind<&CharacterManager::ReadArchetypes>(this));
    provider.RequestDataFile2(skinFile, Bind<&CharacterManager::ReadSkins>(this));
}

void CharacterManager::ReadArchetypes(const std::string& json)
{
    for (CharacterArchetypeDefinition& rig : ZubJson::ToRequiredRecords<CharacterArchetypeDefinition>(json, archetypeFile)) {
        // Copied first, because the move below empties the record, its id included.
        const std::string id = rig.friendlyID;
        archetypes[id] = std::make_shared<const CharacterArchetypeDefinition>(std::move(rig));
    }
}

void CharacterManager::ReadSkins(const std::string& json)
{
    auto records = ZubJson::ToRequiredRecords<CharacterSkinDefinition>(json, skinFile); // Where it can't be read, all stays as it was.
    // Compounds were made of the old parts.
    for (auto skin = skins.begin(); skin != skins.end();)
        skin = skin->first.find('+') == std::string::npos ? std::next(skin) : skins.erase(skin);
    // Collected anew from the records below, so tokens that the file has dropped don't linger.
    assetTokens.clear();

    // Holds the skins between the two passes. They can still be changed here, while the map hands
    // them out as const.
    std::vector<std::shared_ptr<CharacterSkinDefinition>> read;
    for (CharacterSkinDefinition& record : records) {
        const auto& skin = read.emplace_back(std::make_shared<CharacterSkinDefinition>(std::move(record)));
        skin->OnDefinitionRegistered();
        // Where two skins have a token of the same name, the later one in the file wins.
        for (const auto& [name, value] : skin->AssetTokens())
            assetTokens[name] = value;
    }
    for (const auto& skin : read) { // A skin may use tokens of a later one.
        skin->OnAllDefinitionsRegistered();
        skins[skin->friendlyID] = skin;
    }
}

// Tries the id as it stands first, and without a "+" that answer is final, even if null. Otherwise
// the key prefix is taken out and the rest looked up again, so that spellings with and without it
// share one compound. Not const, since a new compound goes into the map.
std::shared_ptr<const CharacterSkinDefinition> CharacterManager::SkinDefinition(std::string_view fid)
{
    if (const auto known = Get(skins, fid); known || fid.find('+') == fid.npos)
        return known;
    const std::string id = RemoveAll(std::string(fid), CharacterSkinFactory::keyPrefix);
    const auto known = Get(skins, id);
    return known ? known : AddCompoundSkinDefinition(id);
}

std::shared_ptr<const CharacterSkinDefinition> CharacterManager::AddCompoundSkinDefinition(const std::string& id)
{
    SkinMap components; // By the id that the compound names, even where another skin has taken its place.
    // Cuts off one id at a time. From "a+b" it takes "a" and removes two characters, then takes
    // "b" and removes one, as min stops at the end of the text.
    for (std::string_view rest = id; !rest.empty();) {
        const std::string_view component = rest.substr(0, rest.find('+'));
        rest.remove_prefix(std::min(component.size() + 1, rest.size()));
        if (const auto skin = Get(skins, component))
            components[component] = skin;
        else
            Log::Error(fmt::format("[SKIN] There is no skin {}, which {} asks for.", component, id));
    }
    // Nothing is stored in this case, so the next request tries again and may succeed once the
    // skins are there.
    if (components.empty())
        return nullptr;
    // Goes through a copy, so that the remaps are those of the skins named in the id and not of
    // their replacements. If "b" remaps "a" to "c", the entry "a" then holds skin "c". A target
    // that doesn't exist leaves the entry alone.
    for (const auto& [name, skin] : SkinMap(components))
        for (const auto& [from, to] : skin->SourcePartRemaps())
            if (const auto other = Get(skins, to); other && components.contains(from))
                components[from] = other;

    std::vector<std::shared_ptr<const CharacterSkinDefinition>> sources;
    for (const auto& [name, skin] : components)
        sources.push_back(skin);
    const auto compound = std::make_shared<CharacterSkinDefinition>(id, sources);
    // The same two steps in the same order as for skins from the file. The tokens of the
    // components are known by now.
    compound->OnDefinitionRegistered();
    compound->OnAllDefinitionsRegistered();
    // The next request for this id finds it here. ReadSkins knows compounds by the "+" in this key
    // and removes them.
    skins[id] = compound;
    return compound;
}

std::shared_ptr<const CharacterArchetypeDefinition> CharacterManager::ArchetypeDefinition(std::string_view fid) const
{
    return Get(archetypes, fid);
}

std::shared_ptr<const CharacterSkinColoursDefinition> CharacterManager::SkinColourDefinition(std::string_view fid) const
{
    return Get(skinColours, fid);
}

// Starts with each id standing for itself and finishes that before reading remaps, as a skin may
// name one further on in the list. Remaps of ids outside the list are ignored, and where two skins
// remap the same id, the later one wins.
Map<std::string, std::string> CharacterManager::BuildSkinPartIDRemaps(const std::vector<std::string>& ids)
{
    Map<std::string, std::string> remaps;
    for (const std::string& id : ids)
        remaps[id] = id;
    for (const std::string& id : ids)
        if (const auto skin = SkinDefinition(id))
            for (const auto& [from, to] : skin->SourcePartRemaps())
                if (std::string* remap = remaps.TryGet(from))
                    *remap = to;
    return remaps;
}

std::string CharacterManager::ResolveAssetTokens(const std::string& text) const
{
    // The leading :: picks the free function. Without it the name would mean this method, which
    // takes one argument.
    return ::ResolveAssetTokens(text, assetTokens);
}

// Replaces the part's bones in place and keeps their order, because the mesh's weights refer to
// them by index. Targets without bones leave the part unchanged.
void CharacterManager::RemapSkinParts(SkinnedMeshRenderer& part, const std::vector<SkinnedMeshRenderer*>& targets)
{
    std::unordered_map<std::string_view, Transform*> bones;
    Transform *root = nullptr, *first = nullptr;
    for (const SkinnedMeshRenderer* target : targets) {
        if (!root)
            root = target->rootBone;
        for (Transform* bone : target->bones)
            if (bone) {
                // The first bone of a name counts, so the order of the targets matters when
                // several have it.
                bones.try_emplace(bone->GetName(), bone);
                first = first ? first : bone;
            }
    }
    if (bones.empty())
        return;
    // No target names a root bone, so the first bone found has to do.
    if (!root)
        root = first;
    // A null bone is reported and sent to the root just like an unknown one, so no gaps remain in
    // the list.
    const auto find = [&](const Transform* bone) {
        const auto found = bone ? bones.find(bone->GetName()) : bones.end();
        if (found != bones.end())
            return found->second;
        Log::Error(fmt::format("[SKIN] The rig has no bone {} for {}.", bone ? bone->GetName() : "?", part.GetName()));
        return root;
    };
    for (Ref<Transform>& bone : part.bones)
        bone = find(bone);
    // A part without a root bone stays without one.
    if (part.rootBone)
        part.rootBone = find(part.rootBone);
}

// Unknown names give 10, so the way back isn't exact for them: "Head" gives 5 and again "Head",
// but "Tail" gives 10 and then "Spine".
int CharacterManager::BoneIDFromName(std::string_view name)
{
    const auto* found = std::ranges::find(mappingBones, name, &MappingBone::name);
    return found == std::end(mappingBones) ? fallbackBone : static_cast<int>(found - std::begin(mappingBones));
}

std::string_view CharacterManager::BoneNameFromID(int id)
{
    return FindBone(id).name;
}

// Unknown is never returned, as no entry has it and numbers outside the table count as Spine,
// which is Body.
CharacterManager::HitRegion CharacterManager::HitRegionFromBoneID(int id)
{
    return FindBone(id).region;
}

#include "world/characters/CharacterManager.described.h"
