/*
 * Fetches an archive, then checks and installs it in the worker pool. Start sends the request,
 * Receive hands the body to a job, and Update drives the request and waits for the job. The job
 * reports only through a shared flag, which Update turns into the final state.
 */
#include "game/services/PatchDownload.h"

#include "engine/core/InvokeJob.h"
#include "engine/core/Log.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/SignedConfiguration.h"
#include "game/services/PatchMemory.h"

namespace Tavrel
{
namespace
{
constexpr int LongestTime = 3600; // seconds, for slow connections
}

void PatchDownload::Start(const PatchQuery::Patch& wanted)
{
    http.CancelAll();
    patch = wanted;
    state = State::Running;
    installing = nullptr;
    const AsciiString bundle = InstalledContent::Get().GetBundle().ToString();
    Net::HttpRequest request{std::string(
        Format("{0}Patches/iOS/{1}_{2}.patch", GetServiceUrl("patch_server"), bundle, patch.id.ToString()).View())};
    // Install accepts exactly this size, so a longer body would be of no use.
    request.sizeLimit = patch.size;
    request.timeoutSeconds = LongestTime;
    http.Send(std::move(request),
              [this](const Net::HttpRequest&, const Net::HttpResponse& response) { Receive(response); });
}

float PatchDownload::GetProgress() const
{
    if (state != State::Running || installing)
        return 1;
    // 30 of 120 bytes give 0.25. Without a size there is nothing to divide by.
    return patch.size > 0 ? float(http.GetReceivedBytes()) / float(patch.size) : 0;
}

void PatchDownload::Update()
{
    http.Update();
    if (!installing || installing->GetState() < PoolTask::State::Done)
        return;
    // Cleared first, so that the outcome is handled only once.
    installing = nullptr;
    if (!*isInstalled)
        return Fail("it is damaged, isn't signed with the makers' key, or can't be written");
    state = State::Finished;
    Log("Patch {0} is installed", patch.id.ToString());
}

void PatchDownload::Fail(const AsciiString& reason)
{
    Log("Patch {0} can't be installed: {1}", patch.id.ToString(), reason);
    PostponePatch(patch.id);
    state = State::Failed;
}

void PatchDownload::Receive(const Net::HttpResponse& response)
{
    if (response.status != 200)
        return Fail(response.problem.empty() ? Format("the server answers with {0}", response.status)
                                             : AsciiString(response.problem));
    // The job holds copies and shares only this flag, so a later Start can replace patch without
    // affecting it. Each download gets a flag of its own.
    isInstalled = std::make_shared<std::atomic<bool>>(false);
    installing = MakeSmart<VelloUI::Async::InvokeJob>(
        [patch = patch, archive = response.body, isInstalled = isInstalled, key = MakersKeys::Get().signature]
        {
            // The signature is checked first, so an archive that the makers haven't signed isn't
            // written to the save folder.
            const auto bytes = std::as_bytes(std::span(archive));
            *isInstalled = key.Verifies(bytes, patch.signature) && InstalledContent::Install(patch, bytes);
        },
        nullptr);
    GetWorkerPool().Submit(installing);
}
}
