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
    std::string url; // http or https; redirects may lead there only, too
    HttpMethod method = HttpMethod::Get;
    std::vector<std::string> headers{}; // "name:value"
    std::string body{};                 // only POST and PUT send one

    int timeoutSeconds = 60; // for everything, however much comes
    int silenceSeconds = 30; // a server that says nothing for so long has gone
    size_t sizeLimit = 1024 * 1024;
};

struct HttpResponse
{
    int status = 0;      // the server's own; 0: the request couldn't be sent; negative: the transfer failed
    std::string problem; // what went wrong then, in words
    std::string contentType;
    std::vector<std::string> headers; // "name: value"
    std::string body;
};

// Sends requests in the background and hands over their answers on the thread that calls Update. No call waits for the
// network, and nothing of it is touched before the first request.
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
    void CancelAll(); // their callbacks aren't called any more
    bool HasPendingRequests() const { return !transfers.empty(); }
    size_t GetReceivedBytes() const; // of the requests under way, so far

    // Once a frame: calls the callbacks of what has finished, each once and in the order of sending. They may send and
    // cancel, but not end the manager.
    void Update();

private:
    std::vector<std::shared_ptr<Transfer>> transfers;
};

}
