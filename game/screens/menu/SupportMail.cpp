#include "game/screens/menu/SupportMail.h"

#include "engine/core/Format.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/NotificationInfo.h"
#include "engine/platform/ios/SettingDefaults.h"
#include "game/defs/DefEvent.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/NumberFormat.h"
#include "game/services/InstalledContent.h"

namespace Tavrel
{
namespace
{
constexpr const char* Head = "\n--Support Information-------------\n";

std::string GetDeviceFact(DeviceProperties::DevicePropertyName name)
{
    return DeviceProperties::GetInstance().Get(name);
}

AsciiString DescribeSeason()
{
    const PlayerProfile& profile = *GetProfile();
    const DefEvent* event = profile.seasons.GetCurrent();
    if (!event)
        return "Season Event -> NONE\n";
    using State = SeasonMissionProgress::State;
    int points = 0;
    return Format("Season Event -> {0}\nSeason Event Level -> {1}\n"
                  "Season Event Missions -> Unlocked({2}), Claimed({3}), Unclaimed({4})\n",
                  event->GetId(), profile.seasons.GetPoints(event, points), profile.seasons.GetDay(event),
                  profile.seasons.CountMissions(event, State::Claimed),
                  profile.seasons.CountMissions(event, State::Completed));
}

AsciiString DescribeSystem()
{
    return Format("System Machine -> {0}\nSystem OS -> Linux\nSystem Version -> {1}\n",
                  GetDeviceFact(DeviceProperties::DEVICE_MODEL), GetDeviceFact(DeviceProperties::OS_VERSION));
}

AsciiString DescribeGame()
{
    const PlayerProfile& profile = *GetProfile();
    const DefSeqTrigger* checkpoint = profile.GetCheckpoint();
    AsciiString text = Format("Profile User Id -> {0}\nCloud User Id -> {1}\n", profile.GetUserId(),
                              ICloudSave::GetInstance().GetAccountName());
    text += Format("Profile Slot Current -> {0}\nProfile Slot Clear Counter -> {1}\nSave Num Version -> {2}\n",
                   profile.GetSlot(), profile.GetClearCounter(), profile.GetSaveVersion())
                .View();
    text += Format("Last Cloud Error Code -> {0}\n", ICloudSave::GetInstance().GetLastError()).View();
    text +=
        Format("Total Time Played -> {0}\nGame Version -> {1}\nCheckpoint -> {2}\n",
               FormatDuration(int64_t(profile.GetTotalTimePlayed())), GetDeviceFact(DeviceProperties::PACKAGE_VERSION),
               checkpoint ? checkpoint->GetId() : AsciiString("NONE"))
            .View();
    text += Format("Gold -> {0}\nXP Level -> {1}\nPrestige Level -> {2}\nIs Appclip -> {3}\n",
                   profile.wallet.Get(Currency::Coins), profile.experience.GetLevel(), profile.story.GetPrestige(),
                   IsAppClip() ? "Yes" : "No")
                .View();
    return text;
}

AsciiString DescribeContent()
{
    const InstalledContent& content = InstalledContent::Get();
    return Format("{0} {1}", content.GetBundle().ToString(), content.GetPatch().ToString());
}

void Write(const char* subject, const AsciiString& body)
{
    const std::string address(GetSettingDefault("support_address"));
    OpenMailLink(address.c_str(), subject, std::string(body.View()).c_str());
}
}

void WriteSupportMail()
{
    GetProfile()->SendToSupport();
    Write("Support Quillmere", Format("{0}{1}{2}{3}App and Patch Id -> {4}\n", Head, DescribeGame(), DescribeSystem(),
                                      DescribeSeason(), DescribeContent()));
}

void WriteShortSupportMail()
{
    Write("Support for product ", Format("{0}User Id: {1}\nversion: {2}\nGuids: {3}\n", Head, GetProfile()->GetUserId(),
                                         GetDeviceFact(DeviceProperties::PACKAGE_VERSION), DescribeContent()));
}
}
