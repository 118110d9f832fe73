/*
 * Fetches layouts and skins as JSON files through the DataFileManager. LoadLayout reads a single
 * file. LoadSkin follows a skin to those it's derived from, reads the ones that UIManager doesn't
 * have, registers each and waits for its textures. HeldSkins keeps the registrations meanwhile and
 * releases them if anything throws before the root takes over.
 */
#include "sceneio/layouts/XSceneDeserializer.h"

#include "data/DataFileManager.h"
#include "data/ZubJson.h"
#include "engine/World.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

constexpr std::string_view layoutFolder = "Common/UI/Layouts";

/// Skins on their way to a root, which releases them one day. Without one, this does.
class HeldSkins
{
public:
    HeldSkins() = default;
    ~HeldSkins()
    {
        for (const std::shared_ptr<UISkin>& skin : skins)
            UIManager::ReleaseSkin(*skin);
    }
    HeldSkins(const HeldSkins&) = delete;
    HeldSkins& operator=(const HeldSkins&) = delete;

    bool Has(std::string_view name) const { return std::ranges::find(skins, name, &UISkin::name) != skins.end(); }
    void Add(const std::shared_ptr<UISkin>& skin)
    {
        UIManager::RegisterSkin(skin);
        // Keeps the skin that is registered under the name, which may be another than the one
        // passed in.
        skins.push_back(UIManager::GetSkin(skin->name));
    }
    void HandOver(UIRoot& root)
    {
        root.SetReleaseSkinOnDestroy(!skins.empty());
        // Leaves the destructor nothing to release, as this is now up to the root.
        skins.clear();
    }

private:
    std::vector<std::shared_ptr<UISkin>> skins;
};

Task<std::string> ReadDataFile(std::string folder, std::string name)
{
    std::ranges::replace(name, '\\', '/');
    // The added slashes let one search find ".." at the start, in the middle and at the end:
    // "a/.." becomes "/a/../" and is refused, while "a..b" passes. Backslashes have to be replaced
    // before.
    if (("/" + name + "/").find("/../") != name.npos) // The name comes from the server, and would lead to any file.
        throw std::runtime_error(fmt::format("There can't be a file {}.", name));
    const auto provider = DataFileManager::Instance()->CreateDataFileProvider(folder);
    const auto text = std::make_shared<std::string>(); // It may arrive when this task was stopped.
    provider->RequestDataFile(fmt::format("{}/{}.json", folder, name), Bind([text](std::string content) { *text = std::move(content); }));
    if (co_await provider->FinalizeAsync() || text->empty())
        throw std::runtime_error(fmt::format("{}/{}.json can't be had.", folder, name));
    co_return *text;
}

Task<std::shared_ptr<UISkin>> ReadSkin(std::string name)
{
    const std::string text = co_await ReadDataFile(std::string(UISkin::GetServerSkinPath()), name);
    auto skin = std::make_shared<UISkin>(ZubJson::ToObject<UISkin>(text, ZubJson::JsonLib::MapperJson));
    skin->name = name; // It's looked up by the name of its file.
    co_return skin;
}

Task<> LoadTextures(std::shared_ptr<UISkin> skin)
{
    if (*XSceneDeserializer::useLocalUIDeserialize)
        co_return;
    // Promise i belongs to style i, so the styles must keep their number and order while this
    // waits.
    std::vector<Zub::Promise<Ref<Texture>>> promises;
    for (UISkin::UIStyle& style : skin->styles)
        promises.push_back(XSceneDeserializer::loadRemoteTexture(*skin, style));
    bool hasFailed = false, hasChanged = false;
    for (std::size_t i = 0; i < promises.size(); ++i) {
        const Ref<Texture> before = skin->styles[i].loadedTexture;
        try {
            skin->styles[i].loadedTexture = co_await promises[i];
        } catch (const Zub::PromiseRejection&) {
            // One failure doesn't end the loop: the other textures are still put in place, and the
            // roots are told, before the exception below.
            skin->styles[i].loadedTexture = nullptr;
        }
        hasFailed |= !skin->styles[i].loadedTexture;
        hasChanged |= skin->styles[i].loadedTexture != before;
    }
    // Others may show this skin already.
    for (UIRoot* root : hasChanged ? World::FindAllLoaded<UIRoot>() : std::vector<UIRoot*>())
        if (!root->GetSkin().empty())
            root->NotifyPropertyChanged(UIProperty::Skin);
    if (hasFailed)
        throw std::runtime_error(fmt::format("A texture of the skin {} can't be had.", skin->name));
}

} // namespace

// A null texture, as this default gives, counts as a failure in LoadTextures.
Hook<Zub::Promise<Ref<Texture>>(const UISkin& skin, UISkin::UIStyle& style)> XSceneDeserializer::loadRemoteTexture{
    [](const UISkin&, UISkin::UIStyle&) { return Zub::Promise<Ref<Texture>>::Resolved(nullptr); }};

Task<std::string> XSceneDeserializer::LoadLayout(std::string layout)
{
    return ReadDataFile(std::string(layoutFolder), std::move(layout));
}

Task<> XSceneDeserializer::LoadSkin(Ref<UIRoot> root)
{
    HeldSkins skins;
    for (std::string name = root->GetSkin(); !name.empty();) {
        // If A is derived from B and B from A, the third round finds A again; without this the
        // loop wouldn't end.
        if (skins.Has(name))
            throw std::runtime_error(fmt::format("The skin {} is derived from itself.", name));
        std::shared_ptr<UISkin> skin = UIManager::GetSkin(name);
        if (!skin)
            skin = co_await ReadSkin(name);
        // Skins that were already there are registered once more as well, since each one held is
        // released once.
        skins.Add(skin);
        skin = UIManager::GetSkin(name); // Another one may have come first.
        co_await LoadTextures(skin);
        name = skin->derivedFrom;
    }
    skins.HandOver(*root);
}
