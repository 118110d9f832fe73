#include "program/characters/FigureStand.h"

#include "content/GameAssetManager.h"
#include "engine/SceneObject.h"
#include "engine/input/Input.h"
#include "world/characters/CharacterSkinEditor.h"

namespace
{

constexpr const char* context = "Figures";

void Place(IGameAssetInstance* figure, Transform& stand)
{
    if (figure)
        figure->GetRoot().GetTransform().SetParent(&stand, false);
}

} // namespace

void FigureStand::WhenStarted()
{
    factory = GameAssetManager::Instance()->GetAssetFactory<CharacterSkinFactory>("SK:" + skin, context);
    StartRoutine(Show());
}

Task<> FigureStand::Show()
{
    co_await factory->Load();
    Place(factory->Instantiate(), GetTransform());
}

void FigureStand::WhenDestroyed()
{
    if (factory)
        factory->Unload();
}

void HeadStand::WhenStarted()
{
    editor = GameAssetManager::Instance()->GetAssetFactory<CharacterSkinEditor>(fmt::format("SE:{}+{}", heads.at(head), body), context);
    StartRoutine(Show());
}

Task<> HeadStand::Show()
{
    co_await editor->Load();
    Place(editor->Instantiate(), GetTransform());
}

void HeadStand::EachFrame()
{
    if (!Input::WentDown(KeyCode::H))
        return;
    head = (head + 1) % heads.size();
    editor->RefreshSkin({{"Head", heads[head]}, {"Body", body}});
}

void HeadStand::WhenDestroyed()
{
    if (editor)
        editor->Unload();
}

#include "program/characters/FigureStand.described.h"
