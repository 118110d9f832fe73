/*
 * Tells how documents name fields, and turns enumerators into text and back. Each SceneKeys table
 * links itself into one chain when it is constructed. The first lookup of a type walks that chain,
 * follows the dotted paths to byte offsets and keeps the result, so a table must exist before a
 * type it serves is first looked up. Apart from that, one map swaps long and short property names
 * in both directions, and two functions convert enum values by way of their reflected enumerators.
 */
#include "sceneio/SceneForms.h"

#include <unordered_map>

#include "engine/AnimationCurve.h"
#include "engine/Gradient.h"
#include "engine/NumberText.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/element/UITransform.h"
#include "ui/framework/panels/UIGridDefinitions.h"

namespace
{

// Head of the chain. It is null before any constructor runs, so tables of other modules can link
// themselves in whatever order they are made.
constinit const SceneKeys* allKeys = nullptr;

struct ShortName {
    std::string_view name;
    std::string_view code;
};
// Both columns become keys of one map in RemapPropertyName, so a text may stand only once in the
// whole table; a second entry would be dropped silently.
constexpr ShortName shortNames[] = {
    {"rowDefinitions", "^1"},
    {"columnDefinitions", "^2"},
    {"verticalAlignment", "^3"},
    {"horizontalAlignment", "^4"},
    {"children", "^5"},
    {"textHorizontalAlignment", "^6"},
    {"textVerticalAlignment", "^7"},
    {"renderTransform", "^8"},
    {"atlasSprite", "^9"},
    {"fontStyle", "^0"},
    {"margin", "^A"},
    {"border", "^B"},
    {"columnSpan", "^C"},
    {"rowSpan", "^D"},
    {"fontScale", "^E"},
    {"wrappingMode", "^F"},
    {"scaleToFit", "^G"},
    {"setBorderFromSprite", "^H"},
    {"spriteType", "^I"},
    {"atlasOverrideMaterial", "^J"},
    {"vertexColour", "^K"},
    {"fontColour", "^L"},
    {"convertedText", "^M"},
    {"textManagerMessage", "^N"},
    {"tintColour", "^O"},
    {"imageMaterial", "^P"},
};

/// Of classes that know nothing of documents, and of those whose fields are split.
const SceneKeys knownKeys[] = {
    {*reflect::TypeOf<RectOffset>(), {{"l", "left"}, {"r", "right"}, {"t", "top"}, {"b", "bottom"}}},
    {*reflect::TypeOf<Keyframe>(), {{"t", "time"}, {"v", "value"}, {"it", "inTangent"}, {"ot", "outTangent"}}},
    {*reflect::TypeOf<AnimationCurve>(), {{"wmb", "before"}, {"wme", "after"}, {"k", "keys"}}},
    {*reflect::TypeOf<Gradient::AlphaKey>(), {{"a", "alpha"}, {"t", "time"}}},
    {*reflect::TypeOf<Gradient::ColorKey>(), {{"c", "color"}, {"t", "time"}}},
    {*reflect::TypeOf<Gradient>(), {{"a", "alphaKeys"}, {"c", "colorKeys"}, {"m", "mode"}}},
    {*reflect::TypeOf<Camera>(),
     {{"cf", "clearFlags"},
      {"bg", "backgroundColor"},
      {"cm", "cullingMask"},
      {"o", "orthographic"},
      {"os", "orthographicSize"},
      {"fv", "fieldOfView"},
      {"nc", "nearClip"},
      {"fc", "farClip"},
      {"rx", "viewport.x"},
      {"ry", "viewport.y"},
      {"rw", "viewport.width"},
      {"rh", "viewport.height"},
      {"d", "depth"},
      {"oc", "useOcclusionCulling"},
      {"hd", "allowHDR"}}},
    {*reflect::TypeOf<Light>(),
     {{"ty", "type"},
      {"r", "range"},
      {"sa", "spotAngle"},
      {"c", "color"},
      {"i", "intensity"},
      {"bi", "bounceIntensity"},
      {"st", "shadows"},
      {"ss", "shadowStrength"},
      {"sr", "shadowResolution"},
      {"sb", "shadowBias"},
      {"snb", "shadowNormalBias"},
      {"snp", "shadowNearPlane"},
      {"rm", "renderMode"},
      {"cm", "cullingMask"}}},
    {*reflect::TypeOf<MeshFilter>(), {{"m", "mesh"}}},
    {*reflect::TypeOf<Renderer>(),
     {{"li", "lightmapIndex"},
      {"lso", "lightmapScaleOffset"},
      {"lpu", "lightProbeUsage"},
      {"mat", "materials"},
      {"mvm", "motionVectorGenerationMode"},
      {"rli", "realtimeLightmapIndex"},
      {"rlso", "realtimeLightmapScaleOffset"},
      {"rs", "receiveShadows"},
      {"rpu", "reflectionProbeUsage"},
      {"scm", "shadowCastingMode"},
      {"sli", "sortingLayerID"},
      {"sln", "sortingLayerName"},
      {"so", "sortingOrder"}}},
    {*reflect::TypeOf<UIGridColumn>(), {{"unit", "width.unit"}, {"v", "width.value"}, {"min", "minWidth"}, {"max", "maxWidth"}}},
    {*reflect::TypeOf<UIGridRow>(), {{"unit", "height.unit"}, {"v", "height.value"}, {"min", "minHeight"}, {"max", "maxHeight"}}},
    {*reflect::TypeOf<UITransform>(),
     {{"a", "angle"},
      {"rx", "rotation.x"},
      {"ry", "rotation.y"},
      {"rz", "rotation.z"},
      {"px", "pivot.x"},
      {"py", "pivot.y"},
      {"sx", "scale.x"},
      {"sy", "scale.y"},
      {"ox", "offset.x"},
      {"oy", "offset.y"},
      {"kx", "skew.x"},
      {"ky", "skew.y"}}},
};

} // namespace

// Puts this table in front of the former head. Only its address is kept, so it must live as long
// as types are looked up.
SceneKeys::SceneKeys(const reflect::Type& type, std::initializer_list<Key> keys)
    : type(type), keys(keys), next(std::exchange(allKeys, this))
{
}

// The spans stay valid when more types are added, since the map never moves its elements and the
// lists don't change again. If Resolve throws, nothing is kept and the next call tries again.
// Threads must take turns here.
std::span<const SceneKeys::Place> SceneKeys::Find(const reflect::Type& type)
{
    static std::unordered_map<const reflect::Type*, std::vector<Place>> resolved;
    const auto known = resolved.find(&type);
    return known != resolved.end() ? known->second : resolved.emplace(&type, Resolve(type)).first->second;
}

std::vector<SceneKeys::Place> SceneKeys::Resolve(const reflect::Type& type)
{
    std::vector<Place> places;
    // The table made last comes first. If a class and its base both define a key, both places are
    // listed, and a search from the front finds the one made later.
    for (const SceneKeys* each = allKeys; each; each = each->next) {
        if (!type.IsA(each->type))
            continue;
        for (const auto& [key, path] : each->keys) {
            Place place{key, nullptr, &type, 0};
            for (std::size_t begin = 0; begin < path.size();) {
                // Without another dot, find gives npos, and substr then takes all that is left.
                const std::string_view name = path.substr(begin, path.find('.', begin) - begin);
                const reflect::Field* field = place.type->FindField(name);
                if (!field)
                    throw std::logic_error(fmt::format("{} has no field {}.", type.name, path));
                // Keeps the first field of the path, but the type and the summed offset of the
                // last. For "width.unit" that is the field width, the type of unit, and both
                // offsets added.
                place = {key, place.field ? place.field : field, field->type, place.offset + field->offset};
                // Steps over the name and its dot: "width.unit" gives 0, 6 and then 11, which is
                // past its 10 characters.
                begin += name.size() + 1;
            }
            places.push_back(place);
        }
    }
    return places;
}

// A name without a partner comes back as the same view, so its text must outlive the use of the
// result.
std::string_view RemapPropertyName(std::string_view name)
{
    static const auto others = [] {
        std::unordered_map<std::string_view, std::string_view> map;
        for (const auto& [longName, code] : shortNames) {
            map.emplace(longName, code);
            map.emplace(code, longName);
        }
        return map;
    }();
    const auto found = others.find(name);
    return found == others.end() ? name : found->second;
}

void ReadEnumerators(std::string_view names, const reflect::Type& type, void* value)
{
    std::int64_t number = 0;
    // With <= an empty text, or what follows a final separator, is still looked up like any other
    // name.
    for (std::size_t begin = 0; begin <= names.size();) {
        const std::string_view name = names.substr(begin, names.find(", ", begin) - begin);
        const reflect::Enumerator* enumerator = type.FindEnumerator(name);
        const std::optional<std::int64_t> part = enumerator ? enumerator->value : FromText<std::int64_t>(name);
        if (!part)
            throw std::runtime_error(fmt::format("{} has no {:.100}", type.name, name));
        // Flags add up: values 1 and 2 give 3. The target isn't touched until all parts are known.
        number |= *part;
        begin += name.size() + 2;
    }
    if (!reflect::SetInteger(type, value, number))
        throw std::runtime_error("the number is too large or too small");
}

std::string EnumeratorsToText(const reflect::Type& type, const void* value)
{
    const std::int64_t number = reflect::GetInteger(type, value);
    // An exact match goes before a list of flags. It is also the only way to a name for 0, which
    // the loop skips.
    if (const reflect::Enumerator* enumerator = type.FindEnumerator(number))
        return std::string(enumerator->name);
    std::string names;
    std::int64_t left = number;
    // Each flag found takes its bits away, so a later one that needs them isn't named too. With
    // flags 1 and 2, the value 3 leaves 0, but 7 leaves 4.
    for (const reflect::Enumerator& each : type.enumerators)
        if (each.value != 0 && (left & each.value) == each.value) {
            names += (names.empty() ? "" : ", ") + std::string(each.name);
            left &= ~each.value;
        }
    // If bits are left over, the whole number is written instead of an incomplete list, and
    // ReadEnumerators can read either.
    return left == 0 && !names.empty() ? names : std::to_string(number);
}
