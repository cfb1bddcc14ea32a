#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/shop/ShopRequest.h"
#include "game/services/StorePurchases.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
// The player hasn't enough of something; the shop has.
class ShopDirectPopup final : public ScreenBase
{
public:
    ShopDirectPopup() : ScreenBase(PopupShopDirect) {}

private:
    void OnEnterRunning() override;
    void OnEvent(const ScreenEvent& event) override;

    bool isSold = true; // gems aren't where there is no store, but missions give some
};

const RegisterScreen<ShopDirectPopup> registration(PopupShopDirect);

struct Missing
{
    ShopCategory category;
    const char* name;
    const char* icon;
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
    const auto* kind =
        std::find_if(std::begin(Kinds), std::end(Kinds),
                     [](const Missing& candidate) { return candidate.category == ShopRequest::GetInstance().missing; });
    AsciiString name;
    if (kind != std::end(Kinds))
    {
        name = GetGameText(kind->name);
        SetTexture("icon", kind->icon, "art/textures/velloui/atlas_reward.atlas");
    }
    isSold = ShopRequest::GetInstance().missing != ShopCategory::Gems || StorePurchases::IsOpen();
    const bool haveMissions = GetProfile()->sections.IsUnlocked(GameSection::Missions);
    SetText("text_go", isSold ? "SHOP_GO" : haveMissions ? "MENU_MISSIONS" : "OK_BTN");
    SetTextByKey("text_title", "SHOP_NO_ENOUGH_CURRENCY", name);
    const int price = std::exchange(ShopRequest::GetInstance().price, 0);
    const int purse = kind != std::end(Kinds) ? kind->read(*GetProfile()) : 0;
    if (price > purse)
        SetTextByKey("text_desc", "SHOP_MISSING_AMOUNT", price, purse, price - purse);
    else if (isSold)
        SetTextByKey("text_desc", "SHOP_NO_ENOUGH_CURRENCY_DESC", name);
}

// Another screen may have said already what the shop is to show.
void ShopDirectPopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("go_pressed"))
        return;
    if (!isSold && !GetProfile()->sections.IsUnlocked(GameSection::Missions))
        return Close();
    if (!isSold)
        return GameScreenManager::GetInstance().GoTo(CanvasMission);
    ShopRequest& request = ShopRequest::GetInstance();
    if (!request.section)
        request.section = request.missing;
    request.source = ShopRequest::Source::Popup;
    GameScreenManager::GetInstance().GoTo(CanvasShop);
}
}
}
