/*
 * Keeps what all elements share: the scale of the layout, the blocking of control events, the life
 * of mesh components and the registered skins. Each frame it first adapts to a new screen size,
 * then passes the touches on to the roots, and last destroys mesh components whose waiting time is
 * over. Its state is static, so elements use it without an instance.
 */
#include "ui/framework/root/UIManager.h"

#include "engine/Time.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Screen.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UISkin.h"

void UIManager::WhenCreated()
{
    CalculateDefinition();
    processControlEvents = true; // Those who blocked them may have ended with the manager before this one.
    blockCount = 0;
    UIPropertyHandlersBase::SubscribeAll();
}

void UIManager::EachFrame()
{
    if (*screenSize != std::array{Screen::width, Screen::height})
        CalculateDefinition();
    UIRoot::ProcessInputs();
    DestroyUnusedMeshComponents();
}

void UIManager::CalculateDefinition()
{
    screenSize = {Screen::width, Screen::height};
    const int shorterSide = std::min(Screen::width, Screen::height);
    // The limit is 1.5 * 640 = 960 pixels: a shorter side of 960 is still SD, 961 is HD. Taking
    // the shorter side gives the same result when the screen is turned.
    definitionScalar = shorterSide > 1.5f * referenceSize.height && !forceLowDefinition ? 2 : 1;
    // They are told even if the scalar stays the same, since new proportions change the size of
    // full screens, too.
    for (const Ref<UIRoot>& root : UIRoot::GetActiveRoots())
        root->OnDefinitionChanged();
}

Size UIManager::GetAspectCorrectReferenceSize()
{
    const float aspect = float(Screen::width) / Screen::height;
    const float referenceAspect = referenceSize.width / referenceSize.height;
    // One side keeps its reference and the other grows. 1024 x 768 is narrower than the reference,
    // so it gives 1136 x 852 at scalar 1.
    const Size size = aspect >= referenceAspect ? Size{referenceSize.height * aspect, referenceSize.height}
                                                : Size{referenceSize.width, referenceSize.width / aspect};
    return size * definitionScalar;
}

float UIManager::GetDeltaTime()
{
    return timeSystemIsScaled ? Time::delta : Time::unscaledDelta;
}

float UIManager::GetSmoothDeltaTime()
{
    // Real time has no smoothed value here; the plain one is returned.
    return timeSystemIsScaled ? Time::smoothDelta : Time::unscaledDelta;
}

void UIManager::PopBlockControlEvents()
{
    if (blockCount > 0)
        --*blockCount;
    else if (!World::IsResetting()) // Which may have forgotten the blocks before their owners go.
        Log::Error("[ERROR] BlockControlEventsUnderflow!");
}

// ---- Mesh components

template<class T>
T& UIManager::Obtain(UIElement& element)
{
    // Filter and renderer share one release number, so obtaining either of them keeps both.
    CancelMeshComponentDestruction(element);
    SceneObject& object = element.GetSceneObject();
    T* component = object.GetComponent<T>();
    return component ? *component : object.AddComponent<T>();
}

MeshFilter& UIManager::ObtainMeshFilter(UIElement& element)
{
    return Obtain<MeshFilter>(element);
}

MeshRenderer& UIManager::ObtainMeshRenderer(UIElement& element)
{
    auto& renderer = Obtain<MeshRenderer>(element);
    renderer.SetEnabled(true);
    return renderer;
}

void UIManager::ReleaseMeshInfo(UIElement& element, bool immediate)
{
    // Each release has a new number, which outdates entries of the same element that are still
    // waiting.
    element.meshReleased = ++*releaseCount;
    if (!immediate) {
        released->push_back({&element, element.meshReleased, Time::frameCount + 6});
        return;
    }
    World::DestroyImmediate(element.GetSceneObject().GetComponent<MeshRenderer>());
    World::DestroyImmediate(element.GetSceneObject().GetComponent<MeshFilter>());
}

void UIManager::CancelMeshComponentDestruction(UIElement& element)
{
    // Numbers start at 1, so no waiting entry matches 0.
    element.meshReleased = 0;
}

void UIManager::DestroyUnusedMeshComponents()
{
    const auto isDue = [](const Released& each) { return each.frame <= Time::frameCount; };
    // All wait equally long, so those that are due stand at the front. What was released in frame
    // 100 goes in frame 106.
    const auto firstWaiting = std::ranges::find_if_not(*released, isDue);
    // An entry counts only if its number is still the element's: otherwise the element was
    // obtained or released again. The immediate release adds nothing to the list, so the iterators
    // stay valid.
    for (auto each = released->begin(); each != firstWaiting; ++each)
        if (each->element && each->element->meshReleased == each->number)
            ReleaseMeshInfo(*each->element, true);
    released->erase(released->begin(), firstWaiting);
}

// ---- Skins

void UIManager::RegisterSkin(const std::shared_ptr<UISkin>& skin)
{
    std::shared_ptr<UISkin>& registered = (*skins)[skin->name];
    if (!registered)
        registered = skin;
    // Counted on the registered skin, which may be another object than the one passed in.
    ++registered->refCount;
}

void UIManager::ReleaseSkin(const UISkin& skin)
{
    // This copy keeps the skin alive while its entry is erased by its own name; the caller's
    // reference may be to the same object.
    const std::shared_ptr<UISkin> registered = GetSkin(skin.name);
    if (!registered)
        return;
    for (const UISkin::UIStyle& style : skin.styles)
        if (const std::string id = skin.ContentID(style); !id.empty())
            remoteTextureReleased->Broadcast("remoteTextureReleased", id);
    if (--registered->refCount <= 0)
        skins->erase(registered->name);
}

std::shared_ptr<UISkin> UIManager::GetSkin(std::string_view name)
{
    const auto found = skins->find(name);
    return found != skins->end() ? found->second : nullptr;
}

std::shared_ptr<UISkin> UIManager::GetSkin(const UIElement& element)
{
    // The first root found decides, even if no skin is registered under its name.
    for (const UIElement* above = &element; above; above = above->GetParent())
        if (const auto* root = above->AsRoot())
            return GetSkin(root->GetSkin());
    return nullptr;
}

#include "ui/framework/root/UIManager.described.h"
