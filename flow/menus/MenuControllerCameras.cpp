// The cameras of the interface, and the device's back key.
#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "ui/framework/root/UIRoot.h"

// ---- Back key

void MenuController::PushBackButtonDelegate(BackButtonDelegate handler, IModalDialog* dialog)
{
    // The newest handler stands last. The dialog may be null, for a handler that belongs to none;
    // IsDialogOpen passes over such entries.
    backButtonDelegateStack.push_back({std::move(handler), dialog});
}

void MenuController::PopBackButtonDelegate(const BackButtonDelegate& handler)
{
    // Searched from the top, so that of two equal handlers the one pushed later goes. With A, B, A
    // the third entry is found, and std::next(found).base() is the forward iterator to that same
    // entry, while found.base() would be the place after it. A handler that isn't there changes
    // nothing.
    const auto found =
        std::ranges::find(backButtonDelegateStack.rbegin(), backButtonDelegateStack.rend(), handler, &BackButtonStackEntry::handler);
    if (found != backButtonDelegateStack.rend())
        backButtonDelegateStack.erase(std::next(found).base());
}

bool MenuController::IsDialogOpen()
{
    const MenuController* menus = NullableInstance();
    return menus && std::ranges::any_of(menus->backButtonDelegateStack, [](const auto& entry) { return entry.dialog != nullptr; });
}

void MenuController::InvokeBackButtonOnModalDialogIfTopMost(const IModalDialog& dialog) const
{
    // Anything pushed later, even a handler without a dialog, keeps this dialog from reacting.
    if (!backButtonDelegateStack.empty())
        if (IModalDialog* top = backButtonDelegateStack.back().dialog; top == &dialog)
            top->DoAndroidBackButton();
}

// ---- Cameras

Camera* MenuController::FindCamera(UICameraID id)
{
    UICamera& found = cameras[static_cast<std::size_t>(id)];
    // Searched by name at the first use and then kept; as long as it isn't found, each call
    // searches again. The search begins at the parent, so it also reaches what stands beside the
    // menus.
    if (!found.camera) {
        const Transform* parent = GetTransform().GetParent();
        found.camera = Helper::FindInChildren<Camera>(parent ? parent : &GetTransform(), found.name);
    }
    return found.camera;
}

Camera* MenuController::GetUICamera(UICameraID id)
{
    MenuController* menus = Instance();
    Camera* camera = menus ? menus->FindCamera(id) : nullptr;
    const Camera* main = camera && menus->cameras[static_cast<std::size_t>(id)].followsMain ? menus->FindCamera(UICameraID::Main) : nullptr;
    // The camera is matched to the main one whenever it's asked for, so a caller that keeps the
    // pointer doesn't get later changes from here. The parents are moved rather than the cameras,
    // which keep their own offsets below them.
    if (main) {
        const Transform* mainParent = main->GetTransform().GetParent();
        if (Transform* parent = camera->GetTransform().GetParent(); parent && mainParent)
            parent->SetPosition(mainParent->GetPosition());
        camera->orthographicSize = main->orthographicSize;
        camera->aspect = main->aspect;
    }
    return camera;
}

Camera* MenuController::GetLayerCamera(int layer)
{
    const MenuController* menus = Instance();
    if (!menus)
        return nullptr;
    // The place in the array is the camera's UICameraID, so the index can be cast back. If two
    // share a layer, the first one is taken.
    const auto found = std::ranges::find(menus->cameras, layer, &UICamera::layer);
    return found == menus->cameras.end() ? nullptr : GetUICamera(static_cast<UICameraID>(found - menus->cameras.begin()));
}

void MenuController::SetUIRootCamera(MenuModes mode)
{
    for (UIRoot* root : ModeUIRoots(mode))
        root->SetCameraUI(GetLayerCamera(root->GetSceneObject().GetLayer()));
}

// ---- Their users

void MenuController::PushCameraUsage(UICameraID id, Object& user, IModalDialog* dialog)
{
    MenuController* menus = Instance();
    if (!menus)
        return;
    Camera* camera = GetUICamera(id);
    std::vector<Ref<Object>>& users = menus->cameras[static_cast<std::size_t>(id)].users;
    std::erase(users, nullptr); // Who was destroyed can't leave any more.
    if (users.empty() && camera)
        camera->GetSceneObject().SetActive(true);
    // A user that pushes twice stands here twice, and has to pop twice.
    users.emplace_back(&user);
    if (camera && dialog)
        dialog->SetRootCamera(*camera);
}

void MenuController::PopCameraUsage(UICameraID id, const Object& user)
{
    MenuController* menus = Instance();
    if (!menus)
        return;
    std::vector<Ref<Object>>& users = menus->cameras[static_cast<std::size_t>(id)].users;
    std::erase(users, nullptr);
    if (const auto found = std::ranges::find(users, &user, &Ref<Object>::Get); found != users.end())
        users.erase(found);
    // The last user switches the camera off: with A and B in the list, it stays on when A leaves
    // and goes off when B does.
    if (Camera* camera = menus->FindCamera(id); camera && users.empty())
        camera->GetSceneObject().SetActive(false);
}
