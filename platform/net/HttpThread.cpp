/*
 * Carries out the transfers of all managers on one background thread with a single curl multi
 * handle. Start queues a transfer and wakes the thread, whose loop in Run begins new transfers,
 * drops cancelled ones, lets curl work, marks finished ones and then sleeps until something
 * happens. The mutex guards what other threads touch: the waiting list, the multi handle and the
 * isEnding flag. The running list and the curl handles belong to the thread alone and need no
 * lock.
 */
#include "platform/net/HttpThread.h"

#include <curl/curl.h>

#include <algorithm>
#include <string_view>
#include <utility>

namespace Net
{

namespace
{

using Transfer = HttpRequestManager::Transfer;

constexpr int LongestWait = 1000;   // milliseconds
constexpr long LongestSilence = 60; // seconds in which a server sends less than a byte each

const char* NameOf(HttpMethod method)
{
    switch (method)
    {
    case HttpMethod::Post: return "POST";
    case HttpMethod::Put: return "PUT";
    case HttpMethod::Delete: return "DELETE";
    case HttpMethod::Head: return "HEAD";
    default: return "GET";
    }
}

// Allows only one name and one value. A line break in a value could add another header, or a body.
bool IsHeader(std::string_view text)
{
    // The length 3 keeps the null character in the set. It would cut the header short where
    // c_str() is passed to curl.
    return std::count(text.begin(), text.end(), ':') == 1 && !text.starts_with(':') &&
           text.find_first_of(std::string_view("\r\n\0", 3)) == std::string_view::npos;
}

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view Blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(Blanks);
    return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
}

// Called by curl for each header line, including the status line and the blank line at the end,
// which has no colon and is skipped. Any result other than the size would make the transfer fail.
size_t ReceiveHeader(char* data, size_t, size_t size, void* user)
{
    HttpResponse& response = static_cast<Transfer*>(user)->response;
    const std::string_view line(data, size);
    if (line.starts_with("HTTP/"))
        response.headers.clear(); // discards the headers of a redirect
    else if (const size_t colon = line.find(':'); colon != std::string_view::npos)
        response.headers.push_back(std::string(Trim(line.substr(0, colon))) + ": " +
                                   std::string(Trim(line.substr(colon + 1))));
    return size;
}

size_t ReceiveBody(char* data, size_t, size_t size, void* user)
{
    Transfer& transfer = *static_cast<Transfer*>(user);
    // Checked before appending, so the body never grows beyond the limit, even if the server
    // announced no length or a false one.
    if (transfer.response.body.size() + size > transfer.request.sizeLimit)
    {
        transfer.response.problem = "the answer is too long";
        return 0; // ends the transfer
    }
    transfer.response.body.append(data, size);
    // GetReceivedBytes reads this number from another thread, which mustn't look at the body while
    // it grows.
    transfer.received = transfer.response.body.size();
    return size;
}

// A result other than 0 makes curl abort, so a cancelled transfer can stop even in the middle of
// curl_multi_perform.
int AskWhetherToGoOn(void* user, curl_off_t, curl_off_t, curl_off_t, curl_off_t)
{
    return static_cast<Transfer*>(user)->isCancelled;
}

void SetOptions(Transfer& transfer)
{
    const HttpRequest& request = transfer.request;
    CURL* handle = transfer.handle;
    curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
    // Without these two limits, an address or a redirect could use any other protocol that curl
    // was built with.
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    // Signals for timeouts aren't suitable for a program with several threads.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // a slow name server mustn't delay the program's exit
    curl_easy_setopt(handle, CURLOPT_USERAGENT, "quillmere");
    curl_easy_setopt(handle, CURLOPT_TIMEOUT, long(request.timeoutSeconds));
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, LongestSilence);
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, LongestSilence);

    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, ReceiveHeader);
    // Curl keeps this plain pointer, so the transfer must stay alive until Close. The running list
    // sees to that.
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, ReceiveBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, AskWhetherToGoOn);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, &transfer);
    // Curl calls the progress function only if this is switched off.
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);

    if (request.method == HttpMethod::Head)
        curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
    if (request.method == HttpMethod::Post || request.method == HttpMethod::Put)
    {
        // With an explicit size the body may contain null characters. Curl doesn't copy the body,
        // so the request must stay unchanged until Close.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
    }
    // Set after the body, which alone would make a PUT go out as POST. A DELETE would otherwise be
    // sent as GET.
    if (request.method == HttpMethod::Put || request.method == HttpMethod::Delete)
        curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, NameOf(request.method));

    for (const std::string& header : request.headers)
        if (IsHeader(header))
            transfer.headers = curl_slist_append(transfer.headers, header.c_str());
    // Curl uses this list without copying it, so it is freed only after the handle.
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
    if (!transfer.cookies.empty())
        curl_easy_setopt(handle, CURLOPT_COOKIE, transfer.cookies.c_str());
}

// An answer such as 404 is a success for curl and gives its status. A failure gives curl's code as
// a negative number: a timeout, code 28, becomes -28. Must run before Close, because it asks the
// handle.
void ReadOutcome(Transfer& transfer, CURLcode result)
{
    HttpResponse& response = transfer.response;
    if (result != CURLE_OK)
    {
        long connections = 0;
        curl_easy_getinfo(transfer.handle, CURLINFO_NUM_CONNECTS, &connections);
        const bool isUrlWrong = result == CURLE_URL_MALFORMAT || result == CURLE_UNSUPPORTED_PROTOCOL;
        // A wrong address counts as not sent only if no connection was opened. After a connection,
        // for example when a redirect leads to another protocol, it is a failed transfer.
        response.status = isUrlWrong && connections == 0 ? 0 : -int(result);
        // Keeps the more exact text from ReceiveBody, where curl would only report a write error.
        if (response.problem.empty())
            response.problem = curl_easy_strerror(result);
        return;
    }
    long status = 0;
    curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
    response.status = int(status);
    const char* type = nullptr;
    curl_easy_getinfo(transfer.handle, CURLINFO_CONTENT_TYPE, &type);
    // The text belongs to the handle and is copied before that is destroyed. It is null if the
    // server sent no type.
    response.contentType = type ? type : "";
}

}

HttpThread& HttpThread::GetInstance()
{
    static HttpThread* const instance = new HttpThread; // managers may cancel while the program ends
    return *instance;
}

void HttpThread::End()
{
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    // Wake locks the mutex itself, and the thread needs it to see isEnding, so it must be free
    // both here and during the join.
    Wake();
    if (thread.joinable())
        thread.join();
}

void HttpThread::Start(std::shared_ptr<Transfer> transfer)
{
    {
        const std::lock_guard lock(mutex);
        // A transfer that comes too late is dropped and never becomes finished. Going on could
        // start a new thread that nobody joins.
        if (isEnding)
            return;
        waiting.push_back(std::move(transfer));
        // The first transfer starts the thread, which then serves all later ones.
        if (!thread.joinable())
            thread = std::thread(&HttpThread::Run, this);
    }
    Wake();
}

void HttpThread::Wake()
{
    const std::lock_guard lock(mutex);
    // The handle is null before Run has created it and after it was cleaned up. Holding the lock
    // keeps Run from destroying it during the call.
    if (multi)
        curl_multi_wakeup(multi);
}

void HttpThread::Run()
{
    curl_global_init(CURL_GLOBAL_DEFAULT); // initialised on this thread, because it takes longer than a frame
    static const struct Ender              // created after the libraries, so that the thread ends before them
    {
        ~Ender() { GetInstance().End(); }
    } ender;
    CURLM* created = curl_multi_init();
    {
        // Only this thread changes multi, so it may read it without the lock, but Wake reads it
        // from others.
        const std::lock_guard lock(mutex);
        multi = created;
    }
    while (true)
    {
        TakeNew();
        DropCancelled();
        int count = 0;
        curl_multi_perform(created, &count);
        Collect();
        {
            const std::lock_guard lock(mutex);
            if (isEnding)
                break;
            // A transfer that arrived after TakeNew begins at once, without a poll in between.
            if (!waiting.empty())
                continue;
        }
        // Returns early when a socket is ready or Wake is called.
        curl_multi_poll(created, nullptr, 0, LongestWait, nullptr);
    }
    // Transfers still running at the end are closed without becoming finished. Their handles must
    // leave the multi handle before it is cleaned up.
    for (const auto& transfer : running)
        Close(*transfer);
    const std::lock_guard lock(mutex);
    curl_multi_cleanup(std::exchange(multi, nullptr));
}

void HttpThread::TakeNew()
{
    std::vector<std::shared_ptr<Transfer>> taken;
    {
        const std::lock_guard lock(mutex);
        // The swap keeps the lock short, so that Start doesn't have to wait while curl sets up
        // handles.
        taken.swap(waiting);
    }
    for (const auto& transfer : taken)
        if (!transfer->isCancelled)
            Begin(transfer);
}

void HttpThread::Begin(const std::shared_ptr<Transfer>& transfer)
{
    transfer->handle = curl_easy_init();
    SetOptions(*transfer);
    // Only registers the handle; the next curl_multi_perform starts the transfer.
    curl_multi_add_handle(multi, transfer->handle);
    running.push_back(transfer);
}

void HttpThread::DropCancelled()
{
    std::erase_if(running,
                  [this](const auto& transfer)
                  {
                      if (!transfer->isCancelled)
                          return false;
                      // Must come before the entry is erased, which may destroy the transfer that
                      // the handle still points to.
                      Close(*transfer);
                      return true;
                  });
}

void HttpThread::Collect()
{
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi, &left))
    {
        if (message->msg != CURLMSG_DONE)
            continue;
        const auto found = std::find_if(running.begin(), running.end(),
                                        [&](const auto& transfer) { return transfer->handle == message->easy_handle; });
        // A copy, because the manager may have let go of a cancelled transfer and erasing the
        // entry would then destroy it.
        const std::shared_ptr<Transfer> transfer = *found;
        running.erase(found);
        // The message is valid only until its handle is removed, so the result is read before
        // Close.
        ReadOutcome(*transfer, message->data.result);
        Close(*transfer);
        // Comes last, because from here on Update may read the response on another thread.
        transfer->isFinished = true;
    }
}

// The order matters: the handle leaves the multi handle before it is destroyed, and the header
// list goes last because the handle refers to it.
void HttpThread::Close(Transfer& transfer)
{
    curl_multi_remove_handle(multi, transfer.handle);
    curl_easy_cleanup(std::exchange(transfer.handle, nullptr));
    curl_slist_free_all(std::exchange(transfer.headers, nullptr));
}

}
