/*
 * Lets the player set his age on a slider, then stores it together with his consent or leaves both
 * alone. On entering, the stored age sets the slider, and each move of it updates the number and
 * the avatar through ShowAge. Accepting, postponing and going back all end in GoOn, which opens
 * the main menu. Only accepting writes anything.
 */
#include "game/profile/AgeGate.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/services/AnalyticsRecorder.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel
{
namespace
{
// Before the first menu, asks for the player's age and whether the game may collect statistics. If he skips it, he is
// asked again at the next start.
class ConsentScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    void OnBack() override { GoOn(); }

private:
    void OnEnterRunning() override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowAge();
    void ReadPolicy();
    void GoOn() { Screens().GoTo(CanvasMain); }

    int age = 0;
    bool isAgeChosen = false;
};

const RegisterScreen<ConsentScreen> registration(CanvasConsent);

constexpr int OldestAge = 100;
constexpr int FirstAge = 12; // the slider starts here

// The avatar next to the age
struct AgeLook
{
    // The last age with this look. The entries have to rise by age, since the first match wins.
    int until;
    const char* texture;
    const char* atlas;
};
constexpr AgeLook AgeLooks[] = {{3, "consent_egg.tex", "art/textures/velloui/atlas_scenes.atlas"},
                                {59, "head_telmo.tex", "art/textures/velloui/atlas_icons.atlas"},
                                {OldestAge, "head_osric.tex", "art/textures/velloui/atlas_icons.atlas"}};

void ConsentScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    const int told = ReadAgeGate();
    // An age above 100 is cut to the slider's range. 0 or less counts as unknown and gives 12,
    // which puts the slider at 0.12.
    age = told > 0 ? std::min(told, OldestAge) : FirstAge;
    layout["slider_age"].SetProperty("sliderPosOne", float(age) / float(OldestAge));
    layout["slider_age"].SubscribeSlider();
    ShowAge();
}

void ConsentScreen::ShowAge()
{
    // The search leaves out the last entry, which is thus the result if nothing else matches: 3
    // takes the first look, 4 to 59 the second, 60 and above the last.
    const AgeLook& look = *std::find_if(std::begin(AgeLooks), std::end(AgeLooks) - 1,
                                        [this](const AgeLook& each) { return age <= each.until; });
    layout["age_value"].SetText(Format("{0}", age));
    layout["avatar_icon"].SetTexture(look.texture, look.atlas);
}

void ConsentScreen::OnEvent(const ScreenEvent& event)
{
    if (event.kind == ScreenEvent::Kind::SliderMoved)
    {
        // Only the first move is reported, however long the player drags.
        if (!std::exchange(isAgeChosen, true))
            GetAnalytics().SendNamedEvent("gdpr_privacy_age_slide");
        // The slider gives a part of 100 years, rounded to whole ones: 0.296 becomes 30.
        age = int(std::lround(event.value * float(OldestAge)));
        ShowAge();
    }
    else if (event.Is("accept_pressed"))
    {
        WriteAgeGate(age);
        SetExpressConsent();
        GoOn();
    }
    else if (event.Is("later_pressed"))
        GoOn();
    else if (event.Is("policy_pressed"))
        ReadPolicy();
}

void ConsentScreen::ReadPolicy()
{
    InfoPopup::Ask({.title = GetGameText("CONSENT_TITLE"),
                    .message = GetGameText("CONSENT_ALL"),
                    .button1 = {GetGameText("OK_BTN")}});
}
}
}
