// MenuMode.h: a screen of the menus, or one of the states that they have beside screens.
//
//     class MenuMode_Map final : public MenuModeWith<UIElementCollection_Map>
//     {
//     public:
//         void Awake() override
//         {
//             MenuMode::Awake();
//             elements.uiButtonPlay->onReleaseEvent.Add(Bind<&MenuMode_Map::Play>(this));
//         }
//     protected:
//         std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Map.json"}; }
//     };
#pragma once

#include <optional>

#include "core/MenuModes.h"
#include "flow/logic/LogicMode.h"
#include "flow/menus/ControlEventBlock.h"
#include "ui/framework/lookup/UIElementCollection.h"

class TimelineController;
class UIRoot;
struct TimelineEventCallbackData;

/// When a change of screens comes, the old one is covered (the transition out), left and perhaps unloaded; the new one is loaded, begins
/// below the cover and is uncovered (the transition in). While a transition goes on, the player can press nothing. Menus that have no cover
/// do the same in the open.
///
/// The object lives as long as the screen's template is loaded.
class MenuMode : public LogicMode
{
public:
    // ---- What a screen overrides. Of these five it calls the base's, too.

    /// Once, when the template is there.
    virtual void Awake();
    void Begin(int prevMode) override;
    void End(int nextMode) override;
    void Shutdown() override;
    /// False if the next mode has to be loaded, or the cover to be drawn, first.
    bool Change(int nextMode) override;

    /// Before Awake: what else has to be loaded.
    virtual Task<> Awake_Async();
    /// Whether the player may leave now.
    virtual bool IsChangeAllowed(MenuModes /*nextMode*/) { return true; }
    /// Once the screen is covered: it's left when this ends.
    virtual Task<> ProcessExit_Async();
    /// Whether the player may look at something else now, such as his profile. Otherwise the screen would be disturbed.
    virtual bool GetIsValidForPurchaseConsuming() const { return true; }
    /// In which of its states it is, such as "missionMap", for lessons that show something else in each. Empty if none may show anything
    /// now. It's asked in each frame.
    virtual std::string_view GetTutorialState() const { return {}; }
    /// Whether nothing is being downloaded for it, or the player gives that up.
    virtual Task<bool> TryCancelDownload();

    /// Whether the screen can be uncovered. It's asked in each frame.
    virtual bool CanBeginTransitionIn() { return true; }
    virtual void OnBeginTransitionIn() {}
    virtual void OnEndTransitionIn() {}
    /// Whether the cover comes as its timeline has it, rather than at once.
    virtual bool GetShowTransitionOut(MenuModes /*nextMode*/) { return true; }
    virtual void OnBeginTransitionOut() {}
    virtual void OnEndTransitionOut() {}

    /// What the screen's template fills in, or null.
    virtual UIElementCollection* GetElements() { return nullptr; }

    // ---- What a screen uses

    /// The paths of its templates: the first one is loaded with it.
    const std::vector<std::string>& EnumerateAssets();

    /// The menus run it, also while another screen is shown, but it ends when the screen's template is unloaded. A restart waits for it for
    /// some time.
    TaskHandle StartCoroutine(Task<> routine);
    /// As StartCoroutine, but the screen isn't left before it ends.
    TaskHandle StartModeCoroutine(Task<> routine);
    /// For ManagedMenuMode: both kinds end where they wait.
    void StopCoroutines();

    SceneObject* ModeRoot() const;
    UIRoot* ModeUIRoot() const;
    std::vector<UIRoot*> ModeUIRoots() const;

    bool ModeAwake() const { return modeAwake; }
    MenuModes Mode() const { return static_cast<MenuModes>(ModeID()); }
    MenuModes PreviousMode() const { return static_cast<MenuModes>(PreviousModeID()); }
    MenuModes NextMode() const { return static_cast<MenuModes>(NextModeID()); }
    bool TransitionInActive() const { return transitionInActive; }
    bool TransitionOutActive() const { return transitionOutActive; }
    /// Whether it has a cover.
    bool ProcessTransitions() const { return transition.Get(); }

protected:
    virtual std::vector<std::string> DoEnumerateAssets() const { return {}; }

    /// Awake does it. A mode without a template, which is never woken, calls it when it begins.
    void DoInitTransitions();

    void DoBegin(int prevMode) final;
    void DoEnd(int nextMode) final;

private:
    /// Whether the cover also hides the social fold-out while the player goes between this screen and the other.
    bool CoversSocialFoldout(MenuModes other) const;
    void DoTransitionIn();
    Task<> BeginTransitionIn();
    /// Returns how long it may take, in seconds.
    float PlayTransitionIn();
    void BeginTransitionOut();
    void DoEndTransitionIn();
    void DoEndTransitionOut();
    void StopTransition();
    void ListenToTransition();
    /// Ends the transition if the timeline hasn't told its end by then.
    Task<> EndSilentTransition(float seconds);
    void EventCallback_Transition(const TimelineEventCallbackData& data);

    TaskHandle AddRoutine(TaskHandle routine);

    bool modeAwake = false;
    std::vector<TaskHandle> routines; ///< those that have ended leave with the next start
    std::optional<std::vector<std::string>> modeAssets;
    Ref<TimelineController> transition; ///< of the cover, which all screens share
    bool transitionInActive = false;
    bool transitionOutActive = false;
    int transitionCount = 0;                          ///< a task that finds another number belongs to an earlier one
    std::optional<ControlEventBlock> noControlEvents; ///< during a transition
};

/// A screen that works with elements.
template<class Elements>
class MenuModeWith : public MenuMode
{
public:
    UIElementCollection* GetElements() override { return &elements; }

protected:
    Elements elements;
};

/// On the top object of a screen's template, whose objects give the elements by their names: see authoring/WidgetFields.h. For each screen
/// there is one:
///
///     class MenuMode_ElementCollection_Map final : public MenuMode_ElementCollectionBase
///     {
///         REFLECTED_OBJECT(MenuMode_ElementCollection_Map)
///     public:
///         UIElementCollection* GetElements() override { return &elements; }
///         UIElementCollection_Map elements;
///     };
class MenuMode_ElementCollectionBase : public Component
{
    REFLECTED_OBJECT(MenuMode_ElementCollectionBase)

public:
    virtual UIElementCollection* GetElements() { return nullptr; }
};
