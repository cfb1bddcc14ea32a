#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Net
{

enum class HttpMethod
{
    Get,
    Post,
    Put,
    Delete,
    Head
};

struct HttpRequest
{
    std::string url; // http or https, also after redirects
    HttpMethod method = HttpMethod::Get;
    std::vector<std::string> headers{}; // "name:value"; left out if the value has a colon or a line break
    std::string body{};                 // only POST and PUT send one

    int timeoutSeconds = 60;        // for the whole transfer
    size_t sizeLimit = 1024 * 1024; // for the response's body
};

struct HttpResponse
{
    int status = 0;      // HTTP status; 0: the request couldn't be sent; negative: the transfer failed
    std::string problem; // description of the error, for the log
    std::string contentType;
    std::vector<std::string> headers; // "name: value"
    std::string body;
};

// Sends requests in the background; Update runs the callbacks. No call blocks, and the network library is only
// initialised with the first request.
class HttpRequestManager
{
public:
    using Callback = std::function<void(const HttpRequest&, const HttpResponse&)>;
    struct Transfer;

    HttpRequestManager() = default;
    ~HttpRequestManager() { CancelAll(); }
    HttpRequestManager(const HttpRequestManager&) = delete;
    HttpRequestManager& operator=(const HttpRequestManager&) = delete;

    std::vector<std::string> cookies; // "name=value", sent with every request

    void Send(HttpRequest request, Callback callback);
    void CancelAll(); // doesn't run the callbacks
    bool HasPendingRequests() const { return !transfers.empty(); }
    size_t GetReceivedBytes() const; // total of all pending requests

    // Call it once a frame. It runs the callbacks of finished requests in the order in which they were sent. Callbacks
    // can send and cancel requests, but mustn't destroy the manager.
    void Update();

private:
    std::vector<std::shared_ptr<Transfer>> transfers;
};

}
