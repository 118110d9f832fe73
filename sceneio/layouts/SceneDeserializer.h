// SceneDeserializer.h: shows interfaces that the server has laid out, such as those of offers.
//
//     deserializer->SetLayoutID(offer.layout);
//     deserializer->Deserialize(std::make_shared<XSceneDeserializer>()).Done(Bind<&OfferPanel::Show>(this), Bind<&OfferPanel::Fail>(this));
#pragma once

#include "core/Promise.h"
#include "engine/Component.h"

class SceneObject;
class UIRoot;

/// Where layouts and skins come from. What these throw tells that it can't be had.
class ISceneDeserializer : public std::enable_shared_from_this<ISceneDeserializer>
{
public:
    virtual ~ISceneDeserializer() = default;
    /// The document of a layout.
    virtual Task<std::string> LoadLayout(std::string layout) = 0;
    /// Loads the skin that the root names, with those that it's derived from.
    virtual Task<> LoadSkin(Ref<UIRoot> root) = 0;
};

/// The last layout that was read is kept, so that showing it again only takes a copy.
class SceneDeserializer final : public Component
{
    REFLECTED_OBJECT(SceneDeserializer)

public:
    CALLABLE const std::string& GetLayoutID() const { return layoutID; }
    CALLABLE void SetLayoutID(std::string id) { layoutID = std::move(id); }
    /// The skin for the layout's root, in place of its own. Empty for none.
    CALLABLE const std::string& GetOverrideSkin() const { return overrideSkin; }
    CALLABLE void SetOverrideSkin(std::string skin) { overrideSkin = std::move(skin); }

    /// The layout's root comes below this object, inactive, once all that it needs is there. Rejected with 1 if anything fails, or if this
    /// object is destroyed before; then nothing of the layout stays. Several may load side by side.
    Zub::Promise<Ref<SceneObject>> Deserialize(std::shared_ptr<ISceneDeserializer> callbacks);

    /// Forgets the layout that is kept, as each session begins with new ones.
    static void DestroyCachedLayout();

private:
    static Task<> Run(Ref<SceneDeserializer> self, std::shared_ptr<ISceneDeserializer> callbacks, Zub::Promise<Ref<SceneObject>> promise);
    /// A copy of the layout, which is read if it isn't the one that was kept.
    static Task<Ref<SceneObject>> Make(std::string layout, std::shared_ptr<ISceneDeserializer> callbacks);

    STORED std::string layoutID;
    STORED std::string overrideSkin;
};
