/*
 * Follows a link by turning it into a LinkWay and running its steps in order. FindWay hands
 * "GOTO:" links to the registered targets, three of which are here, and other addresses to the
 * application. Init responds and does what is due at once; the last step waits in onLeave for
 * OnLeaveUI.
 */
#include "ui/shell/links/CustomLinkHandler.h"

#include "engine/World.h"
#include "engine/platform/Application.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/shell/ShopServices.h"

namespace
{

constexpr std::string_view prefix = "GOTO:";

/// Nothing if it can't be opened.
std::optional<LinkWay> OpenPage(const std::string& address)
{
    // The page opens while the way is being sought, so the LinkWay has no steps left, just the
    // response OK.
    return Application::OpenAddress(address) ? std::optional(LinkWay()) : std::nullopt;
}

const LinkTarget campaign("CAMPAIGN", [](const Link& link) -> std::optional<LinkWay> {
    if (link.GetPage() != "SELECT" || !LinkTarget::CanGoTo(MenuModes::map))
        return std::nullopt;
    // Done within Init, without waiting for OnLeaveUI.
    return LinkWay{.atOnce = Bind([] { LinkTarget::GoTo({MenuModes::map}); })};
});

const LinkTarget shop("SHOP", [](const Link& link) -> std::optional<LinkWay> {
    constexpr auto stores = std::to_array<std::pair<std::string_view, StoreType>>({
        {"OFFERS", StoreType::Offers},
        {"CHESTS", StoreType::Gacha},
        {"CASH", StoreType::Cash},
        {"HARD", StoreType::Hard},
        {"CONSUMABLES", StoreType::Consumables_All},
        {"SCANNER", StoreType::Consumables_Scanner},
        {"SLOWMO", StoreType::Consumables_SlowMo},
        {"SUPERCHARGE", StoreType::Consumables_Supercharge},
    });
    const auto* store = std::ranges::find(stores, link.GetPage(), &std::pair<std::string_view, StoreType>::first);
    if (store == stores.end())
        return std::nullopt;
    // Copied into a string, because the link is gone by the time onLeave runs.
    // "SHOP:CHESTS:gachaRifle" passes "gachaRifle" on; the other stores get an empty item.
    const std::string item(store->second == StoreType::Gacha ? link.GetItem() : "");
    return LinkWay{.onLeave = Bind([store = store->second, item] { World::StartTask(ShopServices::openShop(store, item)); })};
});

const LinkTarget ownPage("FACEBOOK", [](const Link& link) {
    return link.GetPage() == "PAGE" ? OpenPage(MetaConstsManager::metaConsts->optionsURL_Facebook) : std::nullopt;
});

std::optional<LinkWay> FindWay(std::string_view actionURL, UIControl* uiControl, LinkTarget::Authors author)
{
    if (!actionURL.starts_with(prefix))
        return actionURL.empty() ? std::nullopt : OpenPage(std::string(actionURL));
    const std::string_view target = actionURL.substr(prefix.size());
    // "SHOP:CHESTS:gachaRifle" gives the target "SHOP" and the words "CHESTS" and "gachaRifle".
    // Without a colon there are no words, and the whole rest is the target.
    const std::size_t end = target.find(':');
    Link link{.words = {}, .uiControl = uiControl};
    if (end != target.npos)
        for (const auto word : std::views::split(target.substr(end + 1), ':'))
            link.words.emplace_back(word.begin(), word.end());
    return LinkTarget::Find(target.substr(0, end), link, author);
}

} // namespace

void CustomLinkHandler::Init(std::string_view actionURL, UIControl* uiControl, Callback<void(LinkResponse)> actionLeaveUI, Authors author)
{
    // Cleared first, so that a link without a way doesn't leave the step of an earlier one behind.
    onLeave = {};
    const std::optional<LinkWay> way = FindWay(actionURL, uiControl, author);
    if (!way)
        return;
    // Has to be stored before the response, during which the callback may already call OnLeaveUI.
    // What follows uses locals alone.
    onLeave = way->onLeave;
    const auto respond = std::move(actionLeaveUI);
    if (way->response && respond)
        respond(*way->response); // From then on this may be gone.
    if (way->atOnce)
        way->atOnce();
}

bool CustomLinkHandler::LeadsSomewhere(std::string_view actionURL)
{
    return actionURL.starts_with(prefix) ? FindWay(actionURL, nullptr, Authors::Server).has_value() : !actionURL.empty();
}

void CustomLinkHandler::OnLeaveUI()
{
    // Emptied before the call: a second OnLeaveUI does nothing, and the step may itself start a
    // new link here.
    if (const Callback<void()> leave = std::exchange(onLeave, {}))
        leave();
}
