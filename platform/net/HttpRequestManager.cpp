/*
 * Hands each request to HttpThread as a shared Transfer and keeps a pointer of its own until the
 * request is reported or cancelled. The thread sets isFinished and the manager isCancelled, so
 * neither waits for the other.
 */
#include "platform/net/HttpRequestManager.h"

#include "platform/net/HttpThread.h"

#include <algorithm>

namespace Net
{

void HttpRequestManager::Send(HttpRequest request, Callback callback)
{
    auto transfer = std::make_shared<Transfer>();
    transfer->request = std::move(request);
    transfer->callback = std::move(callback);
    // The cookies are copied now, so later changes don't affect requests already sent.
    for (const std::string& cookie : cookies)
        transfer->cookies += (transfer->cookies.empty() ? "" : ";") + cookie;
    transfers.push_back(transfer);
    HttpThread::GetInstance().Start(std::move(transfer));
}

void HttpRequestManager::CancelAll()
{
    // Lets an unused manager be destroyed without creating the HttpThread.
    if (transfers.empty())
        return;
    for (const auto& transfer : transfers)
        transfer->isCancelled = true;
    transfers.clear();
    HttpThread::GetInstance().Wake();
}

size_t HttpRequestManager::GetReceivedBytes() const
{
    size_t bytes = 0;
    for (const auto& transfer : transfers)
        bytes += transfer->received;
    return bytes;
}

void HttpRequestManager::Update()
{
    // A separate list, because callbacks may change transfers through Send or CancelAll.
    std::vector<std::shared_ptr<Transfer>> finished;
    for (const auto& transfer : transfers)
        if (transfer->isFinished)
            finished.push_back(transfer);
    for (const auto& transfer : finished)
    {
        // An earlier callback may have cancelled it.
        if (std::erase(transfers, transfer) > 0 && transfer->callback)
            transfer->callback(transfer->request, transfer->response);
    }
}

}
