/*
 * Changes, hides and destroys elements of small trees built by hand, without the program. The
 * functions find an element by its name below a screen, and the tests include the cases where
 * there's nothing to act on.
 */
#include "ui/shell/ScreenElements.h"

#include "core/ObjectPoolManager.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIImage.h"

TEST(ScreenElementsTest, ChangeWhatIsThere)
{
    World::Reset();
    SceneObject& screen = SceneObject::Create("Screen");
    auto& icon = SceneObject::Create("Icon", &screen.GetTransform()).AddComponent<UIImage>();
    ShowUIElement(&screen, "Icon", false);
    EXPECT_FALSE(icon.GetSceneObject().IsActive());
    SetImageAtlasSprite(&screen, "Icon", "Star");
    EXPECT_EQ(icon.GetAtlasSprite(), "Star");
    ShowUIElement(&screen, "Icon", true);
    EXPECT_TRUE(icon.GetSceneObject().IsActive());
    // The icon has no text block, so this call and the two with a null object below must simply do
    // nothing.
    SetTextBlockLocalisedText(&screen, "Icon", "TX_TAP"); // That is no text.
    SetImageAtlasSprite(nullptr, "Icon", "Moon");
    DestroyUIObject(nullptr, true);
}

TEST(ScreenElementsTest, ARowGoesBackToItsPool)
{
    World::Reset();
    SceneObject& row = SceneObject::CreateTemplate("Row");
    // This component is what sets the row apart from the single element, which is destroyed for
    // good.
    row.AddComponent<PoolObject>();
    row.AddComponent<UIImage>();
    auto& list = SceneObject::Create("List").AddComponent<UIStackPanel>();
    const Ref<SceneObject> pooled = ObjectPoolManager::Instantiate(&row, &list.GetTransform());
    const Ref<SceneObject> single = &SceneObject::Create("Single", &list.GetTransform()).AddComponent<UIImage>().GetSceneObject();
    World::Frame(0.01f);
    ASSERT_EQ(list.GetChildren().size(), 2);
    DestroyUIObject(pooled, true);
    DestroyUIObject(single, true);
    // Both have left the list before the next frame. After it the single one is gone, while the
    // pooled one lives on and is handed out again.
    EXPECT_TRUE(list.GetChildren().empty()) << "at once";
    World::Frame(0.01f);
    EXPECT_FALSE(single);
    ASSERT_TRUE(pooled);
    EXPECT_EQ(ObjectPoolManager::Instantiate(&row, &list.GetTransform()), pooled.Get());
}
