/*
 * Collects facts about the profile, the cloud save, the device and the installed content as text,
 * and opens a mail to the support with it. DescribeForSupport() hands one Lines object to the
 * three Describe functions, so the order of these calls is the order in the text.
 * WriteSupportMail() uses that full text, while WriteShortSupportMail() formats a few values
 * itself; both end in Write().
 */
#include "game/screens/menu/SupportMail.h"

#include "engine/core/Format.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/NotificationInfo.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "game/defs/DefEvent.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/NumberFormat.h"
#include "game/services/InstalledContent.h"
#include "platform/app/Device.h"

namespace Tavrel
{
namespace
{
constexpr const char* Head = "\n--Support Information-------------\n";

std::string GetVersion() { return DeviceProperties::GetInstance().Get(DeviceProperties::PACKAGE_VERSION); }

AsciiString DescribeContent()
{
    const InstalledContent& content = InstalledContent::Get();
    return Format("{0} {1}", content.GetBundle().ToString(), content.GetPatch().ToString());
}

// Lines of the form "label -> value"
class Lines
{
public:
    template <typename T>
    void Add(const char* label, const T& value)
    {
        // Each call appends one line after the heading that the text starts with: "Gold" and 250
        // become "Gold -> 250".
        text += Format("{0} -> {1}\n", label, value).View();
    }
    const AsciiString& GetText() const { return text; }

private:
    AsciiString text = Head;
};

void DescribeGame(Lines& lines)
{
    // Dereferenced without a check, so a profile has to exist before a support text is made.
    const PlayerProfile& profile = *GetProfile();
    const ICloudSave& cloud = ICloudSave::GetInstance();
    const DefSeqTrigger* checkpoint = profile.GetCheckpoint();
    lines.Add("Profile User Id", profile.GetUserId());
    lines.Add("Cloud User Id", cloud.GetAccountName());
    lines.Add("Profile Slot Current", profile.GetSlot());
    lines.Add("Profile Slot Clear Counter", profile.GetClearCounter());
    lines.Add("Save Num Version", profile.GetSaveVersion());
    lines.Add("Last iCloud Error Code", cloud.GetLastError());
    lines.Add("Total Time Played", FormatDurationInEnglish(int64_t(profile.GetTotalTimePlayed())));
    lines.Add("Game Version", GetVersion());
    // Null before there is a checkpoint; the line still appears, with "NONE".
    lines.Add("Checkpoint", checkpoint ? checkpoint->GetId() : AsciiString("NONE"));
    lines.Add("Gold", profile.wallet.Get(Currency::Coins));
    lines.Add("XP Level", profile.experience.GetLevel());
    lines.Add("Prestige Level", profile.story.GetPrestige());
    lines.Add("Is Appclip", IsAppClip() ? "Yes" : "No");
}

void DescribeSystem(Lines& lines)
{
    const App::DeviceFacts device = App::DeviceFacts::Read();
    lines.Add("System Machine", device.machine);
    lines.Add("System OS", device.kernelName);
    lines.Add("System Version", device.kernelVersion);
    lines.Add("System Release", device.kernelRelease);
}

void DescribeSeason(Lines& lines)
{
    using State = SeasonMissionProgress::State;
    const PlayerProfile& profile = *GetProfile();
    const DefEvent* event = profile.seasons.GetCurrent();
    lines.Add("Season Event", event ? event->GetId() : AsciiString("NONE"));
    // The lines below need an event, so without one the text has just "Season Event -> NONE".
    if (!event)
        return;
    lines.Add("Season Event Level", profile.seasons.GetLevel(event));
    // "Unlocked" is the day of the event, and "Unclaimed" counts missions that are completed but
    // not yet claimed. Day 5 with 3 claimed and 1 completed mission gives "Unlocked(5),
    // Claimed(3), Unclaimed(1)".
    lines.Add("Season Event Missions",
              Format("Unlocked({0}), Claimed({1}), Unclaimed({2})", profile.seasons.GetDay(event),
                     profile.seasons.CountMissions(event, State::Claimed),
                     profile.seasons.CountMissions(event, State::Completed)));
}

void Write(const char* subject, const AsciiString& body)
{
    // The view is copied into a string to get a terminated text. This temporary lives until the
    // call returns, so its pointer must not be kept any longer.
    OpenMailLink(GetRemoteConfigString("support_address").CString(), subject, std::string(body.View()).c_str());
}
}

AsciiString DescribeForSupport()
{
    Lines lines;
    DescribeGame(lines);
    DescribeSystem(lines);
    DescribeSeason(lines);
    lines.Add("App and Patch Id", DescribeContent());
    return lines.GetText();
}

void WriteSupportMail()
{
    // Called before the mail program opens, so it doesn't depend on whether the player then sends
    // the mail.
    GetProfile()->SendToSupport();
    Write("Support Quillmere", DescribeForSupport());
}

void WriteShortSupportMail()
{
    // The numbers in braces are positions in the argument list, so a new value has to be added at
    // the end or the others renumbered.
    Write("Support for product ",
          Format("{0}User Id: {1}\nversion: {2}\nGuids: {3}\nOTA_GRP: {4}\n", Head, GetProfile()->GetUserId(),
                 GetVersion(), DescribeContent(), GetRemoteConfigString("ota_group")));
}
}
