// WebRequest.h: exchanges with web servers; "file:" addresses are read in the same way.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/Task.h"

/// Takes the body of an answer piece by piece, on the main thread. Error pages (status 400 and above) never reach it.
class DownloadHandler
{
public:
    virtual ~DownloadHandler() = default;

    /// Before the first piece, if the server tells the length of what it sends.
    virtual void ReceiveContentLength(std::int64_t /*bytes*/) {}
    /// The piece is valid during the call only and has at most 16 KiB. False ends the transfer as a network error.
    virtual bool ReceiveData(std::string_view piece) = 0;
    /// The whole body has arrived.
    virtual void CompleteContent() {}
};

/// A part of a multipart form.
struct FormField {
    std::string name;
    std::string content;
    std::string fileName = {};    ///< empty for a plain value
    std::string contentType = {}; ///< empty leaves it to the server
};

/// Set it up, Send it, then look at IsDone each frame or await it. Letting go of it aborts it. Certificates are always checked. Redirects
/// are followed, but not from "https:" to anything else, and with a body not to another host.
class WebRequest final : public WaitHandle
{
public:
    /// A GET. The rest of a "file://" address is a path as it stands, without escapes.
    explicit WebRequest(std::string address);
    ~WebRequest() override;
    WebRequest(const WebRequest&) = delete;
    WebRequest& operator=(const WebRequest&) = delete;

    /// Any text as a part of an address.
    static std::string Escape(std::string_view text);

    /// Throws std::invalid_argument for line breaks, which could add further headers.
    void AddHeader(std::string_view name, std::string_view value);
    /// For the whole exchange, from Send on. Without one it may last for ever, as long as something comes or goes once a minute.
    void SetTimeout(float seconds);
    /// Makes it a POST.
    void SetBody(const std::string& body, std::string_view contentType);
    /// Makes it a POST of a multipart form.
    void SetForm(std::span<const FormField> fields);
    /// For other methods than GET and POST.
    void SetMethod(const std::string& method);
    /// Without a handler the request collects the body itself; one of more than 64 MB is then a network error.
    void SetDownloadHandler(std::shared_ptr<DownloadHandler> handler);

    void Send();
    /// It is then done, with a network error. Nothing happens if it was done already.
    void Abort();

    bool IsDone() const;
    bool KeepWaiting() const override { return !IsDone(); }
    /// No connection, a time-out, an answer that was cut off or makes no sense, or an abort.
    bool IsNetworkError() const;
    /// The server answered with status 400 or above. A missing file counts as 404.
    bool IsHttpError() const;
    /// Empty unless there was an error of either kind.
    const std::string& GetError() const;

    const std::string& GetAddress() const;
    /// 0 until the answer begins.
    int GetResponseCode() const;
    /// Names are compared without regard to case.
    std::optional<std::string> GetResponseHeader(const std::string& name) const;
    const std::string& GetBody() const;

    std::int64_t GetDownloadedBytes() const;
    /// From 0 to 1. While the length is unknown it stays 0.
    float GetDownloadProgress() const;
    float GetUploadProgress() const;

    /// Moves all transfers on without waiting for any. The frame loop calls it.
    static void UpdateAll();
    /// Whether any has been sent and isn't done.
    static bool IsAnyOpen();

private:
    struct Transfer;
    struct Client;
    std::shared_ptr<Transfer> state;
};
