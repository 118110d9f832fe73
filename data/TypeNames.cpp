/*
 * Translates between reflected types and the names that stored data has for them. GetFullName
 * makes a name from a type, and Find goes the other way through a table whose keys are those same
 * names in lower case, so the two directions agree. The table is filled once, at the first search,
 * from the core types, the reflected types and the chain of Arrays; an Array constructed later
 * isn't found. GetShortName uses both directions to test whether a name still leads to its type
 * without the namespace.
 */
#include "data/TypeNames.h"

#include <algorithm>
#include <utility>

#include "core/StringHelper.h"
#include "engine/Math.h"
#include "engine/Object.h"

namespace TypeNames
{

namespace
{

constexpr std::string_view framework = "Zub.";
constexpr std::string_view core = "System.";
constexpr std::string_view engine = "VantorEngine.";

// The head of the chain of Arrays. It is null before any constructor runs, so Arrays in other
// source files can link themselves in, whatever the order in which those files are initialised.
constinit const Array* arrays = nullptr;

struct CoreType {
    std::string_view name;
    const reflect::Type& type;
};
// GetFullName searches this list by the address of the type, not by the type's own name.
const CoreType coreTypes[] = {
    {"System.Boolean", *reflect::TypeOf<bool>()},       {"System.Char", *reflect::TypeOf<char16_t>()},
    {"System.SByte", *reflect::TypeOf<std::int8_t>()},  {"System.Byte", *reflect::TypeOf<std::uint8_t>()},
    {"System.Int16", *reflect::TypeOf<std::int16_t>()}, {"System.UInt16", *reflect::TypeOf<std::uint16_t>()},
    {"System.Int32", *reflect::TypeOf<std::int32_t>()}, {"System.UInt32", *reflect::TypeOf<std::uint32_t>()},
    {"System.Int64", *reflect::TypeOf<std::int64_t>()}, {"System.UInt64", *reflect::TypeOf<std::uint64_t>()},
    {"System.Single", *reflect::TypeOf<float>()},       {"System.Double", *reflect::TypeOf<double>()},
    {"System.String", *reflect::TypeOf<std::string>()}, {"System.Object", *reflect::TypeOf<reflect::Value>()},
};

/// Of the engine, under the names that they have here and in data. Only the scene object is called "GameObject" there.
constexpr std::string_view engineTypes[] = {
    "Object",
    "Component",
    "Transform",
    "Vector2",
    "Vector3",
    "Vector4",
    "Quaternion",
    "Color",
    "Color32",
    "Rect",
    "RectOffset",
    "Ray",
    "Plane",
    "Bounds",
    "AnimationCurve",
    "Keyframe",
    "Gradient",
    "Camera",
    "Light",
    "LightType",
    "Renderer",
    "Mesh",
    "MeshFilter",
    "MeshRenderer",
    "LineRenderer",
    "Material",
    "Shader",
    "Texture",
    "Texture2D",
    "RenderTexture",
    "ParticleSystem",
    "ParticleSystemRenderer",
    "Animator",
    "AnimationClip",
    "AnimatorOverrideController",
    "Rigidbody",
    "Collider",
    "BoxCollider",
    "SphereCollider",
    "MeshCollider",
    "CapsuleCollider",
    "ContactPoint",
    "KeyCode",
    "CharacterJoint",
    "SoftJointLimit",
    "AudioClip",
    "AudioSource",
    "AudioListener",
    "Touch",
    "TouchPhase",
    "ScreenOrientation",
    "SkinnedMeshRenderer",
};

// The description of a reference has the class to which it leads as its element. Other types come
// back unchanged.
const reflect::Type& ClassOf(const reflect::Type& type)
{
    return type.kind == reflect::Kind::Object ? *type.elements->value : type;
}

bool IsList(const reflect::Type& type)
{
    return type.elements && type.elements->visit && !type.elements->key && type.kind == reflect::Kind::List;
}

const std::unordered_map<std::string, const reflect::Type*>& GetTypes()
{
    static const auto types = [] {
        // emplace keeps the first entry of a key, so where names coincide, core types win over
        // reflected ones, and those over Arrays.
        std::unordered_map<std::string, const reflect::Type*> byName;
        for (const CoreType& each : coreTypes)
            byName.emplace(StringHelper::ToLower(each.name), &each.type);
        for (const reflect::Type* type : reflect::Type::GetAll())
            byName.emplace(StringHelper::ToLower(GetFullName(*type)), type);
        for (const Array* array = arrays; array; array = array->next)
            byName.emplace(StringHelper::ToLower(GetFullName(array->type)), &array->type);
        return byName;
    }();
    return types;
}

const reflect::Type* FindInSpaces(const std::string& lowerName)
{
    // The first hit counts. "single" is found neither as it is nor as "zub.single", but as
    // "system.single". A name that has its namespace already is found in the first round, with
    // nothing put before it.
    for (const std::string_view space : {std::string_view(), framework, core, engine})
        if (const auto type = GetTypes().find(StringHelper::ToLower(space) + lowerName); type != GetTypes().end())
            return type->second;
    return nullptr;
}

// Their names follow from their elements: the list of float is entered as "system.single[]", and
// so "Single[]" finds it too.
const Array knownArrays[] = {
    Array(*reflect::TypeOf<std::vector<bool>>()),        Array(*reflect::TypeOf<std::vector<std::int32_t>>()),
    Array(*reflect::TypeOf<std::vector<float>>()),       Array(*reflect::TypeOf<std::vector<std::string>>()),
    Array(*reflect::TypeOf<std::vector<Vector2>>()),     Array(*reflect::TypeOf<std::vector<Vector3>>()),
    Array(*reflect::TypeOf<std::vector<Vector4>>()),     Array(*reflect::TypeOf<std::vector<Color>>()),
    Array(*reflect::TypeOf<std::vector<Ref<Object>>>()), Array(*reflect::TypeOf<std::vector<reflect::Value>>()),
};

} // namespace

// Puts itself at the head, with the former head as its next. The chain holds the object's address,
// so an Array has to stay where it was constructed until the program ends.
Array::Array(const reflect::Type& type) : type(type), next(std::exchange(arrays, this)) {}

const reflect::Type* Find(std::string_view name)
{
    // Graphs and layouts ask for the same few names again and again. What isn't found isn't kept, as names come from outside.
    static std::unordered_map<std::string, const reflect::Type*> found;
    // Types without a name would go under the empty key, so an empty name isn't looked up.
    if (name.empty())
        return nullptr;
    // The spelling is kept as it was asked, so a repeated name is found without changing its case
    // first.
    const std::string asked(name);
    if (const auto known = found.find(asked); known != found.end())
        return known->second;
    const std::string lower = StringHelper::ToLower(name);
    // If this fails for "Zub.Vector3", the search is made again for "vector3", which leads to
    // "VantorEngine.Vector3".
    const reflect::Type* type = FindInSpaces(lower);
    // In data, the framework's namespace has more classes than here.
    if (const std::string space = StringHelper::ToLower(framework); !type && lower.starts_with(space))
        type = FindInSpaces(lower.substr(space.size()));
    return type ? found.emplace(asked, type).first->second : nullptr;
}

std::string GetFullName(const reflect::Type& type)
{
    // Flags go by the name of a list of bool, without a look at their elements.
    if (type.kind == reflect::Kind::Flags)
        return "System.Boolean[]";
    if (IsList(type)) {
        // Lists in lists add a pair of brackets each: "System.Single[][]". If the element has no
        // name, neither has the list; otherwise it would be called just "[]".
        const std::string element = GetFullName(*type.elements->value);
        return element.empty() ? element : element + "[]";
    }
    const reflect::Type& named = ClassOf(type);
    if (const auto* found = std::ranges::find(coreTypes, &named, [](const CoreType& each) { return &each.type; });
        found != std::end(coreTypes))
        return std::string(found->name);
    if (named.name == "SceneObject")
        return fmt::format("{}GameObject", engine);
    if (std::ranges::find(engineTypes, named.name) != std::end(engineTypes))
        return fmt::format("{}{}", engine, named.name);
    // Whatever is in neither list keeps its own name, with no namespace added, or stays empty.
    return std::string(named.name);
}

std::string GetShortName(const reflect::Type& type)
{
    std::string full = GetFullName(type);
    // "System.Single" becomes "Single". Without a dot, rfind gives npos, and npos + 1 is 0, so the
    // whole name remains.
    const std::string shorter = full.substr(full.rfind('.') + 1);
    // If another type is found first under the short name, such as one without a namespace, the
    // two searches differ and the full name is kept.
    return Find(shorter) == Find(full) ? shorter : full;
}

} // namespace TypeNames
