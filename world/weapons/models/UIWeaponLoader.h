// UIWeaponLoader.h: shows a weapon in menus. Each screen has a loader of its own.
//
//     StartRoutine(loader.LoadBaseOrProfileWeaponAsync("weaponRifle", Bind<&ArmouryScreen::OnLoaded>(this)));
//     ...
//     loader.ReleaseWeaponBlocking(); // Also before the screen ends.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Task.h"

class IGameAssetFactory;
class SceneObject;
class WeaponInstance;

/// It has one weapon or pair at a time. Who asks for the next one, or releases it, never gets to see what still loads.
class UIWeaponLoader
{
public:
    /// The second is that of a pair, or null. Both are null if there is no model.
    using Completed = Callback<void(SceneObject* primary, SceneObject* secondary)>;

    /// As it is delivered.
    Task<> LoadBaseWeaponAsync(const std::string& fid, Completed onComplete);
    /// As the player has it, if he does.
    Task<> LoadBaseOrProfileWeaponAsync(const std::string& fid, Completed onComplete);
    void ReleaseWeaponBlocking();

    /// Null if there is none of that index, or if it is gone.
    SceneObject* GetWeaponObject(int index) const;
    WeaponInstance* GetWeaponInstance(int index) const;

private:
    struct Request {
        std::shared_ptr<IGameAssetFactory> factory; ///< null if there is no model
        std::vector<Ref<WeaponInstance>> weapons;
        bool isLoading = false;
        bool isLoaded = false;
        bool isOver = false; ///< the loader has another one, or none
    };

    Task<> Load(const std::string& assetKey, Completed onComplete);
    static Task<> Load(std::shared_ptr<Request> request, Completed onComplete);
    static SceneObject* Instantiate(Request& request);

    std::shared_ptr<Request> request; ///< null until somebody asks
};
