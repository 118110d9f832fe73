// DownloadsAhead.h: asks for the next pieces of a patch while one of them is still on its way or unpacked, so that a line on which answers
// come late isn't idle in between.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/web/WebRequest.h"

/// Keeps what arrives until somebody wants it.
class ArrivalBuffer final : public DownloadHandler
{
public:
    explicit ArrivalBuffer(std::size_t expectedLength) : expectedLength(expectedLength) {}

    /// The handler gets all that has come, and then what still comes, as long as it exists.
    void LeadTo(const std::shared_ptr<DownloadHandler>& handler);

    void ReceiveContentLength(std::int64_t bytes) override;
    /// False for more than was expected.
    bool ReceiveData(std::string_view piece) override;
    void CompleteContent() override;

private:
    const std::size_t expectedLength;
    std::optional<std::weak_ptr<DownloadHandler>> target; ///< nothing until it's known
    std::optional<std::int64_t> contentLength;
    std::string arrived;
    bool isComplete = false;
};

/// One that has been sent.
struct RequestAhead {
    std::shared_ptr<WebRequest> request;
    std::shared_ptr<ArrivalBuffer> arrivals;
};

/// Only on a quick line: a slow one is busy with a single piece, which would come even later beside others.
class DownloadsAhead
{
public:
    struct Piece {
        std::string address;
        std::size_t length = 0; ///< in bytes
    };
    /// In the order in which they will be needed.
    explicit DownloadsAhead(std::vector<Piece> pieces) : coming(pieces.begin(), pieces.end()) {}

    /// That piece is needed now, and isn't asked for ahead any more. Nothing if it wasn't sent yet.
    std::optional<RequestAhead> Take(const std::string& address);
    /// It has come, in so many seconds since it was needed.
    void NoteArrival(double seconds);

private:
    void Send();

    std::deque<Piece> coming;
    std::deque<std::pair<std::string, RequestAhead>> sent; ///< by address, in their order
    bool isLineQuick = false;
};
