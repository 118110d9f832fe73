// XUIAlphaState.h: fades a group of elements together, each from the alpha that is its own.
#pragma once

#include <vector>

#include "engine/Object.h"

class MeshRenderer;
class SceneObject;
class UIBorder;
class UIImage;
class UITextBlock;

class XUIAlphaState
{
public:
    enum class Scope {
        All,    ///< pictures, frames and texts on the object and below it, and 3D objects that have a UI3DScaler
        Single, ///< the same on the object alone
        Meshes  ///< whatever has a mesh there and below
    };

    /// From now on these are faded, hidden or not, and no others. What they show now is their own alpha: SetAlpha(1) comes before, unless
    /// nothing is faded.
    void Capture(const SceneObject& go, Scope scope = Scope::All);
    void Clear();
    /// Multiplies the alpha of each. Who sets one meanwhile sets what is multiplied.
    void SetAlpha(float alpha);

private:
    struct Alpha {
        explicit Alpha(float alpha) : original(alpha), shown(alpha) {}
        /// What it's to be, if it's this now.
        float Scale(float current, float by)
        {
            if (current != shown) // Somebody else has set it.
                original = current;
            return shown = original * by;
        }

        float original;
        float shown; ///< what it was set to here
    };
    template<class T>
    struct Faded {
        Ref<T> target;
        Alpha alpha;
        std::size_t material = 0; ///< of a renderer
    };

    void Record(const SceneObject& object, Scope scope, bool is3D);

    std::vector<Faded<UIBorder>> borders;
    std::vector<Faded<UIImage>> images;
    std::vector<Faded<UITextBlock>> textBlocks;
    std::vector<Faded<MeshRenderer>> materials;
};
