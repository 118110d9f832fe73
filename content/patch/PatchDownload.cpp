/*
 * Brings one file into bufDnld, from a local path or over the web, and keeps its length and
 * checksum in result. GetAsync chooses the way by the first address. On the web, DownloadVwr sends
 * one attempt after the other; the request hands its bytes to ReceiveData, and IsOver judges the
 * outcome. What has arrived stays from one attempt to the next: result.length is both the count so
 * far and the place where the next attempt goes on.
 */
#include "content/patch/PatchDownload.h"

#include "content/patch/MyPath.h"
#include "content/patch/PatchFile.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "server/GameServer.h"

namespace
{

bool Contains(const std::vector<std::int32_t>& codes, int code)
{
    return std::ranges::find(codes, code) != codes.end();
}

} // namespace

PatchDownload::PatchDownload(std::shared_ptr<PatchStep> step, std::vector<std::string> addresses, std::int32_t expectedLength,
                             std::optional<RequestAhead> ahead)
    : step(std::move(step)), settings(this->step->info->settings), addresses(std::move(addresses)), expectedLength(expectedLength),
      ahead(std::move(ahead))
{
}

Task<DownloadResult> PatchDownload::GetAsync()
{
    // There must be at least one address. This one alone decides between file and web for the
    // whole list.
    const std::string address = addresses.front();
    if (!MyPath::UsesHttpProtocol(address)) {
        try {
            co_await DownloadFile();
        } catch (const std::filesystem::filesystem_error& error) {
            Log::Info(fmt::format("[pta] {}", error.what())); // Perhaps another root has it.
        }
    } else if (GameServer::IsPrivate(address)) {
        co_await DownloadVwr();
    } else {
        Log::Error("[pta] not downloaded without https: " + address);
    }
    co_return result;
}

Task<> PatchDownload::DownloadFile()
{
    const std::string path = MyPath::StripFileProtocol(addresses.front());
    Log::Info(fmt::format("[pta] GetAsyncFile url={} el={}", path, expectedLength));
    const PatchFile file(path, PatchFile::Use::Read);
    const std::size_t size = file.GetSize();
    // The whole file must fit before the first byte is read, as the loop below doesn't wait for
    // room.
    if (size > step->bufDnld.GetRoom().size()) {
        Log::Error(fmt::format("[pta] {} is too long", path));
        co_return;
    }
    while (result.length < size) {
        // Reads straight into the free part of the buffer; Enqueue then only has to be told the
        // count. A file of 150000 bytes comes as 65536, 65536 and 18928 with the default chunk.
        const std::span<char> room = step->bufDnld.GetRoom().first(std::min<std::size_t>(settings.dnldChunkBufSize, size - result.length));
        const std::size_t count = file.Read(room);
        if (count == 0)
            co_return; // Somebody has shortened it.
        step->bufDnld.Enqueue(count);
        Count({room.data(), count});
        co_await step->LetOthersWork();
    }
    result.ok = true;
}

Task<> PatchDownload::DownloadVwr()
{
    constexpr int attemptsInARow = 3; ///< with one address
    constexpr int longestPause = 5;   ///< in seconds
    // Without a network an attempt fails at once. All together are to last some minutes, or else a tunnel would cost the pack.
    constexpr double longestSilence = 180;
    const int most = expectedLength < 0 ? std::min(attemptsInARow, settings.retryCntMax) : settings.retryCntMax;
    retryTimeout = settings.retryMin;
    lastArrival = Time::unscaledTime;
    for (int attempt = 1; attempt <= most && Time::unscaledTime < lastArrival + longestSilence; attempt++) {
        // With two addresses, attempts 1 to 3 go to the first, 4 to 6 to the second and 7 to 9 to
        // the first again. Once an address is erased, the same sum runs over those that are left.
        const std::size_t place = (attempt - 1) / attemptsInARow % addresses.size();
        Log::Info(fmt::format("[pta] GetAsyncVwr url={} el={}", addresses[place], expectedLength));
        // Both belong to a single answer and must be reset before SendAttempt, because ReceiveData
        // may set them from then on.
        downloadComplete = false;
        repeated.reset();
        const std::shared_ptr<WebRequest> sent = SendAttempt(addresses[place]);
        const WebRequest& attempted = *sent;
        // Fixed for this attempt: pieces that arrive change retryTimeout, but only the next
        // attempt feels it. A timeout of 7.5 seconds counts as 7.
        const double end = Time::unscaledTime + std::floor(retryTimeout);
        while (!attempted.IsDone() && Time::unscaledTime < end)
            co_await NextFrame{};
        if (IsOver(attempted)) {
            // A server that can do no more is dropped, and the next attempt follows without a
            // pause or a longer timeout.
            if (!result.ok)
                addresses.erase(addresses.begin() + static_cast<std::ptrdiff_t>(place));
            if (result.ok || addresses.empty())
                co_return;
            continue;
        }
        SetRetryTimeout(retryTimeout + settings.retryBadStep);
        Log::Info(fmt::format("[pta] dh Retry n={} to={}", attempt, retryTimeout));
        // Only an attempt that ended by itself is followed by a pause, of 1, 2, 3, 4 and then
        // always 5 seconds. One that ran out of time has waited enough.
        if (attempted.IsDone() && attempt < most)
            co_await RealSeconds{static_cast<double>(std::min(attempt, longestPause))};
    }
    result.isSilent = true;
    Log::Error(fmt::format("[pta] dh MaxRetry {}", most));
}

std::shared_ptr<WebRequest> PatchDownload::SendAttempt(const std::string& address)
{
    // The exchange empties ahead, so only the first attempt can use the early request. The member
    // request must be set before LeadTo, since ReceiveData asks it for the response code. It is a
    // bare pointer; the shared one that is returned keeps its target alive during the attempt.
    if (const auto earlier = std::exchange(ahead, {})) {
        request = earlier->request.get();
        earlier->arrivals->LeadTo(shared_from_this());
        return earlier->request;
    }
    auto attempted = std::make_shared<WebRequest>(address);
    // With 1000 of 5000 bytes here it asks for "bytes=1000-5000". HTTP counts from 0 and includes
    // the end, so this is one too far, which a server takes as the end of the file. Without a
    // known length the end stays open.
    if (result.length > 0)
        attempted->AddHeader("range", fmt::format("bytes={}-{}", result.length, expectedLength < 0 ? "" : std::to_string(expectedLength)));
    attempted->SetDownloadHandler(shared_from_this());
    request = attempted.get();
    attempted->Send();
    return attempted;
}

bool PatchDownload::IsOver(const WebRequest& attempted)
{
    const int code = attempted.GetResponseCode();
    // The last attempt broke off after the last byte, and nobody knew that it was the last.
    if (code == 416 && attempted.GetResponseHeader("Content-Range") == fmt::format("bytes */{}", result.length))
        return result.ok = true;
    if (attempted.IsNetworkError() || attempted.IsHttpError()) {
        const std::string details = fmt::format("M={} Rc={}", attempted.GetError(), code);
        if (downloadComplete)
            Log::Error("[pta] dh WrErrCom " + details);
        else if (Contains(settings.rcErr, code))
            Log::Error("[pta] dh WrErrRcErr " + details);
        else
            Log::Warning("[pta] dh WrErr " + details);
        // With the default codes, 404 gives this server up, while 500 leaves it for another
        // attempt.
        return downloadComplete || Contains(settings.rcErr, code);
    }
    // No error and not complete: the time ran out first.
    if (!downloadComplete) {
        Log::Warning(fmt::format("[pta] dh DiTo Rc={}", code));
        return false;
    }
    result.ok = Contains(settings.rcOk, code);
    if (result.ok)
        return true;
    if (Contains(settings.rcErr, code)) {
        Log::Error(fmt::format("[pta] dh DcWrOkRcErr Rc={}", code));
        return true;
    }
    Log::Warning(fmt::format("[pta] dh DcWrOk Rc={}", code));
    return false;
}

void PatchDownload::ReceiveContentLength(std::int64_t bytes)
{
    Log::Info(fmt::format("[pta] ReceiveContentLengthHeader dl={} rl={} el={}", result.length, bytes, expectedLength));
}

bool PatchDownload::ReceiveData(std::string_view piece)
{
    // Decided once per answer, at its first piece. If 1000 bytes are here and a server sends all
    // again in pieces of 600, the first piece is dropped whole and the second loses 400 bytes and
    // adds 200.
    if (!repeated) // A server that doesn't know ranges sends all of it again.
        repeated = request->GetResponseCode() == 206 ? 0 : result.length;
    const std::size_t known = std::min(*repeated, piece.size());
    *repeated -= known;
    piece.remove_prefix(known);

    const std::size_t room = step->bufDnld.GetRoom().size();
    if (piece.size() > room) {
        Log::Error(fmt::format("[pta] VWR pdd : dl={} el={} ml={} rl={}", result.length, expectedLength, room, piece.size()));
        // Another attempt would meet the same full buffer, so this one counts as finished, without
        // result.ok being set here.
        downloadComplete = true;
        return false;
    }
    step->bufDnld.Enqueue(piece);
    Count(piece);
    // Compares by value, so the -1 of a header never equals a length. A header is complete only
    // with CompleteContent.
    if (std::cmp_equal(result.length, expectedLength))
        downloadComplete = true;
    SetRetryTimeout(retryTimeout - settings.retryGoodStep);
    return true;
}

void PatchDownload::CompleteContent()
{
    Log::Info(fmt::format("[pta] CompleteContent2 dl={} el={}", result.length, expectedLength));
    downloadComplete = true;
}

void PatchDownload::Count(std::string_view piece)
{
    lastArrival = Time::unscaledTime;
    result.length += piece.size();
    // Goes on from the earlier checksum, also across attempts. So each byte must pass here once
    // and in order, which is why ReceiveData first removes the repeated ones.
    if (settings.crcCheckDnld)
        result.crc = PatchCommon::Crc32(piece, result.crc);
    step->Report(&PatchProgress::download, piece.size());
}

void PatchDownload::SetRetryTimeout(float seconds)
{
    // If the two limits are ever the wrong way round, retryMin wins.
    retryTimeout = std::max(settings.retryMin, std::min(seconds, settings.retryMax));
}
