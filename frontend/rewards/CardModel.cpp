/*
 * Loads a card's model and keeps it for as long as a task runs. CardModel::Show picks a coroutine
 * by kind, which waits a frame, loads, calls back once with the model or with nulls, and then
 * rests in HoldOn. What the model depends on, such as the copy, the asset references or the
 * loader, are locals of that coroutine. So stopping the task destroys the model and gives back its
 * assets, in the reverse order of their declaration.
 */
#include "frontend/rewards/CardModel.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "content/AssetBlob.h"
#include "content/AssetManager.h"
#include "content/AssetRef.h"
#include "content/GameAssetManager.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "frontend/rewards/RotateObject.h"
#include "timeline/TimelineTransformProxy.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/CardMaterialManager.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/models/UIWeaponLoader.h"

namespace
{

/// Calls the function at the end, also if the task is stopped.
template<class Function>
class AtEnd
{
public:
    explicit AtEnd(Function function) : function(std::move(function)) {}
    ~AtEnd() { function(); }
    // A second copy would call the function twice.
    AtEnd(const AtEnd&) = delete;

private:
    Function function;
};

/// A copy that goes with the task.
class OwnCopy
{
public:
    // Made inactive, so that its projectiles can be switched off before anything in it runs.
    explicit OwnCopy(const SceneObject& original) : object(&World::InstantiateInactive(original))
    {
        for (Projectile* bullet : object->GetComponentsInChildren<Projectile>(true))
            bullet->SetEnabled(false); // Or it would go, as nobody has fired it.
        object->SetActive(true);
        Widget::BindAll(*object);
    }
    ~OwnCopy()
    {
        if (object)
            World::Destroy(object);
    }
    OwnCopy(const OwnCopy&) = delete;
    SceneObject* Get() const { return object; }

private:
    Ref<SceneObject> object;
};

/// What a task does once its model is shown: it keeps what that needs, until it's stopped.
Task<> HoldOn()
{
    // Nobody completes this source, so the wait ends only when the task is stopped. Until then the
    // locals of the waiting caller stay alive, too.
    const TaskSource<> never;
    co_await never;
}

/// Timelines beside the place that its viewer has given it may move its parts.
void BindProxies(SceneObject& model)
{
    // Without a parent there is nothing to search, so the callback must have placed the model
    // before this is called.
    const Transform* place = model.GetTransform().GetParent();
    if (!place)
        return;
    // Proxies inside the model are passed over; those elsewhere under the place are bound to it.
    for (TimelineTransformProxy* proxy : place->GetSceneObject().GetComponentsInChildren<TimelineTransformProxy>(true))
        if (!proxy->GetTransform().IsChildOf(&model.GetTransform()))
            proxy->BindTarget(model);
}

/// All viewers share their places, of which large pictures have only a few.
std::shared_ptr<AssetRef> LoadCardAsset(const std::string& path)
{
    // Null for a path that doesn't exist, which callers have to check.
    return AssetManager::AssetExists(path) ? CardMaterialManager::Instance()->LoadAsset(path, CardMaterialManager::CardGFXType::Small)
                                           : nullptr;
}

// The path comes by value, as a coroutine keeps its parameters in its own frame. A reference could
// point to a string that is gone after the first wait.
Task<> ShowFile(std::string path, CardModel::Loaded onLoaded)
{
    // Optional, so that the waiting can end once loading is done. A plain local would last until
    // the task is stopped.
    std::optional<UIHelper::ServerWaitScope> wait(std::in_place);
    // So the callback never comes from within Show, and a task stopped before the next frame has
    // loaded nothing.
    co_await NextFrame{};
    const std::shared_ptr<AssetRef> asset = LoadCardAsset(path);
    if (asset && !asset->Loaded())
        co_await asset;
    const auto* original = asset ? asset->GetAsset<SceneObject>() : nullptr;
    wait.reset();
    if (!original) {
        Log::Warning(fmt::format("There is no model {}.", path));
        onLoaded(nullptr, nullptr);
        co_return;
    }
    // The original belongs to the asset, which other viewers share, so only a copy is handed out.
    const OwnCopy model(*original);
    onLoaded(model.Get(), nullptr);
    if (model.Get())
        BindProxies(*model.Get());
    co_await HoldOn();
}

Task<> ShowTemplate(std::string path, CardModel::Loaded onLoaded)
{
    // No coroutine itself: it completes the path and hands on the task of ShowFile, as ShowPack
    // does.
    return ShowFile(std::move(path) + ".json", std::move(onLoaded));
}

Task<> ShowPack(std::string kind, CardModel::Loaded onLoaded)
{
    return ShowFile("Assets/Content/Base/Interface/CardPack/Prefabs/PF_Cardpack_" + std::move(kind) + ".prefab", std::move(onLoaded));
}

Task<> ShowFigure(std::string key, CardModel::Loaded onLoaded)
{
    std::optional<UIHelper::ServerWaitScope> wait(std::in_place);
    co_await NextFrame{};
    GameAssetManager& assets = *GameAssetManager::Instance();
    const std::string context = assets.GetFreeContextID("gearCard");
    const auto loader = assets.LoadFactoryAssets("cardloader", context, {key});
    Ref<SceneObject> figure;
    // Set up before the wait for the loader, so that a task stopped during loading also unloads
    // and gives back the context id. The figure, if there is one yet, goes before the assets it's
    // made of. The variables used here must be declared above, to outlive this.
    const AtEnd release([&] {
        const auto* skin = figure ? figure->GetComponent<CharacterSkinInstance>() : nullptr;
        if (skin)
            CharacterSkinFactory::Destroy(*skin);
        else if (figure)
            World::Destroy(figure);
        loader->UnloadAssets();
        // The manager may be gone by then, so null is allowed for.
        if (GameAssetManager* manager = GameAssetManager::NullableInstance())
            manager->FreeGearCardID(context);
    });
    co_await loader;
    const auto factory = loader->Factory(key);
    const IGameAssetInstance* instance = factory ? factory->Instantiate() : nullptr;
    wait.reset();
    if (!instance) {
        Log::Warning(fmt::format("There is no figure {}.", key));
        onLoaded(nullptr, nullptr);
        co_return;
    }
    figure = &instance->GetRoot();
    // Without an animator or this controller the figure is still shown, just without the idle
    // animation.
    if (Animator* animator = instance->GetAnimator())
        if (AnimatorController* controller = assets.AnimController("EnemyUI")) {
            animator->SetController(controller);
            animator->Play(Animator::HashOf("CardIdle"), 0);
        }
    onLoaded(figure, nullptr);
    co_await HoldOn();
}

Task<> ShowWeapon(std::string id, CardModel::Loaded onLoaded)
{
    std::optional<UIHelper::ServerWaitScope> wait(std::in_place);
    co_await NextFrame{};
    UIWeaponLoader loader;
    // Declared after the loader, so that it runs before the loader itself is destroyed.
    const AtEnd release([&] { loader.ReleaseWeaponBlocking(); });
    co_await loader.LoadBaseWeaponAsync(id, {});
    wait.reset();
    SceneObject* model = loader.GetWeaponObject(0);
    onLoaded(model, loader.GetWeaponObject(1));
    // Without a model the task ends here, which releases the loader at once.
    if (model)
        co_await HoldOn();
}

Task<> ShowBulletSkin(std::string id, CardModel::Loaded onLoaded)
{
    constexpr float speed = -150; ///< degrees a second

    std::optional<UIHelper::ServerWaitScope> wait(std::in_place);
    co_await NextFrame{};
    const auto blob = co_await ProjectileManager::LoadAndCreateBulletSkinAsync({id});
    wait.reset();
    const auto assets = blob->AssetRefArray();
    const auto* original = assets.empty() ? nullptr : assets.front()->GetAsset<SceneObject>();
    if (!original) {
        onLoaded(nullptr, nullptr);
        co_return;
    }
    const OwnCopy model(*original);
    for (RotateObject* rotation : model.Get()->GetComponentsInChildren<RotateObject>(true)) {
        // Replaces the speed that the asset brings: a full turn takes 360 / 150 = 2.4 seconds.
        rotation->speed = speed;
        rotation->inRealTime = true;
    }
    onLoaded(model.Get(), nullptr);
    co_await HoldOn();
}

Task<> ShowWeaponSkin(std::string id, CardModel::Loaded onLoaded)
{
    std::optional<UIHelper::ServerWaitScope> wait(std::in_place);
    co_await NextFrame{};
    const auto* skin = CardDefinitionManager::CardDefinition<WeaponSkinCardDefinition>(id);
    // Each of these is null if the one before is, so the test of the pattern below also covers the
    // skin and the mesh.
    const auto mesh = skin ? LoadCardAsset(WeaponSkinCardDefinition::GetFullScreenCardModelAssetPath()) : nullptr;
    const auto pattern = mesh ? LoadCardAsset(skin->skinImage + ".json") : nullptr;
    // Both loads were asked for before the first wait, so the second needn't wait for the first to
    // begin.
    for (const auto& asset : {mesh, pattern})
        if (asset && !asset->Loaded())
            co_await asset;
    const auto* original = pattern ? mesh->GetAsset<SceneObject>() : nullptr;
    wait.reset();
    // Looked for in the original, so that the copy's renderer can be used below without a test.
    if (!original || !original->GetComponentInChildren<MeshRenderer>(true)) {
        onLoaded(nullptr, nullptr);
        co_return;
    }
    const OwnCopy model(*original);
    // A pattern that is no material leaves the mesh with the look it has.
    if (auto* material = pattern->GetAsset<Material>()) {
        auto& renderer = *model.Get()->GetComponentInChildren<MeshRenderer>(true);
        renderer.SetMaterial(material);
        // Only after SetMaterial, or the keyword would go to the material that is replaced.
        renderer.GetOwnMaterial()->SetKeyword("SKIN_ON", true);
    }
    onLoaded(model.Get(), nullptr);
    co_await HoldOn();
}

} // namespace

void CardModel::Show(Kind kind, const std::string& id, Loaded onLoaded)
{
    // In the order of CardModel::Kind, whose number is the index: Weapon is 2 and gets ShowWeapon.
    // A new kind needs its entry at the same place; at() throws beyond the end.
    constexpr std::array shows{&ShowTemplate, &ShowFigure, &ShowWeapon, &ShowBulletSkin, &ShowWeaponSkin, &ShowPack};

    // The earlier task ends first, so its callback can't come any more.
    Clear();
    showing = World::StartTask(shows.at(static_cast<std::size_t>(kind))(id, std::move(onLoaded)));
}
