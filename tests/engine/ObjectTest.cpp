#include "engine/ObjectTable.h"

namespace
{

struct Interface {
    virtual void Ring() = 0;

protected:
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
    EXPECT_EQ(freed, 1);
}

TEST(ObjectTest, KeptMemoryIsFreedAfterTheLastKeeper)
{
    int freed = 0;
    auto* bell = new Bell(freed);
    std::optional<MemoryKeeper> keeper(*bell);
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
