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

Global<std::shared_ptr<ProgressData>> download;

void DrawBar()
{
    (*download)->Update();
    const auto width = static_cast<float>(Screen::width), height = static_cast<float>(Screen::height);
    const Rect bar{width / 4, height * 0.85f, width / 2, height / 60};
    const ProgressData::Sizes sizes = (*download)->DisplaySizes();
    Overlay::Rectangle(bar, {1, 1, 1, 0.2f});
    Overlay::Rectangle({bar.x, bar.y, bar.width * (*download)->ProgressCurrent(), bar.height}, Color::white);
    const auto toText = [](std::int64_t bytes) { return Zub::Utils::SizeAsMb(static_cast<std::uint32_t>(bytes)); };
    Overlay::Text(fmt::format("{} / {} MB", toText(sizes.done), toText(sizes.total)), {bar.x, bar.y + 2 * bar.height},
                  {.size = Screen::height / 40});
}

void ShowBar(std::shared_ptr<ProgressData> progress)
{
    static const Callback<void()> draw = Bind(&DrawBar);
    Overlay::drawing->Remove(draw);
    if (progress)
        Overlay::drawing->Add(draw);
    download = std::move(progress);
}

Task<> Download(std::shared_ptr<ContentApplySession> session)
{
    co_await session->EnumeratePackSizes();
    if (session->Error())
        co_return;
    const auto progress = std::make_shared<ProgressData>();
    for (const auto& [pack, size] : session->Sizes())
        progress->SetGroupDataSize(pack, size);
    ShowBar(progress);
    co_await session->UpdatePatches(progress);
    ShowBar(nullptr);
}

} // namespace

Task<> UpdateContentPacks()
{
    const std::vector<std::string> packs = MetaConstsManager::metaConsts->bootContentPacks;
    const std::string version(GlobalVersion::Version);
    try {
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
    areContentPacksReady = true;
}

Task<> OpenSceneBundles(std::string scene)
{
    const std::string path = fmt::format("scenes/{}.json", scene);
    if (AssetManager::AssetExists(path))
        co_await AssetManager::LoadAsset(path, true);
}
