/*
 * Checks what becomes of references, casts and memory when an object ends. ObjectTable::End makes
 * references to the object read as null at once, but the memory stays until
 * ObjectTable::FreeDestroyed runs with no MemoryKeeper left. Bell counts its destructor calls,
 * which shows the tests when the memory is freed.
 */
#include "engine/ObjectTable.h"
#include "engine/Task.h"

namespace
{

struct Interface {
    virtual void Ring() = 0;

protected:
    // Protected and not virtual, so no outside code can delete an object through a pointer to
    // Interface.
    ~Interface() = default;
};

class Bell : public Object, public Interface
{
public:
    explicit Bell(int& freed) : freed(freed) {}
    ~Bell() override { ++freed; }
    void Ring() override {}

private:
    int& freed;
};

class Gong : public Object, public WaitHandle, public Interface
{
public:
    bool KeepWaiting() const override { return false; }
    void Ring() override {}
};

} // namespace

TEST(ObjectTest, ReferenceReadsAsNullOnceTheObjectEnded)
{
    int freed = 0;
    auto* bell = new Bell(freed);
    const Ref<Bell> reference = bell;
    const Ref<Interface> interface = reference;
    const Ref<Object> object = reference;
    EXPECT_EQ(reference, bell);
    EXPECT_TRUE(interface && object);

    ObjectTable::End(*bell);
    Bell next(freed); // It takes over the place in the table.
    EXPECT_FALSE(reference || interface || object);
    try {
        reference->Ring();
        ADD_FAILURE() << "A dead reference was usable.";
    } catch (const std::logic_error& error) {
        EXPECT_NE(std::string_view(error.what()).find("Bell"), std::string_view::npos) << error.what();
    }

    EXPECT_EQ(freed, 0);
    ObjectTable::FreeDestroyed();
    // Only the first bell is counted; next stands on the stack and lives until the test returns.
    EXPECT_EQ(freed, 1);
}

TEST(ObjectTest, CastsFindTheInterfaceInEachClass)
{
    int freed = 0;
    Bell bell(freed);
    Gong gong;
    for (int round = 0; round < 2; ++round) { // The second time it is known where to look.
        EXPECT_EQ(CastTo<Interface>(&bell), &bell);
        EXPECT_EQ(CastTo<Interface>(&gong), &gong);
        EXPECT_EQ(CastTo<WaitHandle>(&bell), nullptr);
        EXPECT_EQ(CastTo<WaitHandle>(&gong), &gong);
    }
    EXPECT_EQ(CastTo<Interface>(nullptr), nullptr);
}

TEST(ObjectTest, KeptMemoryIsFreedAfterTheLastKeeper)
{
    int freed = 0;
    auto* bell = new Bell(freed);
    std::optional<MemoryKeeper> keeper(*bell);
    // The copy keeps the memory as well, so resetting the first keeper alone must not free it.
    std::optional<MemoryKeeper> second(keeper);
    ObjectTable::End(*bell);
    keeper.reset();
    ObjectTable::FreeDestroyed();
    EXPECT_EQ(freed, 0);
    second.reset();
    EXPECT_EQ(freed, 0) << "The object may still be running.";
    ObjectTable::FreeDestroyed();
    EXPECT_EQ(freed, 1);
}
