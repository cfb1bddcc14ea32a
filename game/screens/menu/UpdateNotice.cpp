/*
 * Asks for updates and turns the answer into a popup, a download, a restart or a visit to the
 * store. Update() alternates between two states: Idle, where Ask() may start a query, and Asking,
 * where ShowAnswer() polls it once per call until there is an answer.
 */
#include "game/screens/menu/UpdateNotice.h"

#include "game/profile/GameRestart.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/services/AnalyticsRecorder.h"
#include "game/services/PatchDownload.h"

namespace Tavrel
{
namespace
{
constexpr int64_t Pause = 181; // seconds between two checks
}

bool UpdateNotice::Update(int64_t now)
{
    switch (state)
    {
    case State::Idle: Ask(now); return false;
    case State::Asking: return ShowAnswer();
    }
    return false;
}

void UpdateNotice::Ask(int64_t now)
{
    // The first check needs no request. A request that comes too early is kept: after a check at
    // 1000 and a request at 1100, the next one starts once now reaches 1181.
    if (!isFirst && !(isRequested && now - lastTime >= Pause))
        return;
    isFirst = isRequested = false;
    lastTime = now;
    PatchQuery::GetInstance().Restart();
    state = State::Asking;
}

bool UpdateNotice::ShowAnswer()
{
    PatchQuery& query = PatchQuery::GetInstance();
    query.Update();
    if (query.GetAnswer() == PatchQuery::Answer::None)
        return false;
    GetAnalytics().SendExperiment();
    // Set before the popup opens, so the same answer isn't shown twice.
    state = State::Idle;
    if (query.GetAnswer() == PatchQuery::Answer::Failed || query.GetAnswer() == PatchQuery::Answer::UpToDate)
        return false;

    InfoPopup::Ask({.title = GetGameText("WARNING"),
                    .message = GetGameText("OTA_NEW_UPDATE"),
                    .button1 = {GetGameText("OTA_UPDATE")}},
                   [](InfoPopup::Answer) { Act(); });
    return true;
}

// The player has read the message. The game restarts, with a patch or without one, or opens the store for a new
// version.
void UpdateNotice::Act()
{
    // Reads the answer again instead of getting it from the popup, so the query must not be
    // restarted while the message is open.
    const PatchQuery& query = PatchQuery::GetInstance();
    if (query.GetAnswer() == PatchQuery::Answer::NewVersion)
    {
        // This has to come before the program stops.
        OpenStorePage();
        return StopProgram();
    }
    if (query.GetAnswer() == PatchQuery::Answer::PatchReady)
        PatchDownload::GetInstance().Start(query.GetPatch()); // the title screen shows the progress
    else
        InstalledContent::Get().DeletePatch();
    GameRestart::GetInstance().Request();
}
}
