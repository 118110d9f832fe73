// What graphs do with buttons and dialogs.
#include "flow/menus/MenuController.h"
#include "graph/runtime/Calculation.h"
#include "graph/runtime/GraphHelper.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace Zub
{

namespace
{

/// Of exactly that class. Null if none is open.
ModalDialogPrefabBase* FindDialog(const Text& className)
{
    const MenuController* menus = MenuController::NullableInstance();
    // No class name, an unknown one and a missing MenuController all end in null.
    const reflect::Type* type = menus && className ? reflect::Type::Find(*className) : nullptr;
    if (!type)
        return nullptr;
    const std::vector<ModalDialogPrefabBase*> dialogs = menus->GetSceneObject().GetComponentsInChildren<ModalDialogPrefabBase>();
    // Compares the addresses of the types, so a dialog of a derived class isn't found.
    const auto found = std::ranges::find(dialogs, type, [](const ModalDialogPrefabBase* dialog) { return &dialog->GetType(); });
    return found == dialogs.end() ? nullptr : *found;
}

// Goes on through its output in any case, also if the dialog is null or there is no
// MenuController, so the graph doesn't get stuck here.
class DismissModalDialog final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        const Ref<ModalDialogPrefabBase> open = dialog;
        const MenuController* menus = MenuController::NullableInstance();
        if (open && menus)
            menus->InvokeBackButtonOnModalDialogIfTopMost(*open);
        return then;
    }

    Input<Ref<ModalDialogPrefabBase>> dialog{"MD", "Dialog", "Modal dialog"};
    FlowOutput then{"EX"};
};

/// Begins a path when the player presses the button, of which nobody else hears from then on.
class OnButton final : public ExecutionNode
{
public:
    // The button may outlive this node and must not call it afterwards.
    void Destroy() override { Release(); }

private:
    Next Execute(float /*timeStep*/) override
    {
        const Ref<XUIButtonHelper> wired = button;
        // The input is read at each step, as the graph may supply another button later. Handlers
        // are moved only when it differs, and not installed again for the same one.
        if (wired != heard) {
            Release();
            heard = wired;
            if (heard) {
                heard->SetEventHandler(Bind<&OnButton::OnClick>(this));
                heard->InstallEventHandlers();
            }
        }
        // Taking the press resets it, so one press starts the path once. Several between two steps
        // count as one. Without a button it just waits.
        return heard && std::exchange(isPressed, false) ? Next(pressed) : Next::Wait;
    }

    // Only notes the press, as the path can be continued from Execute alone.
    void OnClick(UIControl& /*control*/) { isPressed = true; }

    // Without a button it does nothing, so the first Execute and Destroy can call it at any time.
    void Release()
    {
        if (heard) {
            heard->RemoveEventHandlers();
            heard->SetEventHandler({});
        }
        heard = nullptr;
    }

    Input<Ref<XUIButtonHelper>> button{"UB", "Button", "Button"};
    FlowOutput pressed{"EXP", "Pressed ▶"};
    Ref<XUIButtonHelper> heard;
    bool isPressed = false;
};

const GraphHelper::WireType wires[] = {GraphHelper::WireType(*reflect::TypeOf<Ref<ModalDialogPrefabBase>>()),
                                       GraphHelper::WireType(*reflect::TypeOf<Ref<XUIButtonHelper>>())};

// FindDialog only computes a value, so Calculation wraps it, while the others take part in the
// flow and need classes. The dialog it finds can go straight into DismissModalDialog, which copes
// with null if none is open.
const NodeType nodes[] = {
    Calculation("GraphNodeGetModalDialog", "UI/Get Modal Dialog", FindDialog, {{"DT", "Dialog", "Dialog Type"}},
                {{"MD", "Dialog", "Modal dialog"}}),
    Node<DismissModalDialog>("GraphNodeDismissModalDialog", "UI/Dismiss Modal Dialog"),
    Node<OnButton>("GraphNodeUIOnButton", "UI/Button/OnButton"),
};

} // namespace

} // namespace Zub
