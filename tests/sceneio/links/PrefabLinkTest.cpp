/*
 * Checks that a PrefabLink puts a copy of its template below itself and applies the recorded
 * changes to that copy only. Most tests build a numbered template with MakeRoom, record changes by
 * component number through RecordedLink, expand the link and compare the copy and the log with
 * what was recorded. Changes find their target by two keys: the hash of the chain of links that
 * leads to the copy, and the fileID within the template. The later tests cover links inside
 * templates, links that refer to each other, pooling, lookup by key, and templates that contain
 * themselves.
 */
#include "sceneio/links/PrefabLink.h"

#include "core/ContentAsset.h"
#include "core/ObjectPoolManager.h"
#include "engine/Log.h"
#include "tests/sceneio/Cabinet.h"
#include "tests/sceneio/links/RecordedLink.h"
#include "ui/render/UIImage.h"

namespace
{

using PrefabLinkInternals::ComponentGameObjectFlags;
using PrefabLinkInternals::ComponentGameObjectInfo;
using PrefabLinkInternals::PrefabGameObjectInfo;

/// A template of a room with a box: 1 and 4 are their transforms, 2 and 5 their cabinets, 6 is a picture in the box.
class PrefabLinkTest : public testing::Test
{
protected:
    PrefabLinkTest() { World::Reset(); }

    // The numbers follow the order in which Number visits the components. 3 is the room's
    // PrefabRoot, which Number adds before it starts to count, so the box begins at 4.
    static constexpr std::int32_t roomTransform = 1, roomCabinet = 2, boxTransform = 4, boxCabinet = 5, boxPicture = 6;

    static SceneObject& MakeRoom(const char* name = "Room", std::int32_t guid = 77)
    {
        SceneObject& room = SceneObject::CreateTemplate(name);
        room.AddComponent<Cabinet>();
        SceneObject& box = SceneObject::CreateTemplate("Box");
        box.GetTransform().SetParent(&room.GetTransform(), false);
        box.AddComponent<Cabinet>().drawers = {{.label = "socks"}, {.label = "hats"}};
        box.AddComponent<UIImage>();
        // Has to come last, as a component added afterwards would get no fileID and no change
        // could reach it.
        Number(room, guid);
        return room;
    }
    static SceneObject& ChildOf(const SceneObject& object, std::size_t index = 0)
    {
        return object.GetTransform().GetChildren()[index]->GetSceneObject();
    }

    LogCapture log;
};

TEST_F(PrefabLinkTest, MembersGetTheRecordedValues)
{
    SceneObject& room = MakeRoom();
    auto& material = World::CreateAsset<Mesh>();
    RecordedLink link(room);
    // "$" after a name sets the size of a list and "[i]" one element: heights gets 3 elements,
    // then 7 in the middle, which gives {0, 7, 0}. drawers shrinks from two to one before its
    // label changes. The first neighbour is set before the size, an order that has to work too. A
    // reference names a component by fileID and then a type on the same object, so roomTransform
    // with Cabinet means the room's Cabinet.
    link.In(boxCabinet)
        .Set("locked", 1)
        .Set("shelves", -5)
        .Set("volume", 2)
        .Set("price", 2.5f)
        .Set("text", "Ünï")
        .Set("wood", "Elm")
        .Set("doors", "Left, Back")
        .Set("size", Vector3{4, 5, 6})
        .Set("paint.g", 0.25f)
        .Set("margin.nothing.left", 3) // Once it had something in between.
        .Set("heights$", 3)
        .Set("heights[1]", 7.f)
        .Set("drawers$", 1)
        .Set("drawers[0].label", "shoes")
        .Refer("shape", &material)
        .Refer("room", link.link, boxTransform, reflect::TypeOf<Transform>())
        .Refer("neighbours[0]", nullptr)
        .Set("neighbours$", 2)
        .Refer("neighbours[1]", link.link, roomTransform, reflect::TypeOf<Cabinet>());
    link.In(boxPicture).Set("tintColour.r", 0.5f).Set("Enabled", 0);
    link.In(boxTransform).Set("localPosition", Vector3{1, 2, 3});

    const SceneObject& copy = link.Expand();
    const auto& box = ChildOf(copy).RequireComponent<Cabinet>();
    EXPECT_TRUE(box.locked);
    EXPECT_EQ(box.shelves, -5);
    EXPECT_EQ(box.volume, 2);
    EXPECT_EQ(box.price, 2.5f);
    EXPECT_EQ(box.text, "Ünï");
    EXPECT_EQ(box.wood, Cabinet::Wood::Elm);
    // The two names are combined as flags into one value.
    EXPECT_EQ(int(box.doors), 5);
    EXPECT_EQ(box.size, Vector3(4, 5, 6));
    // Only g was recorded; the other channels keep the 1 they had.
    EXPECT_EQ(box.paint, Color(1, 0.25f, 1, 1));
    // The unknown "nothing" in the path is skipped, and the value still reaches margin.left.
    EXPECT_EQ(box.margin.left, 3);
    EXPECT_EQ(box.heights, (std::vector<float>{0, 7, 0}));
    EXPECT_EQ(box.drawers, (std::vector<Cabinet::Drawer>{{.label = "shoes"}}));
    EXPECT_EQ(box.shape, &material);
    EXPECT_EQ(box.room, &box.GetSceneObject());
    EXPECT_EQ(box.neighbours, (std::vector<Ref<Component>>{nullptr, copy.GetComponent<Cabinet>()}));
    const auto& picture = ChildOf(copy).RequireComponent<UIImage>();
    EXPECT_EQ(picture.GetTintColour().r, 0.5f);
    EXPECT_FALSE(picture.IsEnabled());
    EXPECT_EQ(box.GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
    // The message is built only if the expectation fails, so there is a first line whenever it's
    // read.
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
    EXPECT_FALSE(ChildOf(room).RequireComponent<Cabinet>().locked) << "The template itself stays.";
}

TEST_F(PrefabLinkTest, DamagedChangesCostOnlyThemselves)
{
    RecordedLink link(MakeRoom());
    // Places outside the data, a name the enum lacks, sizes that can't be, and paths that lead
    // nowhere. Read the way Refer encodes a place, INT32_MIN would mean 2147483646. The good price
    // comes last, so it arrives only if nothing before it stopped the rest.
    link.In(boxCabinet)
        .Set("text", 1'000'000)
        .Set("wood", "Ebony")
        .Set("shape", 5)
        .Set("finish", INT32_MIN)
        .Set("drawers$", INT32_MAX)
        .Set("drawers$", -1)
        .Set("shelves", 70'000)
        .Refer("shape", &link.link)
        .Set("heights[1000000]", 1)
        .Set("drawers[", 1)
        .Set("paint", 1)
        .Set("creak$", 1)
        .Set("", 1)
        .Set("price", 4.f);
    link.In(99).Set("price", 5.f); // It's gone from the template.
    // An owner of -1 is what Set writes when no In came before it; the entry belongs to no
    // component.
    link.changes.componentPropertyInfo.push_back({-1, link.Text("price"), 0});
    const auto& box = ChildOf(link.Expand()).RequireComponent<Cabinet>();
    EXPECT_EQ(box.price, 4);
    // Both bad sizes are refused outright, so the two drawers of the template remain.
    EXPECT_EQ(box.drawers.size(), 2);
    // There are fewer errors than damaged entries: some are passed over without a message.
    EXPECT_EQ(log.Count(LogLevel::Error), 7);
    EXPECT_TRUE(log.Has("Link: Cabinet.wood: Cabinet+Wood has no Ebony"));
}

TEST_F(PrefabLinkTest, ObjectsAreChangedAndAdded)
{
    using enum ComponentGameObjectFlags;
    RecordedLink link(MakeRoom());
    const auto change = [&](std::int32_t fileID, int flags) {
        ComponentGameObjectInfo info;
        info.prefabLinkHash = RecordedLink::ownHash;
        info.fileID = fileID;
        info.componentGameObjectFlags = static_cast<ComponentGameObjectFlags>(flags);
        // Every entry carries a layer and a tag, but only the flags decide whether they are used.
        info.layer = 9;
        // The tag is recorded by hash alone and isn't put into the stringPool, so it has to be
        // resolved without the link's own strings.
        info.tagStringReference = StringHelper::GetHashCode("EditorOnly");
        link.changes.componentGameObjectInfo.push_back(info);
    };
    change(boxTransform, int(hasActiveDisabled) | int(hasLayer) | int(hasTag));
    change(roomTransform, int(hasActiveDisabled));
    link.In(boxTransform).Set("price", 6.f);
    // Turns the entry that In has just made into a new component. Its fileID now names the object
    // that receives it, and the price recorded for it goes to the new Cabinet, not to the one the
    // box already had.
    link.changes.prefabComponentInfo[0].create = true;
    link.changes.prefabComponentInfo[0].typeReference = link.Text("Cabinet");

    SceneObject& sources = SceneObject::Create("Sources", &link.link.GetTransform());
    link.link.prefabGameObjectContainer = &sources;
    // The entry recorded last is expected to come first among the box's children.
    for (const char* name : {"Second", "First"}) {
        PrefabGameObjectInfo info; // By the name of the object above it.
        info.prefabLinkHash = RecordedLink::ownHash;
        info.prefabGuid = StringHelper::GetHashCode("Box");
        info.gameObject = &SceneObject::Create(name, &sources.GetTransform());
        link.link.prefabGameObjectInfo.push_back(info);
    }

    const SceneObject& copy = link.Expand();
    EXPECT_TRUE(copy.IsActiveSelf()) << "The template's own state counts.";
    const SceneObject& box = ChildOf(copy);
    EXPECT_FALSE(box.IsActiveSelf());
    EXPECT_EQ(box.GetLayer(), 9);
    EXPECT_EQ(box.GetTag(), "EditorOnly");
    EXPECT_EQ(static_cast<Cabinet*>(box.GetComponents().back())->price, 6);
    ASSERT_EQ(box.GetTransform().GetChildren().size(), 2);
    EXPECT_EQ(ChildOf(box).GetName(), "First");
    EXPECT_TRUE(link.link.ContainsGameObject(ChildOf(box)));
    EXPECT_EQ(link.link.GetTransform().GetChildren().size(), 1) << "Only the copy.";
}

/// Hall > Suite > Room, each by a link in the one before.
TEST_F(PrefabLinkTest, LinksChangeWhatOtherLinksMake)
{
    SceneObject& suite = SceneObject::CreateTemplate("Suite");
    RecordedLink toRoom(MakeRoom(), &suite.GetTransform(), true);
    toRoom.In(roomCabinet).Set("price", 2.f).Set("weight", 2.f);
    // The changes must be in the link before Suite is copied, as the copies get only what the link
    // itself holds.
    toRoom.Finish();
    // Numbered after the link was put in, so that the link has a fileID of its own in Suite.
    Number(suite, 5);
    const std::int32_t toRoomID = suite.RequireComponent<PrefabRoot>().FindFileID(toRoom.link);
    SceneObject& hall = SceneObject::CreateTemplate("Hall");
    // The RecordedLink is gone after this line, but the component belongs to its object and stays.
    PrefabLink& toSuite = RecordedLink(suite, &hall.GetTransform(), true).link;
    Number(hall, 6);
    const std::int32_t toSuiteID = hall.RequireComponent<PrefabRoot>().FindFileID(toSuite);

    // The hash of the way to an inner copy, from the inside out: each link's fileID, then the guid
    // of the template that holds it. The room's link is toRoomID in 5, and the suite's link is
    // toSuiteID in 6.
    const auto hashOf = [](std::vector<std::int32_t> words) {
        std::vector<std::uint32_t> bits(words.begin(), words.end());
        return static_cast<std::int32_t>(MM3GenerateHash32(bits, PrefabLink::prefabLinkHashSeed));
    };
    SceneObject& house = SceneObject::Create("House");
    house.SetActive(false);
    auto& houseRoot = house.AddComponent<PrefabRoot>();
    houseRoot.prefabGuid = 8;
    // Version 10 ends the chain below the outermost link. Versions 9 and 5 also add that link's
    // own place, 3 in the house with guid 8, so the same target has a different hash.
    for (const auto& [version, hash] :
         std::initializer_list<std::pair<int, std::int32_t>>{{10, hashOf({toRoomID, 5, toSuiteID, 6})},
                                                             {9, hashOf({toRoomID, 5, toSuiteID, 6, 3, 8})},
                                                             {5, hashOf({toRoomID, 5, toSuiteID, 6, 3, 8})}}) {
        RecordedLink link(hall, &house.GetTransform());
        link.link.prefabLinkVersion = version;
        // Number isn't used here: each round makes a new link, and it must be number 3 for the
        // hashes above to fit.
        houseRoot.fileIDs = {3};
        houseRoot.fileComponents = {&link.link};
        link.In(roomCabinet, hash).Set("price", 3.f);
        const auto& cabinet = *link.Expand().GetComponentInChildren<Cabinet>(true);
        EXPECT_EQ(cabinet.price, 3) << version;
        EXPECT_EQ(cabinet.weight, 2) << "The inner link's change stays.";
        // Version 9 already calls itself by the hash of an empty chain, although its hashes for
        // inner links still include 3 and 8.
        EXPECT_EQ(link.link.BuildPrefabLinkHash(link.link), version == 5 ? hashOf({3, 8}) : RecordedLink::ownHash);
    }
}

TEST_F(PrefabLinkTest, LinksReferToEachOthersCopies)
{
    SceneObject& room = MakeRoom();
    SceneObject& house = SceneObject::Create("House");
    RecordedLink left(room, &house.GetTransform()), right(room, &house.GetTransform());
    // With fileID 0 and no type the reference means the link itself, not something in its copy.
    // Used as a size, the same value is negative and is refused, so the valid size after it
    // counts.
    left.In(roomCabinet)
        .Refer("room", right.link, boxTransform, reflect::TypeOf<Transform>())
        .Refer("neighbours$", right.link, 0, nullptr) // A number, which is a damaged size.
        .Set("neighbours$", 1)
        .Refer("neighbours[0]", right.link, 0, nullptr);
    right.In(roomCabinet).Refer("wall", left.link, boxCabinet, reflect::TypeOf<Transform>());
    left.Finish();
    right.Finish();
    // The first link to expand refers to a copy that doesn't exist yet, so its references need the
    // other link's copy before they can be filled. Both links had to be finished before this loop,
    // since it calls Expand on the links directly.
    for (PrefabLink* link : house.GetComponentsInChildren<PrefabLink>(true))
        link->Expand();
    const auto& leftCabinet = left.link.PrefabInstance()->RequireComponent<Cabinet>();
    EXPECT_EQ(leftCabinet.room, &ChildOf(*right.link.PrefabInstance()));
    EXPECT_EQ(leftCabinet.neighbours[0], &right.link);
    EXPECT_EQ(right.link.PrefabInstance()->RequireComponent<Cabinet>().wall, &ChildOf(*left.link.PrefabInstance()).GetTransform());
}

TEST_F(PrefabLinkTest, EachLinkMakesOneCopy)
{
    SceneObject& room = MakeRoom();
    room.SetActive(false);
    // Finish isn't called, so this also shows that a link without modifications expands.
    PrefabLink& link = RecordedLink(room).link;
    SceneObject& object = link.GetSceneObject();
    object.SetActive(true);
    ASSERT_TRUE(link.PrefabInstance()) << "By itself, when it's created.";
    // Expanding again must keep the copy and not add a second one.
    link.Expand();
    EXPECT_EQ(object.GetTransform().GetChildren().size(), 1);
    EXPECT_FALSE(link.PrefabInstance()->IsActiveSelf());
    EXPECT_EQ(link.PrefabInstance()->GetName(), "Room");

    const SceneObject& copy = World::Instantiate(object);
    EXPECT_EQ(copy.GetTransform().GetChildren().size(), 1);
    // The clone brought its child along. Its link has to adopt that child, and neither make
    // another nor point to the original's copy.
    EXPECT_EQ(copy.RequireComponent<PrefabLink>().PrefabInstance(), &ChildOf(copy));

    World::DestroyImmediate(&link);
    EXPECT_TRUE(object.GetTransform().GetChildren().empty());

    SceneObject& pooled = SceneObject::CreateTemplate("Pooled");
    pooled.AddComponent<PoolObject>().maxWarmUpInstances = 1;
    pooled.AddComponent<PrefabLink>().prefabLink = &room;
    ObjectPoolManager::WarmUpPool(pooled.RequireComponent<PoolObject>());
    // The instance is still disabled, so its copy can't depend on the object being activated
    // first.
    EXPECT_TRUE(ObjectPoolManager::InstantiateDisabled(&pooled)->RequireComponent<PrefabLink>().PrefabInstance());
}

TEST_F(PrefabLinkTest, TemplatesAreFoundByTheirKeys)
{
    // Static, since neither the local class nor the lambda without captures could use a local
    // variable.
    static Ref<SceneObject> room;
    room = &MakeRoom();
    struct Loaded : ContentAsset {
        Object* Asset() const override { return room; }
        bool Error() const override { return false; }
        bool UnloadAsset() override { return false; }
    };
    PrefabLink& link = RecordedLink(*room).link;
    // Leaves the key as the only way to the template.
    link.prefabLink = nullptr;
    link.prefabLinkAssetGuid = "rooms/Room.json";
    link.Expand();
    // A key that isn't found leaves the link unexpanded and logs nothing, so a later call can try
    // again.
    EXPECT_FALSE(link.IsExpanded());
    ContentAsset::find = Bind([](const std::string& path) -> std::shared_ptr<ContentAsset> {
        return path == "rooms/Room.json" ? std::make_shared<Loaded>() : nullptr;
    });
    link.Expand();
    EXPECT_TRUE(link.PrefabInstance());
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(PrefabLinkTest, ATemplateThatLinksItselfEndsThere)
{
    SceneObject& day = SceneObject::CreateTemplate("Day");
    SceneObject& night = SceneObject::CreateTemplate("Night");
    PrefabLink& toNight = RecordedLink(night, &day.GetTransform(), true).link;
    PrefabLink& toDay = RecordedLink(day, &night.GetTransform(), true).link;
    // RecordedLink makes its objects inactive, and their copies would be inactive too and wouldn't
    // expand by themselves.
    for (PrefabLink* link : {&toNight, &toDay})
        link->GetSceneObject().SetActive(true);
    // Day brings Night, whose link leads back to Day. The chain has to stop there with an error.
    RecordedLink(day).link.GetSceneObject().SetActive(true);
    EXPECT_TRUE(log.Has("The template Day contains a link to itself", LogLevel::Error));

    // Also among what an author has added to a copy, which is expanded later.
    toDay.prefabLink = nullptr;
    RecordedLink added(day, nullptr, true);
    added.link.GetSceneObject().SetActive(true);
    added.link.GetTransform().SetParent(&toNight.GetTransform(), false);
    PrefabGameObjectInfo info;
    info.prefabLinkHash = RecordedLink::ownHash;
    // Places the added link below the root of Night's copy. The way is then Day, Night, and Day
    // again through the addition.
    info.prefabGuid = StringHelper::GetHashCode("Night");
    info.gameObject = &added.link.GetSceneObject();
    toNight.prefabGameObjectInfo.push_back(info);
    RecordedLink(day).link.GetSceneObject().SetActive(true);
    // One error for each of the two circles, which also shows that neither is reported repeatedly.
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
}

TEST_F(PrefabLinkTest, LinksToAnObjectAboveThemMakeNothing)
{
    SceneObject& room = SceneObject::Create("Room");
    // Inactive while it's built, so no link wakes up before it has its template.
    room.SetActive(false);
    for (int i = 0; i < 5; ++i)
        SceneObject::Create("Door", &room.GetTransform()).AddComponent<PrefabLink>().prefabLink = &room;
    room.SetActive(true);
    for (const Transform* door : World::Instantiate(room).GetTransform().GetChildren())
        EXPECT_TRUE(door->GetChildren().empty());
    // Five doors report it when the room is activated and the five in its copy do so again.
    EXPECT_EQ(log.Count(LogLevel::Error), 10);
}

} // namespace
