// CardLinks.cpp: links of the server's texts show a card in full size.
#include "cards/CardDefinitionManager.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/CardPreview.h"
#include "ui/shell/links/LinkTarget.h"

namespace
{

/// "GOTO:CARD:perkCalm_1_0"
const LinkTarget card("CARD", [](const Link& link) -> std::optional<LinkWay> {
    if (!CardDefinitionManager::CardDefinition(link.GetPage()))
        return std::nullopt;
    return LinkWay{.atOnce = Bind([id = std::string(link.GetPage())] { CardPreview::Show({.card = CardLook::Of(id).card}); })};
});

} // namespace
