// XSceneDeserializer.h: layouts and skins from the game's data files.
#pragma once

#include "engine/Hook.h"
#include "sceneio/layouts/SceneDeserializer.h"
#include "ui/render/UISkin.h"

class Texture;

class XSceneDeserializer final : public ISceneDeserializer
{
public:
    /// Downloads the texture of a style, which is known by its UISkin::ContentID, and sets its pixelsPerUnit. Null if that fails.
    static Hook<Zub::Promise<Ref<Texture>>(const UISkin& skin, UISkin::UIStyle& style)> loadRemoteTexture;
    /// Skins fetch no textures, for developers.
    static inline Global<bool> useLocalUIDeserialize = false;

    Task<std::string> LoadLayout(std::string layout) override;
    /// The skins stay registered until the root is destroyed.
    Task<> LoadSkin(Ref<UIRoot> root) override;
};
