/*
 * Brings the content packs up to date in one task and shows the progress in another; they meet in
 * two global variables. UpdateContentPacks opens a session, has Download fetch what has changed,
 * and binds the packs. WaitForContentPacks has DrawStatus called until areContentPacksReady is
 * set. While "download" holds something, a bar and sizes are drawn, and otherwise only a text.
 */
#include "program/ContentPacks.h"

#include "content/AssetManager.h"
#include "content/ContentApplySession.h"
#include "content/ProgressData.h"
#include "core/Utils.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "server/GlobalVersion.h"
#include "server/MetaConsts.h"
#include "server/RequestHandle.h"

namespace
{

Global<std::shared_ptr<ProgressData>> download; ///< while there is one
Global<bool> areContentPacksReady = false;

void DrawStatus()
{
    const auto width = static_cast<float>(Screen::width), height = static_cast<float>(Screen::height);
    const Rect bar{width / 4, height * 0.85f, width / 2, height / 60};
    std::string text = "Looking for the server";
    if (const std::shared_ptr<ProgressData> progress = *download) {
        progress->Update();
        Overlay::Rectangle(bar, {1, 1, 1, 0.2f});
        Overlay::Rectangle({bar.x, bar.y, bar.width * progress->ProgressCurrent(), bar.height}, Color::white);
        const auto toText = [](std::int64_t bytes) { return Zub::Utils::SizeAsMb(static_cast<std::uint32_t>(bytes)); };
        const ProgressData::Sizes sizes = progress->DisplaySizes();
        text = fmt::format("{} / {} MB", toText(sizes.done), toText(sizes.total));
    }
    Overlay::Text(text, {bar.x, bar.y + 2 * bar.height}, {.size = Screen::height / 40});
}

Task<> Download(std::shared_ptr<ContentApplySession> session)
{
    co_await session->EnumeratePackSizes();
    if (session->Error())
        co_return;
    const auto progress = std::make_shared<ProgressData>();
    for (const auto& [pack, size] : session->Sizes())
        progress->SetGroupDataSize(pack, size);
    // Shared only when the sizes of all packs are in it, so that DrawStatus doesn't measure the
    // bar against a part of them.
    download = progress;
    co_await session->UpdatePatches(progress);
    download = nullptr;
}

} // namespace

Task<> UpdateContentPacks()
{
    const std::vector<std::string> packs = MetaConstsManager::metaConsts->bootContentPacks;
    const std::string version(GlobalVersion::Version);
    try {
        // These addresses are bound before the session for the packs is opened. Either session may
        // be null, and its step is left out then.
        if (const auto addresses = ContentApplySession::OpenContentApplySession(version, {"cadr"}))
            co_await addresses->BindContentAddresses();
        if (const auto session = ContentApplySession::OpenContentApplySession(version, packs)) {
            if (!session->PacksToUpdate().empty())
                co_await Download(session);
            session->BindContent(packs, false);
        }
    } catch (const std::exception&) {
        Log::Exception("[PATCH]");
    }
    // Stands behind the handler, as WaitForContentPacks would otherwise wait for ever after a
    // failure. It isn't set back, so later waits end at once.
    areContentPacksReady = true;
}

Task<> WaitForContentPacks()
{
    // Kept, as Remove has to get the same callback that was added.
    const Callback<void()> draw = Bind(&DrawStatus);
    Overlay::drawing->Add(draw);
    while (!*areContentPacksReady)
        co_await NextFrame{};
    Overlay::drawing->Remove(draw);
}
