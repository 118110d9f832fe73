/*
 * Sends requests for pieces before they are needed and stores what they bring. Send moves pieces
 * from coming to sent, Take hands over a request with its buffer, and LeadTo connects that buffer
 * with the real receiver. Nothing goes ahead until NoteArrival has reported a first quick arrival.
 */
#include "content/patch/DownloadsAhead.h"

#include <algorithm>

// ---- What arrives

void ArrivalBuffer::LeadTo(const std::shared_ptr<DownloadHandler>& handler)
{
    target = handler;
    // What was stored is replayed in a fixed order: length, data, end.
    if (contentLength)
        handler->ReceiveContentLength(*contentLength);
    if (!arrived.empty())
        handler->ReceiveData(std::exchange(arrived, {}));
    if (isComplete)
        handler->CompleteContent();
}

void ArrivalBuffer::ReceiveContentLength(std::int64_t bytes)
{
    contentLength = bytes;
    if (const auto handler = target ? target->lock() : nullptr)
        handler->ReceiveContentLength(bytes);
}

bool ArrivalBuffer::ReceiveData(std::string_view piece)
{
    // No target means that nobody wants the data yet, so it is stored; an expired one means that
    // the receiver is gone, and the data is refused.
    if (target) {
        const auto handler = target->lock();
        return handler && handler->ReceiveData(piece);
    }
    // The difference can't wrap, as arrived never outgrows expectedLength: with 7 of 10 there, 3
    // more fit and 4 are refused.
    if (piece.size() > expectedLength - arrived.size())
        return false;
    arrived += piece;
    return true;
}

void ArrivalBuffer::CompleteContent()
{
    isComplete = true;
    if (const auto handler = target ? target->lock() : nullptr)
        handler->CompleteContent();
}

// ---- What is asked for

std::optional<RequestAhead> DownloadsAhead::Take(const std::string& address)
{
    std::optional<RequestAhead> taken;
    if (const auto found = std::ranges::find(sent, address, [](const auto& each) { return each.first; }); found != sent.end()) {
        taken = std::move(found->second);
        sent.erase(found);
    }
    // A piece that wasn't sent ahead is now the caller's to request, so it mustn't go out from
    // here as well.
    std::erase_if(coming, [&](const Piece& piece) { return piece.address == address; });
    Send();
    return taken;
}

void DownloadsAhead::NoteArrival(double seconds)
{
    constexpr double quick = 1;
    isLineQuick = seconds < quick;
    Send();
}

void DownloadsAhead::Send()
{
    constexpr std::size_t most = 3;
    // Pieces that have come but weren't taken count too, which limits what is stored.
    while (isLineQuick && sent.size() < most && !coming.empty()) {
        const Piece piece = std::move(coming.front());
        coming.pop_front();
        RequestAhead ahead{std::make_shared<WebRequest>(piece.address), std::make_shared<ArrivalBuffer>(piece.length)};
        ahead.request->SetDownloadHandler(ahead.arrivals);
        ahead.request->Send();
        sent.emplace_back(piece.address, std::move(ahead));
    }
}
