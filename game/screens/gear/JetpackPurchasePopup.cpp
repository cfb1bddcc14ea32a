/*
 * Offers one jetpack for gems, compares it with the current one, and carries out the purchase or
 * says what stands in its way. GetOffer works out the offer anew from the request and the profile
 * each time, so showing, buying and explaining all judge the present state. Show runs on entry, on
 * a change of language and whenever the number of gems differs from the one last shown. After a
 * purchase, the jetpack screen below is told to animate the change from the old values.
 */
#include "engine/ui/input/InputManager.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/gear/JetpackScreen.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
// Sells the jetpack that was pressed, for gems, to players who have enough kudos and all jetpacks before it.
class JetpackPurchasePopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    struct Offer
    {
        int index = 0;
        const DefJetpack* jetpack = nullptr;
        const JetpackMeta* meta = nullptr;

        // Jetpacks count from 0 and are bought in order: with 3 purchased, indices 0 to 2 are
        // owned and only index 3 can be next.
        bool IsNext() const { return index == GetProfile()->jetpacks.GetNumPurchased(); }
        // Reads meta, so an offer without one must be ruled out first, as Show does.
        bool HasKudos() const { return GetProfile()->jetpacks.GetKudos() >= meta->kudosNeeded; }
        bool CanBuy() const { return IsNext() && GetProfile()->jetpacks.CanBuyNext() && HasKudos(); }
    };
    Offer GetOffer() const;

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Show(); }
    void OnEvent(const ScreenEvent& event) override;
    void Show();
    void ShowStrength(const DefJetpack& jetpack);
    void Buy();
    void ShowWhatIsMissing() const;

    // The amount at the last Show; OnUpdateRunning compares the wallet with it.
    int gemsShown = 0;
};

const RegisterScreen<JetpackPurchasePopup> registration(PopupJetpackPurchase);

JetpackPurchasePopup::Offer JetpackPurchasePopup::GetOffer() const
{
    // A request without a jetpack means the next one to buy.
    const int index = GetRequest<JetpackPurchaseRequest>().jetpack.value_or(GetProfile()->jetpacks.GetNumPurchased());
    const DefJetpack* jetpack = GetDefs<DefJetpack>().GetNearest(index);
    return {index, jetpack, GetMetaTables()->FindJetpack(jetpack)};
}

void JetpackPurchasePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    Show();
}

// The player may have bought gems in the meantime.
void JetpackPurchasePopup::OnUpdateRunning(float, float)
{
    if (GetProfile()->wallet.Get(Currency::HC) != gemsShown)
        Show();
}

void JetpackPurchasePopup::Show()
{
    // Stored before the early return; otherwise an offer without data would bring OnUpdateRunning
    // back here on every update.
    gemsShown = GetProfile()->wallet.Get(Currency::HC);
    const Offer offer = GetOffer();
    if (!offer.jetpack || !offer.meta)
        return;
    layout["jetpack_name"].SetText(GetGameText(offer.jetpack->name));
    layout["jetpack_description"].SetText(GetGameText(offer.jetpack->description));
    ShowStrength(*offer.jetpack);
    layout["jetpack_icon"].SetPicture(offer.jetpack->iconMain);
    layout["jetpack_core_glow"].SetColour(offer.jetpack->colour);
    layout["buy_cost_value"].SetText(FormatThousands(offer.meta->price));
    layout["kudos_needed"].SetTextByKey("JETPACK_KUDOS", FormatShortNumber(offer.meta->kudosNeeded));
    // Jetpacks that need no kudos get a state of their own, so the requirement isn't shown as
    // something the player has reached.
    layout.FireTrigger(offer.meta->kudosNeeded <= 0 ? "kudos_none"
                       : offer.HasKudos()           ? "kudos_reached"
                                                    : "kudos_missing");
    layout.FireTrigger(offer.CanBuy() ? "buy_enable" : "buy_disable");
}

// Compares its stats with those of the current jetpack. A new one can seem hardly better than an old one with all its
// upgrades, so the popup also says how far its own upgrades lead.
void JetpackPurchasePopup::ShowStrength(const DefJetpack& jetpack)
{
    const PlayerProfile& profile = *GetProfile();
    const DefJetpack* own = profile.jetpacks.GetSelected();
    if (!own)
        return;
    // The current jetpack counts with its upgrades and the offered one at level 0, because Buy
    // clears the upgrade levels. These are the numbers before and right after the purchase.
    layout["jetpack_strength"].SetTextByKey("JETPACK_STRENGTH",
                                            FormatThousands(GetShownHealth(*own, profile.jetpacks.GetHealthLevel())),
                                            FormatThousands(GetShownHealth(jetpack, 0)),
                                            FormatThousands(GetShownAttack(*own, profile.jetpacks.GetCannonLevel())),
                                            FormatThousands(GetShownAttack(jetpack, 0)));
    // Levels count from 0, so the last one is one less than their number.
    constexpr int LastLevel = JetpackProgress::LevelsPerJetpack - 1;
    layout["jetpack_upgrades"].SetTextByKey("JETPACK_UPGRADES", FormatThousands(GetShownHealth(jetpack, LastLevel)),
                                            FormatThousands(GetShownAttack(jetpack, LastLevel)));
}

void JetpackPurchasePopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("buy_pressed") && !InputManager::GetInstance().IsHammering())
        Buy();
    else if (event.Is("buy_pressed_locked"))
        ShowWhatIsMissing();
}

// A new jetpack starts with the lowest stats.
void JetpackPurchasePopup::Buy()
{
    // Kept as a copy for the whole purchase. Once the number of purchased jetpacks has gone up, a
    // request without a jetpack would give the one after it.
    const Offer offer = GetOffer();
    // Checked again at the press, since the button shows only what was true at the last Show.
    if (!offer.CanBuy())
        return;
    PlayerProfile& profile = *GetProfile();
    // Read before Select and ClearUpgradeLevels replace them; the animation starts from these
    // values.
    const int former = profile.jetpacks.GetSelectedIndex();
    const int health = profile.jetpacks.GetHealthLevel(), attack = profile.jetpacks.GetCannonLevel();
    profile.wallet.Spend(Currency::HC, offer.meta->price, SpendReason::JetpackPurchase);
    // The index counts from 0, so buying index 3 makes 4 purchased.
    profile.jetpacks.SetNumPurchased(offer.index + 1);
    profile.jetpacks.Select(offer.jetpack);
    profile.jetpacks.ClearUpgradeLevels();
    // Requested after all changes, so that the payment and the jetpack are saved together.
    profile.RequestSave();
    GetAnalytics().SendPurchasedJetpack(offer.index);
    // Without an open jetpack screen, the purchase stands and only the animation is left out.
    if (JetpackScreen* opener = JetpackScreen::GetOpen())
        opener->BeginPurchaseAnimation(former, health, attack);
    Close();
}

void JetpackPurchasePopup::ShowWhatIsMissing() const
{
    GameSoundManager::GetInstance()->PlaySound("uiNeedCurrency");
    const Offer offer = GetOffer();
    // The order is explained first, by naming the jetpack that has to be bought before this one.
    if (const DefJetpack* next = GetDefs<DefJetpack>().GetNearest(GetProfile()->jetpacks.GetNumPurchased());
        next && !offer.IsNext())
        return Screens().ShowMessage(Format(GetGameText("JETPACK_MESSAGE_ORDER"), GetGameText(next->name)));
    // Found by elimination: if the order is right and the kudos suffice, gems must be what is
    // missing. With 5000 kudos needed, a player with 6000 is told about gems and one with 4000
    // about kudos.
    const bool areGems = offer.meta && offer.HasKudos();
    Screens().ShowMessage(GetGameText(areGems ? "JETPACK_MESSAGE_GEMS" : "JETPACK_MESSAGE_KUDOS"));
}
}
}
