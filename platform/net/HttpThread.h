#pragma once

#include "platform/net/HttpRequestManager.h"

#include <atomic>
#include <mutex>
#include <thread>

using CURL = void;
using CURLM = void;
struct curl_slist;

namespace Net
{

// A request in progress. Until isFinished is set, only this thread can use the members that aren't atomic.
struct HttpRequestManager::Transfer
{
    HttpRequest request;
    Callback callback;
    std::string cookies;
    HttpResponse response;

    CURL* handle = nullptr;
    curl_slist* headers = nullptr;

    std::atomic<size_t> received = 0;
    std::atomic<bool> isCancelled = false;
    std::atomic<bool> isFinished = false;
};

// The thread for all of the program's requests. It starts with the first request and ends with the program.
class HttpThread
{
public:
    using Transfer = HttpRequestManager::Transfer;

    static HttpThread& GetInstance();

    void Start(std::shared_ptr<Transfer> transfer);
    void Wake();

private:
    void End();
    void Run();
    void TakeNew();
    void Begin(const std::shared_ptr<Transfer>& transfer);
    void DropCancelled();
    void Collect();
    void Close(Transfer& transfer);

    std::mutex mutex;
    std::vector<std::shared_ptr<Transfer>> waiting;
    bool isEnding = false;
    CURLM* multi = nullptr;                         // guarded by the mutex, as other threads use it to wake this one
    std::vector<std::shared_ptr<Transfer>> running; // only for the thread
    std::thread thread;
};

}
