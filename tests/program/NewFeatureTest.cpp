#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "data/DataTable.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"

// A small feature as somebody adds it, who touches no file but his own.

struct Postcard {
    REFLECTED(Postcard)

    std::string place;
    std::string picture;
};
DESCRIBE(Postcard){.fields = {FIELD(place), FIELD(picture)}};

class PostcardManager final : public MonoSingletonAuto<PostcardManager>, public IGameFlow
{
    REFLECTED_OBJECT(PostcardManager)

public:
    Task<> OnBootStart(int /*bootCount*/) override
    {
        hasHeardOfStart = true;
        co_return;
    }

    bool hasHeardOfStart = false;
};
DESCRIBE(PostcardManager, MonoSingletonBase, IGameFlow){};

namespace
{

const ServiceRegistration<PostcardManager> service;
const DataTable<Postcard> postcards(ProfileManager::idBoot4, "Postcards.JSON", &Postcard::place);

class MenuMode_Postcards final : public MenuMode
{
protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Shop.json"}; }
};

class NewFeatureTest : public ProgramTest
{
};

TEST_F(NewFeatureTest, RegistersItsServiceItsFileAndItsScreen)
{
    const MenuModeRegistration<MenuMode_Postcards> screen(MenuModes::storyBoard); // Other tests may want the mode.
    WriteDataFile("Postcards.JSON", R"([{"place": "Harbour", "picture": "Boats"}])");
    Start();
    ASSERT_TRUE(AwaitMenu());
    ASSERT_TRUE(PostcardManager::NullableInstance()) << "Nobody has asked for it.";
    EXPECT_TRUE(PostcardManager::Instance()->hasHeardOfStart);
    ASSERT_TRUE(postcards.Find("Harbour"));
    EXPECT_EQ(postcards.Find("Harbour")->picture, "Boats");
    ASSERT_TRUE(AwaitThat([] { return !MenuController::GenericTransitionActive(); }));
    MenuController::TransitionToMode(MenuModes::storyBoard);
    EXPECT_TRUE(AwaitThat([] { return MenuController::GetMode() == MenuModes::storyBoard; }));
}

} // namespace
