#include "data/ZubJson.h"
#include "frontend/social/news/TickerTapeManager.h"
#include "standin/ContentCheck.h"
#include "standin/DataTimes.h"
#include "standin/Post.h"
#include "ui/shell/links/LinkTarget.h"

namespace
{

/// Texts that people have typed aren't keys.
void ExpectText(ContentMistakes& mistakes, const std::string& text)
{
    if (text.starts_with("TX_"))
        mistakes.ExpectText(text);
}

void ExpectLink(ContentMistakes& mistakes, const char* field, const std::string& link)
{
    constexpr std::string_view inGame = "GOTO:";
    if (link.starts_with(inGame))
        mistakes.Expect(LinkTarget::Exists(link.substr(inGame.size(), link.find(':', inGame.size()) - inGame.size())), field, "place",
                        link);
    else if (!link.starts_with("TX_"))
        mistakes.Expect(link.starts_with("https://"), field, "page", link);
}

void ExpectPicture(ContentMistakes& mistakes, const std::string& path)
{
    if (path.starts_with("TX_"))
        return;
    std::filesystem::path file = mistakes.folder.parent_path() / path;
    const bool isDrawn = std::filesystem::exists(file);
    mistakes.Expect(isDrawn || std::filesystem::exists(file.replace_extension(".svg")), "texts", "picture", path);
}

/// Beside the data files, if there are any.
template<class Content>
Content Read(const std::filesystem::path& file)
{
    const auto now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
    return std::filesystem::exists(file) ? ReadWithTimes<Content>(file, now) : Content();
}

const ContentCheck post([](ContentMistakes& mistakes) {
    mistakes.file = "server/Post.json";
    for (const WrittenPost& written : Read<std::vector<WrittenPost>>(mistakes.folder.parent_path() / "server/Post.json")) {
        const MetaMessage message = written.Make();
        mistakes.id = message.Text(0);
        mistakes.ExpectCards("rewards", message.rewards, false);
        const bool isCard = message.msgType == MetaMessageType::MsgTypeNewCard;
        if (!isCard && message.msgType != MetaMessageType::MsgTypeNewText)
            continue;
        for (const std::size_t i : std::initializer_list<std::size_t>{0, 1, 2})
            ExpectText(mistakes, message.Text(i));
        if (isCard) {
            mistakes.ExpectCards("texts", {message.PreviewCard()}, false);
            continue;
        }
        ExpectLink(mistakes, "texts", message.Text(3));
        for (const std::size_t i : std::initializer_list<std::size_t>{4, 5})
            ExpectPicture(mistakes, message.Text(i));
    }
});

const ContentCheck ticker([](ContentMistakes& mistakes) {
    using Info = TickerTapeManager::SSTickerTapeInfo;
    mistakes.file = "TickerTape.JSON";
    for (const Info& info : Read<std::vector<Info>>(mistakes.folder / mistakes.file)) {
        mistakes.id = info.message;
        ExpectText(mistakes, info.message);
        ExpectLink(mistakes, "actionURL", info.actionURL);
        if (!TickerTapeManager::TickerTapeItem::Create(info))
            mistakes.Report("startDate", "it has no such beginning or end");
    }
});

} // namespace
