/*
 * Runs downloads against a small server within the test and checks what the device keeps between
 * them. The first test counts the bodies sent while the server's tag changes, a kept body is
 * damaged and the cache folder is blocked. The second follows one picture from the server, and
 * then from the device, into a texture. Both reset the world and take a temporary persistent
 * folder before the first request.
 */
#include "content/CacheableDownloadHandler.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/web/WebRequest.h"
#include "standin/LoopbackServer.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

// Asking for the data while the request is still under way is a logic_error, so it is read after
// Await. An empty optional stands for a download without a body, as after a 404.
std::optional<std::string> Download(const std::string& address)
{
    WebRequest request(address);
    CacheableDownloadHandler::SetCacheable(request);
    request.Send();
    EXPECT_THROW(CacheableDownloadHandler::GetData(request), std::logic_error);
    Await(request);
    return CacheableDownloadHandler::GetData(request);
}

} // namespace

TEST(CacheableDownloadHandlerTest, KeepsABodyUntilTheServerHasAnother)
{
    World::Reset();
    const TemporaryPersistentFolder folder;
    std::atomic<int> version = 1;
    std::atomic<int> bodiesSent = 0;
    // The test steers these answers through version: 3 means the file is gone, and otherwise a
    // request that sends the present tag gets a 304 without a body. The fixed Content-Length of 5
    // holds only while version has one digit.
    const LoopbackServer server([&](const WebServerRequest& request, LoopbackConnection& connection) {
        const std::string tag = fmt::format("\"v{}\"", version.load());
        const auto known = request.headers.find("if-none-match");
        if (version == 3) {
            connection.Write("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone");
        } else if (known != request.headers.end() && known->second == tag) {
            connection.Write("HTTP/1.1 304 Not Modified\r\n\r\n");
        } else {
            ++bodiesSent;
            connection.Write(fmt::format("HTTP/1.1 200 OK\r\nETag: {}\r\nContent-Length: 5\r\n\r\nbody{}", tag, version.load()));
        }
    });
    const std::string address = "http://" + server.GetHost() + "/assetaddr.json";
    EXPECT_EQ(Download(address), "body1");
    EXPECT_EQ(Download(address), "body1");
    EXPECT_EQ(bodiesSent, 1);
    version = 2;
    EXPECT_EQ(Download(address), "body2");
    EXPECT_EQ(Download(address), "body2");
    EXPECT_EQ(bodiesSent, 2);
    // "body1" is as long as "body2", so the length alone can't show that the kept body was
    // swapped. The next download has to fetch a third body.
    for (const auto& file : std::filesystem::directory_iterator(folder.path / "Cache"))
        if (file.path().string().ends_with("_D"))
            Files::Replace(file.path(), "body1");
    EXPECT_EQ(Download(address), "body2") << "A body that is not the tag's counts as none.";
    EXPECT_EQ(bodiesSent, 3);
    version = 3;
    EXPECT_EQ(Download(address), std::nullopt);
    // The 404 leaves the tag of the last good body in place. Adding "?" to the address makes it
    // another entry.
    EXPECT_EQ(CacheableDownloadHandler::GetETag(address), "\"v2\"");
    EXPECT_EQ(CacheableDownloadHandler::GetETag(address + "?"), std::nullopt);

    version = 4;
    const LogCapture log;
    std::filesystem::remove_all(folder.path / "Cache");
    // A plain file in the folder's place makes storing fail. The caller still gets the body, at
    // the price of one warning.
    Files::Replace(folder.path / "Cache", "in the way, as a full disk would be");
    EXPECT_EQ(Download(address), "body4");
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
}

TEST(CacheableDownloadHandlerTest, APictureBecomesATextureOnce)
{
    World::Reset();
    const TemporaryPersistentFolder folder;
    // 3 by 2 pixels of four bytes each make the 24 bytes.
    const std::string picture = Image{3, 2, std::vector<std::uint8_t>(24, 255)}.EncodePng();
    std::atomic<int> requests = 0;
    const LoopbackServer server([&](const WebServerRequest& request, LoopbackConnection& connection) {
        if (++requests == 1)
            connection.Write(fmt::format("HTTP/1.1 200 OK\r\nETag: \"a\"\r\nContent-Length: {}\r\n\r\n{}", picture.size(), picture));
        else if (requests == 2 && request.headers.contains("if-none-match"))
            connection.Write("HTTP/1.1 304 Not Modified\r\n\r\n");
        else
            connection.Write("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
    });
    const auto download = [&] {
        const auto request = std::make_shared<WebRequest>("http://" + server.GetHost() + "/Fair.png");
        CacheableDownloadHandlerTexture handler(request);
        request->Send();
        Await(*request);
        return handler;
    };
    for (const char* source : {"the server", "the device"}) {
        CacheableDownloadHandlerTexture handler = download();
        const Texture2D& texture = handler.GetTexture();
        EXPECT_EQ(texture.GetWidth(), 3) << source;
        // The same object comes back for the second call, while GetData still gives the encoded
        // bytes.
        EXPECT_EQ(&handler.GetTexture(), &texture) << source;
        EXPECT_EQ(handler.GetData(), picture) << source;
    }
    EXPECT_THROW(download().GetTexture(), std::runtime_error);
}
