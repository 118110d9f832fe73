// PatchDownload.h: brings one file of a patch.
#pragma once

#include "content/patch/PatchStep.h"
#include "engine/web/WebRequest.h"

struct DownloadResult {
    bool ok = false;
    std::size_t length = 0; ///< in bytes
    std::uint32_t crc = 0;  ///< of what came, if crcCheckDnld is set
};

/// Held by a std::shared_ptr. The file is added to bufDnld while it arrives.
class PatchDownload final : public std::enable_shared_from_this<PatchDownload>, public DownloadHandler
{
public:
    /// From a path, a "file:" address or the web. There the connection must vouch for the file, as nobody has signed it: only "https:" will
    /// do, or a server on this machine. The length is that which the file should have, or -1.
    PatchDownload(std::shared_ptr<PatchStep> step, std::string address, std::int32_t expectedLength);

    /// What has failed was logged. An attempt that breaks off is followed by one for the rest.
    Task<DownloadResult> GetAsync();

private:
    Task<> DownloadFile();
    Task<> DownloadVwr();
    /// After an attempt. Whether it is the last.
    bool IsOver(const WebRequest& request);

    void ReceiveContentLength(std::int64_t bytes) override;
    bool ReceiveData(std::string_view piece) override;
    void CompleteContent() override;
    void Count(std::string_view piece);
    void SetRetryTimeout(float seconds);

    const std::shared_ptr<PatchStep> step;
    const TweakPatchSettings& settings;
    const std::string address;
    const std::int32_t expectedLength;
    DownloadResult result;
    const WebRequest* request = nullptr; ///< of the attempt
    std::optional<std::size_t> repeated; ///< bytes of its answer that are here already
    bool downloadComplete = false;       ///< nothing more will come of it
    float retryTimeout = 0;              ///< of the next one, in seconds
};
