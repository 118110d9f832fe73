/*
 * Writes the input's layout into a temporary package, and builds an offer's interface from it in a
 * task that the world's frames drive. The file and its provider must be there before the task
 * starts.
 */
#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "frontend/store/offers/OfferController.h"
#include "player/MetaOffers.h"
#include "tests/fuzz/Fuzz.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/framework/panels/UIGrid.h"

/// The first line is an offer's meta text, and the others are the layout that it names "a".
FUZZ(Offer)
{
    const LogCapture log;
    const TemporaryPackageFolder package;
    // Without a newline the whole input is the meta text, and the layout is empty.
    const std::size_t end = std::min(input.find('\n'), input.size());
    Files::ReplaceInCache(package.path / "data/Common/UI/Layouts/a.json", input.substr(std::min(end + 1, input.size())));
    DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create));
    const OfferItemData offer("Type", {.iD = "offer", .cost = "commodityHard:5", .meta = std::string(input.substr(0, end))});
    auto& page = UIElement::Create<UIGrid>();
    const auto making = World::StartTask(OfferController::CreateDynamicUI(OfferController::ControllerType::Panel, offer, &page));
    // A task that does not end is given up after 200 frames, or two seconds of the world's time.
    for (int i = 0; i < 200 && making.IsRunning(); ++i)
        World::Frame(0.01f);
    World::Frame(0.01f);
    World::Reset();
}
