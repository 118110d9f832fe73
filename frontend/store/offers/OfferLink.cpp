// Links such as "GOTO:OFFER:BlackMarket" in the server's texts.
#include "frontend/store/offers/DynamicOfferManager.h"
#include "ui/shell/links/LinkTarget.h"

namespace
{

Task<> ShowLinkedOffer(std::string type)
{
    const Ref<DynamicOfferManager> offers = DynamicOfferManager::Instance();
    // The player asked for this one himself, so the cooldown, the tutorial and the repeat count
    // don't hold it back. If nothing comes, the link ends quietly.
    const auto offer = co_await offers->RequestOffer(type, {.coolDown = true, .tutorial = true, .repeatCount = true});
    if (!offer)
        co_return;
    offers->PrepareOffer(*offer);
    co_await offers->PresentOffer(std::move(type));
}

const LinkTarget target("OFFER", [](const Link& link) -> std::optional<LinkWay> {
    // A link that names no type of offer leads nowhere.
    if (link.GetPage().empty())
        return std::nullopt;
    // The type is copied into the handler, which runs later than this call.
    return LinkWay{.onLeave = Bind([type = std::string(link.GetPage())] { World::StartTask(ShowLinkedOffer(type)); })};
});

} // namespace
