#include "game/screens/base/GameScreenManager.h"
#include "game/screens/shop/ShopRequest.h"

#include <algorithm>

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
};

const RegisterScreen<ShopDirectPopup> registration(PopupShopDirect);

struct Missing
{
    ShopCategory category;
    const char* name;
    const char* icon;
};
constexpr Missing Kinds[] = {
    {ShopCategory::Gold, "COINS", "icon_coin_big.tex"},
    {ShopCategory::Gems, "HARD_CURRENCY", "icon_gems_big.tex"},
    {ShopCategory::Gacha, "GACHA_TOKENS", "icon_gacha_token_big.tex"},
    {ShopCategory::Energy, "ENERGY", "icon_energy.tex"},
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
    SetTextByKey("text_title", "SHOP_NO_ENOUGH_CURRENCY", name);
    SetTextByKey("text_desc", "SHOP_NO_ENOUGH_CURRENCY_DESC", name);
}

// Another screen may have said already what the shop is to show.
void ShopDirectPopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("go_pressed"))
        return;
    ShopRequest& request = ShopRequest::GetInstance();
    if (!request.section)
        request.section = request.missing;
    request.source = ShopRequest::Source::Popup;
    GameScreenManager::GetInstance().GoTo(CanvasShop);
}
}
}
