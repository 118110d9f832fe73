// XUIAlphaState.h: fades a group of elements together, each from the alpha that is its own. Of several fades that an element takes part in,
// as a card in a dialog does, each gives a factor.
#pragma once

#include <map>
#include <vector>

#include "engine/Object.h"

class MeshRenderer;
class SceneObject;
class UIBorder;
class UIGradient;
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

    XUIAlphaState() = default;
    XUIAlphaState(const XUIAlphaState&) = delete;
    ~XUIAlphaState() { Clear(); }

    /// From now on these are faded, hidden or not, and no others. What they show now, but for other fades, is their own alpha: SetAlpha(1)
    /// comes before, unless nothing is faded.
    void Capture(const SceneObject& go, Scope scope = Scope::All);
    /// They stay as they are.
    void Clear();
    /// Multiplies the alpha of each. Who sets one meanwhile sets what is multiplied.
    void SetAlpha(float alpha);

private:
    /// That of an element, or of a material, for all fades that it takes part in.
    struct Alpha {
        /// What it's to be, if it's this now.
        float Scale(float current);

        float own;
        float shown; ///< what it was set to here
        std::vector<const XUIAlphaState*> fades = {};
    };
    /// The instance of an element or renderer, and the number of the renderer's material.
    using Key = std::pair<std::int32_t, std::size_t>;
    template<class T>
    struct Faded {
        Ref<T> target;
        Key key;
        Alpha* alpha;
    };

    static std::map<Key, Alpha>& GetAlphas();
    template<class T>
    void Add(std::vector<Faded<T>>& list, T& target, float current, std::size_t material = 0);
    template<class T>
    void Release(std::vector<Faded<T>>& list);
    void Record(const SceneObject& object, Scope scope, bool is3D);

    float factor = 1;
    std::vector<Faded<UIBorder>> borders;
    std::vector<Faded<UIImage>> images;
    std::vector<Faded<UIGradient>> gradients;
    std::vector<Faded<UITextBlock>> textBlocks;
    std::vector<Faded<MeshRenderer>> materials;
};
