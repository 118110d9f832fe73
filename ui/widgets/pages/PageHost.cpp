/*
 * Changes pages in two steps: Show starts the Change task, which awaits the next page's
 * PopulateAsync, and only then does Switch swap them. Close uses Switch too, with null.
 */
#include "ui/widgets/pages/PageHost.h"

#include "engine/World.h"
#include "ui/framework/lookup/UIHelper.h"

PageHost::PageHost(const SceneObject& parent)
{
    Widget::BindAll(parent);
    for (const Transform* child : parent.GetTransform().GetChildren())
        if (auto* each = child->GetSceneObject().GetComponent<XUIPanelPageBase>()) {
            pages.emplace_back(each);
            each->SetActive(false);
        }
}

void PageHost::Show(XUIPanelPageBase& next)
{
    // Stopped even if the page already shows, so asking for the present page cancels a pending
    // change.
    change.Stop();
    if (&next != page)
        change = World::StartTask(Change(&next));
}

Task<> PageHost::Change(Ref<XUIPanelPageBase> next)
{
    {
        const UIHelper::ServerWaitScope wait;
        co_await next->PopulateAsync();
    }
    co_await NextFrame{};
    Switch(next);
}

void PageHost::Switch(XUIPanelPageBase* next)
{
    // The field changes before the callbacks run, so GetPage already gives the next page during
    // OnLoseFocus.
    if (const Ref<XUIPanelPageBase> previous = std::exchange(page, next)) {
        previous->OnLoseFocus();
        if (previous)
            previous->SetActive(false);
    }
    if (!page)
        return;
    page->SetActive(true);
    page->OnGainFocus();
    if (page && onChange)
        onChange(*page);
}

void PageHost::Update()
{
    if (page)
        page->Update();
}

void PageHost::RefreshColours()
{
    if (page)
        page->RefreshColours();
}

void PageHost::Close()
{
    change.Stop();
    Switch(nullptr);
    for (const Ref<XUIPanelPageBase>& each : std::exchange(pages, {}))
        if (each)
            each->Shutdown();
}
