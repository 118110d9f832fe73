// PatchDownload.h: brings one file of a patch.
#pragma once

#include "content/patch/DownloadsAhead.h"
#include "content/patch/PatchStep.h"
#include "engine/web/WebRequest.h"

struct DownloadResult {
    bool ok = false;
    bool isSilent = false;  ///< no server has answered, or only that it can't just now
    std::size_t length = 0; ///< in bytes
    std::uint32_t crc = 0;  ///< of what came, if crcCheckDnld is set
};

/// Held by a std::shared_ptr. The file is added to bufDnld while it arrives.
class PatchDownload final : public std::enable_shared_from_this<PatchDownload>, public DownloadHandler
{
public:
    /// From a path, a "file:" address or the web. There the connection must vouch for the file, as nobody has signed it: only "https:" will
    /// do, or a server on this machine. After a few attempts in vain the next web address has its turn. The length is that which the file
    /// should have, or -1 for a header, which can be asked for again at any time and so isn't waited for as long as others.
    /// The first attempt may be on its way already.
    PatchDownload(std::shared_ptr<PatchStep> step, std::vector<std::string> addresses, std::int32_t expectedLength,
                  std::optional<RequestAhead> ahead = {});

    /// What has failed was logged. An attempt that breaks off is followed by one for the rest.
    Task<DownloadResult> GetAsync();

private:
    Task<> DownloadFile();
    Task<> DownloadVwr();
    std::shared_ptr<WebRequest> SendAttempt(const std::string& address);
    /// After an attempt. Whether this server can do no more.
    bool IsOver(const WebRequest& request);

    void ReceiveContentLength(std::int64_t bytes) override;
    bool ReceiveData(std::string_view piece) override;
    void CompleteContent() override;
    void Count(std::string_view piece);
    void SetRetryTimeout(float seconds);

    const std::shared_ptr<PatchStep> step;
    const TweakPatchSettings& settings;
    std::vector<std::string> addresses; ///< without those that don't have it
    const std::int32_t expectedLength;
    std::optional<RequestAhead> ahead; ///< until the first attempt
    DownloadResult result;
    const WebRequest* request = nullptr; ///< of the attempt
    std::optional<std::size_t> repeated; ///< bytes of its answer that are here already
    bool downloadComplete = false;       ///< nothing more will come of it
    float retryTimeout = 0;              ///< of the next one, in seconds
    double lastArrival = 0;              ///< of a piece, or the begin
};
