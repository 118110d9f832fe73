/*
 * Registers two link targets under one name and follows links to them, writing down in order what
 * happens. A link is first resolved to a way, which may close the dialog, act at once and act on
 * leaving. The expected strings therefore check the order of these steps as well as whether they
 * happen.
 */
#include "ui/shell/links/CustomLinkHandler.h"

#include "engine/World.h"
#include "engine/platform/Application.h"

namespace
{

/// A dialog with a link: it closes when that leads somewhere.
struct LinkReader {
    LinkReader() { World::Reset(); }
    std::string Follow(std::string_view link, LinkTarget::Authors author = LinkTarget::Authors::Server)
    {
        happened.clear();
        CustomLinkHandler handler;
        handler.Init(link, nullptr, Bind([&](LinkResponse response) { happened += fmt::format("close({}) ", int(response)); }), author);
        handler.OnLeaveUI();
        // Leaving a second time must do nothing more, so "dig" may appear just once in the result.
        handler.OnLeaveUI();
        return happened;
    }
    // It is static because the targets below exist before any reader does and need a place to
    // write to.
    static inline std::string happened;
};

const LinkTarget garden("GARDEN", [](const Link& link) -> std::optional<LinkWay> {
    if (link.GetPage() == "CLOSED")
        return LinkWay{.response = LinkResponse::ArenaLocked};
    // Without a response the dialog is not told to close, so "turn" stands alone.
    if (link.GetPage() == "OPEN")
        return LinkWay{.response = std::nullopt, .atOnce = Bind([] { LinkReader::happened += "turn "; })};
    if (link.GetPage() != "BED")
        return std::nullopt;
    return LinkWay{.atOnce = Bind([] { LinkReader::happened += "look "; }),
                   .onLeave = Bind([item = std::string(link.GetItem())] { LinkReader::happened += "dig(" + item + ")"; })};
});
// A second target may share the name. It is asked about pages the first does not know, but only
// for links the server wrote.
const LinkTarget gardenShed(
    "GARDEN", [](const Link& link) { return link.GetPage() == "SHED" ? std::optional(LinkWay()) : std::nullopt; },
    LinkTarget::Authors::Server);

} // namespace

TEST(LinksTest, LeadWhereAFeatureSays)
{
    LinkReader reader;
    // The dialog closes first, then the way acts, and the rest waits until it is left. The item is
    // "rose"; the part after it is ignored.
    const std::pair<const char*, const char*> cases[] = {{"GOTO:GARDEN:BED:rose:red", "close(0) look dig(rose)"},
                                                         {"GOTO:GARDEN:BED", "close(0) look dig()"},
                                                         {"GOTO:GARDEN:BED:", "close(0) look dig()"},
                                                         {"GOTO:GARDEN:CLOSED", "close(2) "},
                                                         {"GOTO:GARDEN:OPEN", "turn "},
                                                         {"GOTO:GARDEN:SHED", "close(0) "},
                                                         {"GOTO:GARDEN", ""},
                                                         {"GOTO:GARDEN:POND", ""},
                                                         {"GOTO:garden:BED", ""},
                                                         {"GOTO:", ""},
                                                         {"GOTO", ""},
                                                         {"", ""},
                                                         {"GOTO:CAMPAIGN:SELECT", ""}}; // There are no menus.
    for (const auto& [link, happens] : cases)
        EXPECT_EQ(reader.Follow(link), happens) << link;
    EXPECT_EQ(reader.Follow("GOTO:GARDEN:BED", LinkTarget::Authors::Everybody), "close(0) look dig()");
    // The same link closed the dialog above when the server was its author.
    EXPECT_EQ(reader.Follow("GOTO:GARDEN:SHED", LinkTarget::Authors::Everybody), "") << "Another player wrote it.";
}
