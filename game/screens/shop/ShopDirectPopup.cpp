/*
 * Tells the player which currency is missing and how much of it, and leads on to where more can be
 * had. The request supplies the category and the price; the Kinds table supplies name, icon and
 * current amount. ShowMissing fills in the texts on entry and whenever the energy countdown
 * changes, and sets isSold, which OnEvent then uses to choose between shop, missions and just
 * closing.
 */
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/services/StorePurchases.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
// The player has too little of something. Offers to go to the shop.
class ShopDirectPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;
    void ShowMissing();

    // The countdown on display, kept to notice when it changes
    int64_t secondsUntilEnergy = 0;
    bool isSold = true; // without a store there are no gems, so the popup suggests missions
};

const RegisterScreen<ShopDirectPopup> registration(PopupShopDirect);

struct Missing
{
    ShopCategory category;
    const char* name;
    const char* icon;
    // A plain function pointer is enough, since the lambdas capture nothing, and it lets the table
    // be constexpr.
    int (*read)(const PlayerProfile& profile);
};
constexpr Missing Kinds[] = {
    {ShopCategory::Gold, "COINS", "icon_coin_big.tex",
     [](const PlayerProfile& profile) { return profile.wallet.Get(Currency::Coins); }},
    {ShopCategory::Gems, "HARD_CURRENCY", "icon_gems_big.tex",
     [](const PlayerProfile& profile) { return profile.wallet.Get(Currency::HC); }},
    {ShopCategory::Gacha, "GACHA_TOKENS", "icon_gacha_token_big.tex",
     [](const PlayerProfile& profile) { return profile.research.GetTokens(); }},
    {ShopCategory::Energy, "ENERGY", "icon_energy.tex",
     [](const PlayerProfile& profile) { return profile.energy.Get(); }},
};

void ShopDirectPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    // Must come before ShowMissing, which prints this value.
    secondsUntilEnergy = GetProfile()->energy.SecondsUntilNext();
    ShowMissing();
}

// Energy comes back while the player reads, and may soon be enough.
void ShopDirectPopup::OnUpdateRunning(float, float)
{
    const auto [missing, price] = GetRequest<ShopDirectRequest>();
    const Energy& energy = GetProfile()->energy;
    // Having exactly the price is enough: at a price of 5, the popup closes when energy goes from
    // 4 to 5. A request without a price is left open, as any amount would satisfy it.
    if (missing == ShopCategory::Energy && price > 0 && energy.Get() >= price)
        return Close();
    // The exchange stores the new value and returns the old one, so the texts are rebuilt only
    // when the countdown has moved, not in every frame.
    if (const int64_t seconds = energy.SecondsUntilNext(); std::exchange(secondsUntilEnergy, seconds) != seconds)
        ShowMissing();
}

void ShopDirectPopup::ShowMissing()
{
    const auto [missing, price] = GetRequest<ShopDirectRequest>();
    const auto* kind = std::find_if(std::begin(Kinds), std::end(Kinds),
                                    [wanted = missing](const Missing& each) { return each.category == wanted; });
    AsciiString name;
    // A category that isn't in the table keeps an empty name and the icon of the layout, and its
    // purse counts as 0 below.
    if (kind != std::end(Kinds))
    {
        name = GetGameText(kind->name);
        layout["icon"].SetTexture(kind->icon, "art/textures/velloui/atlas_reward.atlas");
    }
    // Only gems depend on the store; everything else can be bought in the shop without it.
    isSold = missing != ShopCategory::Gems || StorePurchases::IsOpen();
    const bool haveMissions = GetProfile()->sections.IsUnlocked(GameSection::Missions);
    layout["text_go"].SetText(isSold ? "SHOP_GO" : haveMissions ? "MENU_MISSIONS" : "OK_BTN");
    layout["text_title"].SetTextByKey("SHOP_NO_ENOUGH_CURRENCY", name);
    // At a price of 1,200 and a purse of 450, the text names 1,200 and the missing 750.
    const int purse = kind != std::end(Kinds) ? kind->read(*GetProfile()) : 0;
    layout["text_desc"].SetTextByKey("SHOP_NO_ENOUGH_CURRENCY_DESC", name, FormatThousands(price),
                                     FormatThousands(price - purse));
    // Full energy has no countdown, so the line is emptied.
    if (missing == ShopCategory::Energy && !GetProfile()->energy.IsFull())
        layout["text_free"].SetTextByKey("SHOP_FREE_ENERGY", FormatDuration(secondsUntilEnergy));
    else
        layout["text_free"].SetText({});
}

void ShopDirectPopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("go_pressed"))
        return;
    // Matches the label on the button: with neither a store nor missions it says OK, and there is
    // nowhere to go.
    if (!isSold && !GetProfile()->sections.IsUnlocked(GameSection::Missions))
        return Close();
    if (!isSold)
        return Screens().GoTo(CanvasMission);
    Screens().GoTo(CanvasShop, ShopRequest{ShopRequest::Source::Popup, GetRequest<ShopDirectRequest>().missing});
}
}
}
