// ManagedMenuMode.h: a screen as the menus know it, whether or not it's loaded.
#pragma once

#include "engine/Ref.h"
#include "engine/Task.h"
#include "flow/menus/MenuModeType.h"

class AssetRef;
class LogicControllerBase;
class SceneObject;

/// It stays; the screen's object goes with its template, and the next load makes a new one.
class ManagedMenuMode : public std::enable_shared_from_this<ManagedMenuMode>
{
public:
    explicit ManagedMenuMode(const MenuModeType& type);

    const MenuModes mode;

    /// Null between an unload and the next load.
    const std::shared_ptr<MenuMode>& GetMenuMode() const { return menuMode; }
    void RegisterMode(LogicControllerBase& modes);
    void DeRegisterMode(LogicControllerBase& modes);

    // ---- The screen's template. Modes that aren't screens have none.

    bool HasAsset() const { return !assetPath.empty(); }
    bool IsLoaded() const;
    /// Makes the screen ready to begin, and throws if that fails. Its elements are inactive then.
    Task<> Load(std::shared_ptr<LogicControllerBase> modes);
    Task<> Unload(std::shared_ptr<LogicControllerBase> modes);
    /// For good.
    void Release();

    SceneObject* GetRoot() const;

private:
    Task<> Prepare(std::shared_ptr<LogicControllerBase> modes);
    /// Lets the screen's elements be those of the template.
    void BindElements() const;
    void ReleaseAsset();

    const MenuModeType::Make make;
    std::shared_ptr<MenuMode> menuMode;
    std::string assetPath;
    std::shared_ptr<AssetRef> asset;
    Ref<SceneObject> root;
};
