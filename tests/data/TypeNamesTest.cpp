/*
 * Checks that a type's full and short names lead back to that type, and that lookup also accepts
 * looser spellings. Each row of the table is tried in both directions, from type to names and from
 * either name to type. Lists take the name of their element plus [], and a reference goes by the
 * name of what it points to.
 */
#include "data/TypeNames.h"

#include <gtest/gtest.h>

#include "core/Promise.h"
#include "engine/SceneObject.h"
#include "engine/sound/AudioComponents.h"

namespace
{

TEST(TypeNamesTest, TypesAreFoundByTheNamesThatDataGiveThem)
{
    const struct {
        const reflect::Type* type;
        std::string fullName;
        std::string shortName;
    } cases[] = {
        {reflect::TypeOf<float>(), "System.Single", "Single"},
        {reflect::TypeOf<std::string>(), "System.String", "String"},
        {reflect::TypeOf<std::vector<std::int32_t>>(), "System.Int32[]", "Int32[]"},
        {reflect::TypeOf<std::vector<bool>>(), "System.Boolean[]", "Boolean[]"},
        {reflect::TypeOf<Vector3>(), "VantorEngine.Vector3", "Vector3"},
        {reflect::TypeOf<SceneObject>(), "VantorEngine.GameObject", "GameObject"},
        {reflect::TypeOf<AudioSource>(), "VantorEngine.AudioSource", "AudioSource"},
        // The short name is taken: "Object" is a value of any type.
        {reflect::TypeOf<Object>(), "VantorEngine.Object", "VantorEngine.Object"},
        {reflect::TypeOf<reflect::Value>(), "System.Object", "Object"},
        {reflect::TypeOf<std::vector<Ref<Object>>>(), "VantorEngine.Object[]", "VantorEngine.Object[]"},
        {reflect::TypeOf<Zub::PromiseState>(), "Zub.PromiseState", "PromiseState"},
    };
    for (const auto& [type, fullName, shortName] : cases) {
        EXPECT_EQ(TypeNames::GetFullName(*type), fullName);
        EXPECT_EQ(TypeNames::GetShortName(*type), shortName);
        // Pointers are compared, so both names must lead to the one descriptor that TypeOf
        // returns, not to an equal copy.
        EXPECT_EQ(TypeNames::Find(fullName), type) << fullName;
        EXPECT_EQ(TypeNames::Find(shortName), type) << shortName;
    }
    // Lookup ignores case, though the names given out keep theirs.
    EXPECT_EQ(TypeNames::Find("gameobject"), reflect::TypeOf<SceneObject>());
    EXPECT_EQ(TypeNames::Find("Zub.Transform"), reflect::TypeOf<Transform>()) << "Data have it for more classes.";
    EXPECT_EQ(TypeNames::GetFullName(*reflect::TypeOf<Ref<SceneObject>>()), "VantorEngine.GameObject");
    // A lone suffix, a bare namespace and a list of lists name no type; the answer is null, not an
    // exception.
    for (const char* name : {"", "[]", "Nothing", "Zub.", "Transform[][]"})
        EXPECT_EQ(TypeNames::Find(name), nullptr) << name;
}

} // namespace
