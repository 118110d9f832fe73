/*
 * Runs web requests side by side on the thread that calls UpdateAll, with one curl multi handle
 * for all. A WebRequest fills its Transfer with options, and Send puts a share of it into the list
 * of the Client. Each UpdateAll then adds new transfers to curl, moves data for a few milliseconds
 * and takes out what is done. Since the list holds a share, a request may be destroyed while curl
 * still works on its transfer. The first outcome stays: once a transfer is done, later results for
 * it are ignored.
 */
#include "engine/web/WebRequest.h"

#include <chrono>

#include <curl/curl.h>
#include <strings.h>

namespace
{

/// How long one frame may go on while more data is waiting.
constexpr std::chrono::milliseconds FrameBudget{4};

/// Further requests wait for their turn: a system lets a program open a few hundred files and connections.
constexpr long MostConnections = 64;

/// Who expects more writes it to a file, by a handler.
constexpr std::int64_t LongestBody = 64 << 20;

/// A server that sends nothing for so many seconds has lost the connection.
constexpr long Patience = 60;

// A deleter for unique_ptr that calls a C function. It isn't called for null.
template<auto Function>
struct Release {
    void operator()(auto* resource) const { Function(resource); }
};

constexpr std::string_view FileScheme = "file://";

bool IsFile(std::string_view address)
{
    // The size is compared first, because a string_view need not end with a zero where strncasecmp
    // would stop.
    return address.size() >= FileScheme.size() && strncasecmp(address.data(), FileScheme.data(), FileScheme.size()) == 0;
}

/// curl undoes escapes in a file's address, so whatever could be taken for one is escaped.
std::string EscapePath(std::string_view path)
{
    // "/a b%20" becomes "/a%20b%2520", from which curl gets "/a b%20" again. The slashes stay, as
    // they part the folders.
    std::string escaped;
    for (const unsigned char c : path)
        escaped += std::isalnum(c) || c == '/' ? std::string(1, static_cast<char>(c)) : fmt::format("%{:02X}", c);
    return escaped;
}

std::string GetHost(const char* address)
{
    const std::unique_ptr<CURLU, Release<curl_url_cleanup>> parts(curl_url());
    char* host = nullptr;
    // The scheme is guessed as curl does it for the request itself, so an address without one has
    // a host too. What can't be parsed gives an empty name.
    if (curl_url_set(parts.get(), CURLUPART_URL, address, CURLU_GUESS_SCHEME) == CURLUE_OK)
        curl_url_get(parts.get(), CURLUPART_HOST, &host, 0);
    const std::unique_ptr<char, Release<curl_free>> owned(host);
    return host ? host : "";
}

} // namespace

/// What the request and its running transfer share, so that either may end first.
struct WebRequest::Transfer {
    std::string address;
    std::unique_ptr<curl_slist, Release<curl_slist_free_all>> headers;
    std::unique_ptr<curl_mime, Release<curl_mime_free>> form;
    std::unique_ptr<CURL, Release<curl_easy_cleanup>> easy{curl_easy_init()}; // It uses the two above.
    std::shared_ptr<DownloadHandler> handler;

    bool sendsBody = false;
    bool started = false;
    bool done = false;
    bool networkError = false;
    bool lengthTold = false;
    std::string body;
    std::string error;
    std::array<char, CURL_ERROR_SIZE> errorDetail{};

    // curl takes the value as a variadic argument and can't convert it, so its type must be just
    // what the option expects: 1L and not 1 for a long, curl_off_t for the large sizes.
    template<class T>
    void Set(CURLoption option, T value)
    {
        if (const CURLcode result = curl_easy_setopt(easy.get(), option, value); result != CURLE_OK)
            throw std::runtime_error(fmt::format("Web request to {}: {}", address, curl_easy_strerror(result)));
    }

    // As with Set, T must be the type that curl writes for this info.
    template<class T>
    T Get(CURLINFO info) const
    {
        T value{};
        curl_easy_getinfo(easy.get(), info, &value);
        return value;
    }

    float GetProgress(CURLINFO sizeInfo, CURLINFO lengthInfo) const
    {
        const auto length = Get<curl_off_t>(lengthInfo);
        // 512 of 2048 bytes give 0.25. A length of -1 (unknown) or 0 gives 0, so an empty body
        // never gets beyond that.
        return length > 0 ? static_cast<float>(Get<curl_off_t>(sizeInfo)) / static_cast<float>(length) : 0;
    }

    int GetResponseCode() const
    {
        // Files have no status, so one is made up from the outcome; it is 0 until the transfer is
        // done.
        if (IsFile(address))
            return !done ? 0 : networkError ? 404 : 200;
        return static_cast<int>(Get<long>(CURLINFO_RESPONSE_CODE));
    }

    bool Receive(std::string_view piece)
    {
        const auto length = Get<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T); // -1 while nobody knows.
        if (!handler || GetResponseCode() >= 400) {
            // The length told by the server stops a long answer at its first piece. The sum is
            // needed as well, for answers whose length is unknown.
            if (length > LongestBody || std::ssize(body) + std::ssize(piece) > LongestBody)
                throw std::length_error("The answer is too long");
            body += piece;
            return true;
        }
        // Asked at the first piece only. An answer without a body has no piece, so its length
        // isn't passed on.
        if (!std::exchange(lengthTold, true) && length >= 0)
            handler->ReceiveContentLength(length);
        return handler->ReceiveData(piece);
    }

    void Finish(CURLcode result)
    {
        // Both flags come before GetResponseCode, which derives the status of a file from them.
        done = true;
        networkError = result != CURLE_OK;
        if (networkError)
            error = errorDetail[0] ? errorDetail.data() : curl_easy_strerror(result);
        else if (GetResponseCode() >= 400)
            error = fmt::format("HTTP status {}", GetResponseCode());
        else if (handler)
            handler->CompleteContent();
    }

    void Fail(std::string reason)
    {
        done = true;
        networkError = true;
        error = std::move(reason);
    }
};

/// All running transfers. Handlers may start and abort requests at any time: UpdateAll alone hands them to curl and takes them back.
struct WebRequest::Client {
    std::unique_ptr<CURLM, Release<curl_multi_cleanup>> multi{curl_multi_init()};
    std::vector<std::shared_ptr<Transfer>> running;

    // All requests share it; the first use creates it.
    static Client& Get()
    {
        static Client client;
        return client;
    }

    Client() { curl_multi_setopt(multi.get(), CURLMOPT_MAX_TOTAL_CONNECTIONS, MostConnections); }
    ~Client()
    {
        // Requests that still exist keep their easy handles beyond this point, so these must leave
        // the multi handle before it is freed.
        for (const auto& transfer : running)
            curl_multi_remove_handle(multi.get(), transfer->easy.get());
    }

    /// An exception must not pass through curl.
    static std::size_t Receive(char* data, std::size_t size, std::size_t count, void* context)
    {
        auto& transfer = *static_cast<Transfer*>(context);
        try {
            // The handler may abort the request during the call, so done is checked before and
            // after. Any other return value than the size makes curl end the transfer.
            if (!transfer.done && transfer.Receive({data, size * count}) && !transfer.done)
                return size * count;
        } catch (const std::exception& exception) {
            transfer.Fail(exception.what());
        }
        return CURL_WRITEFUNC_ERROR;
    }

    /// Before each request, also those to which a server redirects. What a player sends is only for the server that was asked.
    static int CheckHost(void* context, char*, char*, int, int)
    {
        auto& transfer = *static_cast<Transfer*>(context);
        const auto isSameHost = [&] {
            const std::string host = GetHost(transfer.Get<const char*>(CURLINFO_EFFECTIVE_URL));
            return strcasecmp(host.c_str(), GetHost(transfer.address.c_str()).c_str()) == 0;
        };
        // The hosts are compared only if there is a body; a plain GET may be sent on to any host.
        if (!transfer.sendsBody || isSameHost())
            return CURL_PREREQFUNC_OK;
        transfer.Fail("The server redirects to another host");
        return CURL_PREREQFUNC_ABORT;
    }

    void Start()
    {
        for (const auto& transfer : running)
            if (!transfer->started && !transfer->done) {
                // The list keeps transfers over many frames, but curl must get each only once. One
                // that was aborted before its first frame is never added.
                transfer->started = true;
                curl_multi_add_handle(multi.get(), transfer->easy.get());
            }
    }

    void Perform()
    {
        const auto end = std::chrono::steady_clock::now() + FrameBudget;
        int ready = 0;
        do {
            int unfinished = 0;
            curl_multi_perform(multi.get(), &unfinished);
            // With a timeout of 0 this doesn't wait, but only counts the connections that have
            // something to do. If there are none, the frame goes on at once; otherwise the loop
            // repeats until the budget is spent.
            curl_multi_wait(multi.get(), nullptr, 0, 0, &ready);
        } while (ready > 0 && std::chrono::steady_clock::now() < end);
    }

    void Finish()
    {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi.get(), &left)) {
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            // It was aborted or has failed in a callback, and that reason says more than curl's
            // own result.
            if (transfer->done)
                continue;
            try {
                transfer->Finish(message->data.result);
            } catch (const std::exception& exception) {
                // An exception from CompleteContent turns a finished download into a network
                // error.
                transfer->Fail(exception.what());
            }
        }
        // Stable, so that the others keep the order in which they were sent.
        const auto firstDone = std::ranges::stable_partition(running, [](const auto& transfer) { return !transfer->done; }).begin();
        const std::vector done(std::move_iterator(firstDone), std::move_iterator(running.end()));
        running.erase(firstDone, running.end()); // Only now may handlers end, and start other requests.
        // The transfers leave curl while the vector still holds them. Those that no request shares
        // are destroyed with it at the end of the function, handlers included; a request sent from
        // there can change the running list, as nobody walks through it any more.
        for (const auto& transfer : done)
            curl_multi_remove_handle(multi.get(), transfer->easy.get());
    }
};

WebRequest::WebRequest(std::string address) : state(std::make_shared<Transfer>())
{
    // Stored first, because Set names the address when it throws.
    state->address = std::move(address);
    const bool isFile = IsFile(state->address);
    const std::string path = isFile ? EscapePath(std::string_view(state->address).substr(FileScheme.size())) : "";
    // curl copies strings that it gets as options, so this one may be temporary.
    state->Set(CURLOPT_URL, isFile ? (std::string(FileScheme) + path).c_str() : state->address.c_str());
    state->Set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    // A server must not make the program read its own files, nor say openly what was asked in secret.
    state->Set(CURLOPT_REDIR_PROTOCOLS_STR, strncasecmp(state->address.c_str(), "https:", 6) == 0 ? "https" : "http,https");
    state->Set(CURLOPT_FOLLOWLOCATION, 1L);
    state->Set(CURLOPT_MAXREDIRS, 10L);
    state->Set(CURLOPT_PREREQFUNCTION, &Client::CheckHost);
    // A plain pointer is enough for the callbacks: they run only inside UpdateAll, while the
    // running list holds the transfer.
    state->Set(CURLOPT_PREREQDATA, state.get());
    state->Set(CURLOPT_LOW_SPEED_LIMIT, 1L); // In bytes a second.
    state->Set(CURLOPT_LOW_SPEED_TIME, Patience);
    state->Set(CURLOPT_NOSIGNAL, 1L);
    state->Set(CURLOPT_QUICK_EXIT, 1L); // Else one that ends while its server is looked up waits for that, and the frame with it.
    state->Set(CURLOPT_PRIVATE, state.get());
    state->Set(CURLOPT_ERRORBUFFER, state->errorDetail.data());
    state->Set(CURLOPT_WRITEFUNCTION, &Client::Receive);
    state->Set(CURLOPT_WRITEDATA, state.get());
}

WebRequest::~WebRequest()
{
    Abort();
}

std::string WebRequest::Escape(std::string_view text)
{
    // It works byte by byte: "a b/c" becomes "a%20b%2Fc", and "é" in UTF-8 becomes "%C3%A9". The
    // ranges are spelled out so that no locale adds letters to them.
    std::string escaped;
    for (const char c : text)
        escaped += (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '@' || c == '.'
                       ? std::string(1, c)
                       : fmt::format("%{:02X}", static_cast<unsigned char>(c));
    return escaped;
}

void WebRequest::AddHeader(std::string_view name, std::string_view value)
{
    // "Name;" is how curl is told to send a header without a value.
    const std::string line = value.empty() ? fmt::format("{};", name) : fmt::format("{}: {}", name, value);
    if (line.find_first_of("\r\n") != std::string::npos)
        throw std::invalid_argument(fmt::format("Line break in the request header {}", name));
    // curl_slist_append copies the line and returns the head of the list, mostly the same as
    // before. Without release, reset would free that very list.
    state->headers.reset(curl_slist_append(state->headers.release(), line.c_str()));
}

void WebRequest::SetTimeout(float seconds)
{
    // 2.5 becomes 2500. What rounds to 0 means no limit to curl.
    state->Set(CURLOPT_TIMEOUT_MS, std::lround(seconds * 1000));
}

void WebRequest::SetBody(const std::string& body, std::string_view contentType)
{
    state->sendsBody = true;
    // The size must be set before the body: curl copies at once, and without a size it would stop
    // at the first zero byte.
    state->Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
    state->Set(CURLOPT_COPYPOSTFIELDS, body.data());
    AddHeader("Content-Type", contentType);
}

void WebRequest::SetForm(std::span<const FormField> fields)
{
    state->sendsBody = true;
    // The form belongs to this easy handle and is used by it until the end, so the Transfer keeps
    // it. The fields are copied and may go after the call.
    state->form.reset(curl_mime_init(state->easy.get()));
    for (const FormField& field : fields) {
        curl_mimepart* part = curl_mime_addpart(state->form.get());
        curl_mime_name(part, field.name.c_str());
        curl_mime_data(part, field.content.data(), field.content.size());
        // A file name makes the part an upload of a file, so a plain value must go without one.
        if (!field.fileName.empty())
            curl_mime_filename(part, field.fileName.c_str());
        if (!field.contentType.empty())
            curl_mime_type(part, field.contentType.c_str());
    }
    state->Set(CURLOPT_MIMEPOST, state->form.get());
}

void WebRequest::SetMethod(const std::string& method)
{
    // Replaces just the word in the request. A body set before stays, so SetBody and then "PUT"
    // sends that body with PUT.
    state->Set(CURLOPT_CUSTOMREQUEST, method.c_str());
}

void WebRequest::SetDownloadHandler(std::shared_ptr<DownloadHandler> handler)
{
    state->handler = std::move(handler);
}

void WebRequest::Send()
{
    // Set only here, as the first AddHeader creates the list. curl doesn't copy it, so headers are
    // to be added before Send.
    state->Set(CURLOPT_HTTPHEADER, state->headers.get());
    // Nothing reaches the network until the next UpdateAll. A handler may therefore call Send
    // while curl is at work.
    Client::Get().running.push_back(state);
}

void WebRequest::Abort()
{
    // Only marks the transfer, since this may be called from a handler inside curl. The next
    // UpdateAll takes it out; until then Client::Receive refuses its data.
    if (!state->done)
        state->Fail("Aborted");
}

bool WebRequest::IsDone() const
{
    return state->done;
}

bool WebRequest::IsNetworkError() const
{
    return state->networkError;
}

bool WebRequest::IsHttpError() const
{
    // A status is known before the body has arrived, but counts only at the end. For a missing
    // file this and IsNetworkError are both true.
    return state->done && state->GetResponseCode() >= 400;
}

const std::string& WebRequest::GetError() const
{
    return state->error;
}

const std::string& WebRequest::GetAddress() const
{
    return state->address;
}

int WebRequest::GetResponseCode() const
{
    return state->GetResponseCode();
}

std::optional<std::string> WebRequest::GetResponseHeader(const std::string& name) const
{
    curl_header* header = nullptr;
    // 0 asks for the first header of that name and -1 for the last request, so after redirects it
    // is the final answer that counts. The value is copied on return, as curl may reuse its
    // memory.
    if (curl_easy_header(state->easy.get(), name.c_str(), 0, CURLH_HEADER, -1, &header) != CURLHE_OK)
        return std::nullopt;
    return header->value;
}

const std::string& WebRequest::GetBody() const
{
    // With a handler it holds error pages only.
    return state->body;
}

std::int64_t WebRequest::GetDownloadedBytes() const
{
    return state->Get<curl_off_t>(CURLINFO_SIZE_DOWNLOAD_T);
}

float WebRequest::GetDownloadProgress() const
{
    return state->GetProgress(CURLINFO_SIZE_DOWNLOAD_T, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
}

float WebRequest::GetUploadProgress() const
{
    return state->GetProgress(CURLINFO_SIZE_UPLOAD_T, CURLINFO_CONTENT_LENGTH_UPLOAD_T);
}

void WebRequest::UpdateAll()
{
    Client& client = Client::Get();
    if (client.running.empty())
        return;
    // Starting comes first, so that a request sent since the last frame begins in this one; one
    // sent by a handler during the steps below waits for the next. Handlers must not call
    // UpdateAll, as curl refuses to be entered again from its callbacks.
    client.Start();
    client.Perform();
    client.Finish();
}

bool WebRequest::IsAnyOpen()
{
    // Aborted transfers stay in the list until the next UpdateAll, so its size alone wouldn't
    // tell.
    return !std::ranges::all_of(Client::Get().running, [](const auto& transfer) { return transfer->done; });
}
