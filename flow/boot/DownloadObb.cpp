/*
 * Waits until the store's file for this version lies in the store's folder. Old files are removed
 * first, then the file is fetched in a loop with a message box after each failed try. The caller
 * goes on once the file is there, or at once if the build uses none or there is no store.
 */
#include "flow/boot/DownloadObb.h"

#include <fmt/format.h>

#include "engine/Log.h"
#include "engine/platform/MessageBox.h"
#include "flow/boot/ZubBuildSettings.h"
#include "platform/ExpansionStore.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr const char* ending = ".obb";

Task<> TellOfFailure()
{
    const TaskSource<> answered;
    MessageBox::Show({.title = TextManager::Msg("PATCHERR_TITLE_GenericError"),
                      .text = TextManager::Msg("PATCHERR_BODY_GenericError"),
                      .buttons = {TextManager::Msg("SRVERR_BTNA_Retry_NetworkError")},
                      .answered = Bind([answered](int, const std::string&) { answered.Set(); })});
    co_await answered;
}

} // namespace

Task<> DownloadObb::DownloadObb_Async()
{
    const std::shared_ptr<ExpansionStore> store = *ExpansionStore::service;
    if (!ZubBuildSettings::Instance().useAPKExpansionFiles)
        co_return;
    if (!store || store->GetFolder().empty()) {
        Log::Error("This build needs a file of the store, but there is no store");
        co_return;
    }
    try {
        DeleteOldFiles(*store);
    } catch (const std::exception&) {
        Log::Exception("Old files of the store"); // They only take room.
    }
    const std::filesystem::path file = GetMainFile(*store);
    // A fetch that reports success isn't enough, the file must exist as well. If it is there from
    // the start, nothing is fetched.
    while (!std::filesystem::exists(file))
        if (co_await store->Fetch(file) != Outcome::Done || !std::filesystem::exists(file))
            co_await TellOfFailure();
}

std::filesystem::path DownloadObb::GetMainFile(const ExpansionStore& store)
{
    // Version code 12 and package a.b give "main.12.a.b.obb".
    return store.GetFolder() /
           fmt::format("main.{}.{}{}", ZubBuildSettings::Instance().androidBundleVersionCode, store.GetPackageName(), ending);
}

void DownloadObb::DeleteOldFiles(const ExpansionStore& store)
{
    if (!std::filesystem::exists(store.GetFolder()))
        return;
    // The files are gathered first, because it is unspecified what a directory_iterator still sees
    // of a folder that changes under it.
    std::vector<std::filesystem::path> old;
    for (const auto& file : std::filesystem::directory_iterator(store.GetFolder()))
        if (file.path().extension() == ending && file.path() != GetMainFile(store))
            old.push_back(file.path());
    for (const std::filesystem::path& file : old)
        std::filesystem::remove(file);
}
