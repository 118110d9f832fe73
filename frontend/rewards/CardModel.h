// CardModel.h: the 3D model of a card: a weapon, a skin, a figure, a pack or any template.
//
//     model.Show(CardModel::Kind::Weapon, "weaponRifle", Bind<&Viewer::Place>(this));
//     ...
//     model.Clear(); // Before its owner ends. Then the model is gone, too.
#pragma once

#include "engine/Callback.h"
#include "engine/Task.h"

class SceneObject;

/// It has one model at a time. Who asks for the next one never sees what still loads. The player sees that he has to wait meanwhile.
class CardModel final
{
public:
    enum class Kind : std::uint8_t {
        Template,   ///< by its path without the ending, as cards name their models
        Figure,     ///< by its key, such as "SE:squadMila_Head+squadMila_Body"
        Weapon,     ///< the others by their friendly ids
        BulletSkin, ///< turns by itself
        WeaponSkin, ///< on the model that shows skins
        Pack        ///< by its kind, such as "Supply"
    };
    /// The second one is that of a pair of weapons, else null. Both stand where their parts expect them, and their new owner only moves
    /// them. Both are null if there is nothing to show.
    using Loaded = Callback<void(SceneObject* model, SceneObject* second)>;

    CardModel() = default;
    CardModel(const CardModel&) = delete;
    ~CardModel() { Clear(); }

    /// Calls back in a later frame, if nobody has asked for another until then.
    void Show(Kind kind, const std::string& id, Loaded onLoaded);
    void Clear() { std::exchange(showing, {}).Stop(); }

private:
    TaskHandle showing; ///< holds all that the model needs
};
