// UIManager.h: what all elements share: the definition of the interface, its reference size, and what meshes are drawn with.
#pragma once

#include "core/Singletons.h"
#include "engine/Map.h"
#include "ui/framework/element/Size.h"

class MeshFilter;
class MeshRenderer;
class UIElement;
class UISkin;

enum class UIDefinition { Invalid = -1, SD = 0, HD = 1 };

/// Until it's created, changed properties of elements have no effect beyond their value.
class UIManager : public MonoSingletonAuto<UIManager>
{
    REFLECTED_OBJECT(UIManager)

public:
    /// Layouts are made for a screen of this size, in layout units.
    static constexpr Size referenceSize{1136, 640};

    static UIDefinition GetDefinition() { return definitionScalar == 2 ? UIDefinition::HD : UIDefinition::SD; }
    /// Screen units in a layout unit: 1 in SD, 2 in HD. Every size, margin and distance of a layout is multiplied by it where it's used.
    static float GetDefinitionScalar() { return definitionScalar; }
    /// The smallest size of the screen's proportions that holds the reference size, times the scalar: that of every full screen.
    static Size GetAspectCorrectReferenceSize();
    /// Also happens by itself when the screen changes its size.
    static void CalculateDefinition();
    /// For devices that are too slow for HD. It counts from the next CalculateDefinition on.
    static inline Global<bool> forceLowDefinition = false;

    /// Whether the interface runs in game time, rather than in real time.
    static void SetTimeSystem(bool scaled) { timeSystemIsScaled = scaled; }
    static float GetDeltaTime();
    static float GetSmoothDeltaTime();

    /// Whether controls get clicks, releases and leaves.
    static bool GetProcessControlEvents() { return processControlEvents && blockCount == 0; }
    static void SetProcessControlEvents(bool process) { processControlEvents = process; }
    /// From the first push to the last pop they get none.
    static void PushBlockControlEvents() { ++*blockCount; }
    static void PopBlockControlEvents();

    // ---- What elements with a mesh are drawn by. Each has a MeshFilter and a MeshRenderer on its own object, made when it first asks.

    static MeshFilter& ObtainMeshFilter(UIElement& element);
    static MeshRenderer& ObtainMeshRenderer(UIElement& element);
    /// Destroys them: now or, if nobody obtains them meanwhile, in the sixth frame from now.
    static void ReleaseMeshInfo(UIElement& element, bool immediate);
    /// The element needs them again.
    static void CancelMeshComponentDestruction(UIElement& element);

    // ---- Skins by name

    /// If there is one of that name, it stays, and is held once more.
    static void RegisterSkin(const std::shared_ptr<UISkin>& skin);
    /// To be called as often as RegisterSkin.
    static void ReleaseSkin(const UISkin& skin);
    /// Null if there is none.
    static std::shared_ptr<UISkin> GetSkin(std::string_view name);
    /// That of the nearest root, also a passthrough one, at or above the element.
    static std::shared_ptr<UISkin> GetSkin(const UIElement& element);
    /// Told when a skin is released, with the ContentID of each of its styles, so that whoever downloaded the texture lets go of it.
    static inline Global<Event<void(const std::string& contentID)>> remoteTextureReleased;

    /// After Zub::InputManager, before everything else.
    static constexpr int frameOrder = -2000;
    void WhenCreated() override;
    void EachFrame() override;

private:
    struct Released {
        Ref<UIElement> element;
        std::int32_t number;
        int frame; ///< when they are destroyed
    };

    template<class T>
    static T& Obtain(UIElement& element);
    static void DestroyUnusedMeshComponents();

    static inline Global<float> definitionScalar = 1;
    static inline Global<std::array<int, 2>> screenSize; ///< for which the scalar was computed
    static inline Global<bool> timeSystemIsScaled = true;
    static inline Global<bool> processControlEvents = true;
    static inline Global<int> blockCount = 0;
    static inline Global<std::vector<Released>> released; ///< the longest released first
    static inline Global<std::int32_t> releaseCount = 0;
    static inline Global<Map<std::string, std::shared_ptr<UISkin>>> skins;
};
