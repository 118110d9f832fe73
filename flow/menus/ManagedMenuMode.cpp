/*
 * Takes one screen through its life: the template is loaded, instantiated, registered with the
 * controller that runs the modes, and bound to the screen's elements, and an unload takes all of
 * this down again. The logic object and the copy of the template are kept apart, so a mode without
 * a template can live with the object made in the constructor. A failure while loading undoes what
 * was done so far.
 */
#include "flow/menus/ManagedMenuMode.h"

#include "content/AssetManager.h"
#include "core/Core.h"
#include "core/EnumHelper.h"
#include "engine/Scene.h"
#include "flow/logic/LogicController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

// An object is made at once, because only it can name its assets. The first path alone is used,
// and an empty list leaves the mode without a template.
ManagedMenuMode::ManagedMenuMode(const MenuModeType& type) : mode(type.mode), make(type.make), menuMode(type.make())
{
    const std::vector<std::string>& assets = menuMode->EnumerateAssets();
    assetPath = assets.empty() ? "" : assets.front();
}

void ManagedMenuMode::RegisterMode(LogicControllerBase& modes)
{
    if (!menuMode)
        menuMode = make();
    modes.RegisterLogicMode(static_cast<int>(mode), menuMode);
}

void ManagedMenuMode::DeRegisterMode(LogicControllerBase& modes)
{
    if (!menuMode)
        return;
    modes.DeRegisterLogicMode(static_cast<int>(mode));
    // The member is cleared before Shutdown runs, so GetMenuMode already returns null to whatever
    // that calls, while the local pointer keeps the object alive.
    const std::shared_ptr<MenuMode> ended = std::exchange(menuMode, nullptr);
    ended->StopCoroutines(); // What they await may come when neither the screen nor its elements are there.
    try {
        ended->Shutdown();
    } catch (const std::exception&) {
        Log::Exception(ended->ClassName()); // It goes all the same.
    }
}

bool ManagedMenuMode::IsLoaded() const
{
    return asset && asset->Loaded();
}

Task<> ManagedMenuMode::Load(std::shared_ptr<LogicControllerBase> modes)
{
    try {
        co_await Prepare(modes);
    } catch (...) {
        // Without this a screen that failed after its asset came would count as loaded, since
        // IsLoaded looks only at the asset, and the next change would skip the load.
        DeRegisterMode(*modes);
        ReleaseAsset();
        throw;
    }
}

Task<> ManagedMenuMode::Prepare(std::shared_ptr<LogicControllerBase> modes)
{
    asset = AssetManager::LoadAsset(assetPath, true);
    co_await asset;
    const auto* original = asset->GetAsset<SceneObject>();
    if (!original)
        throw std::runtime_error(fmt::format("The screen \"{}\" can't be loaded: {}", EnumHelper::EnumName(mode), assetPath));
    SceneObject& screen = World::InstantiateInactive(*original);
    root = &screen;
    screen.SetName(MenuController::UIAssetName(screen));
    Scene::KeepThroughLoads(screen);
    Widget::BindAll(screen);
    screen.SetActive(true);
    MenuController::SetUIRootCamera(mode);

    // After an unload there is no object, and registering makes it, so this must come before the
    // two steps that use menuMode.
    RegisterMode(*modes);
    BindElements();
    co_await menuMode->Awake_Async();
    if (!menuMode->ModeAwake())
        menuMode->Awake();

    MenuController::EnableModeUIRoot(mode, false);
}

Task<> ManagedMenuMode::Unload(std::shared_ptr<LogicControllerBase> modes)
{
    DeRegisterMode(*modes);
    ReleaseAsset();
    co_await Core::UnloadUnusedAssets();
}

void ManagedMenuMode::Release()
{
    if (menuMode)
        menuMode->StopCoroutines();
    menuMode = nullptr;
    ReleaseAsset();
}

void ManagedMenuMode::ReleaseAsset()
{
    // The copy goes before the asset it was made from. Both members are cleared first, so a second
    // call finds nothing to do.
    if (SceneObject* screen = std::exchange(root, nullptr))
        World::Destroy(screen);
    if (const std::shared_ptr<AssetRef> loaded = std::exchange(asset, nullptr))
        loaded->UnloadAsset();
}

SceneObject* ManagedMenuMode::GetRoot() const
{
    return root;
}

void ManagedMenuMode::BindElements() const
{
    auto* holder = root->GetComponent<MenuMode_ElementCollectionBase>();
    if (!holder)
        return;
    UIElementCollection* source = holder->GetElements();
    UIElementCollection* target = menuMode->GetElements();
    const auto nameOf = [](const UIElementCollection* elements) {
        return elements ? elements->GetType().name : std::string_view("no elements");
    };
    // The fields are copied by the source type's description, so both sides must have exactly the
    // same type; even a derived one is refused.
    if (!source || !target || &source->GetType() != &target->GetType()) {
        Log::Error(fmt::format("{} has {}, but its template gives it {} ({}).", menuMode->ClassName(), nameOf(target), nameOf(source),
                               holder->GetType().name));
        return;
    }
    for (const reflect::Field* field : source->GetType().AllFields()) {
        if (!field->isPublic)
            continue;
        const void* value = field->In(source);
        field->type->lifetime.assign(field->In(target), value);
        if (field->type->kind == reflect::Kind::Object && field->marker != reflect::TypeOf<SafeUIAttribute>() &&
            !field->type->elements->getObject(value))
            Log::Error(
                fmt::format("UI Element Collection field : {} : {} : {} is NULL", root->GetName(), holder->GetType().name, field->name));
    }
}
