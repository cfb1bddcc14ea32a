#include "game/defs/DefCollection.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefSticker.h"
#include "game/defs/DefTag.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The albums page by page. Beside the page stands the sticker that the player has chosen: what must be done for it and
// what it costs.
class StickersScreen final : public ScreenBase
{
public:
    StickersScreen() : ScreenBase(CanvasStickers) {}
    void OnBack() override {} // the bar on top leads back
    AsciiString GetTitleKey() const override { return "SCREEN_TITLE_STICKERS"; }

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Refresh(); }
    void OnEvent(const ScreenEvent& event) override;

    const DefAlbumPage* GetPage() const;
    const DefAlbumPage::Slot* GetChosenSlot() const;
    const DefSticker* GetChosen() const;

    void Refresh();
    void ShowTabs();
    void ShowPage();
    void ShowSlot(size_t slot);
    void ShowChosen();
    void ShowTask(const DefSticker& sticker);

    void ChooseAlbum(int chosen);
    void ChooseSlot(int chosen);
    void Buy();
    void GiveAlbumReward();

    int album = 0;
    size_t slot = 0;
    int shownStickies = -1;
};

const RegisterScreen<StickersScreen> registration(CanvasStickers);

constexpr size_t SlotsOnPage = 10;

GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }

AsciiString GetNameKey(const DefSticker& sticker)
{
    std::string key = "STICKER_" + std::string(sticker.GetId().View());
    std::transform(key.begin(), key.end(), key.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
    return AsciiString(key);
}

int GetPrice(const DefSticker& sticker) { return GetMetaTables()->GetStickerPrice(sticker.priceTier); }

void StickersScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    shownStickies = -1;
    OnUpdateRunning(0, 0);
}

void StickersScreen::OnUpdateRunning(float, float)
{
    if (GetProfile()->materials.GetStickies() != shownStickies)
        Refresh();
}

void StickersScreen::Refresh()
{
    shownStickies = GetProfile()->materials.GetStickies();
    ShowTabs();
    ShowPage();
    ShowChosen();
}

// An album shows its first page that has come out; others come with later versions of the content.
const DefAlbumPage* StickersScreen::GetPage() const
{
    if (const DefAlbum* shown = GetDefs<DefAlbum>().GetNearest(album))
        for (const DefAlbumPage& page : shown->pages)
            if (page.isReleased)
                return &page;
    return nullptr;
}

const DefAlbumPage::Slot* StickersScreen::GetChosenSlot() const
{
    const DefAlbumPage* page = GetPage();
    return page && slot < page->slots.size() ? &page->slots[slot] : nullptr;
}

const DefSticker* StickersScreen::GetChosen() const
{
    const DefAlbumPage::Slot* chosen = GetChosenSlot();
    return chosen ? chosen->sticker.Get() : nullptr;
}

// The page

void StickersScreen::ShowTabs()
{
    ClearPages("swipie_albums");
    const auto& albums = GetDefs<DefAlbum>();
    for (int i = 0; i < int(albums.GetCount()); ++i)
    {
        const AsciiString tab = AddPage("swipie_albums");
        const bool isOpen = GetProfile()->album.IsAvailable(albums[size_t(i)]);
        SetUserData(tab, Format("{0}", i));
        SetText(JoinElementPath(tab, "album_number"), Format("{0}", i + 1));
        FireTrigger(JoinElementPath(tab, !isOpen      ? "set_album_locked"
                                         : i == album ? "set_album_open"
                                                      : "set_album_closed"));
    }
}

void StickersScreen::ShowPage()
{
    const DefAlbum* shown = GetDefs<DefAlbum>().GetNearest(album);
    const DefAlbumPage* page = GetPage();
    if (!shown || !page)
        return;
    const AlbumCount count = GetProfile()->album.Count(*page);
    SetTextByKey("page_name", shown->name);
    SetText("page_value", Format("{0}/{1}", count.unlocked, count.total));
    for (size_t i = 0; i < SlotsOnPage; ++i)
        ShowSlot(i);
}

void StickersScreen::ShowSlot(size_t index)
{
    const DefAlbumPage& page = *GetPage();
    const AsciiString element = Format("slot_{0}", index + 1);
    const auto in = [&element](const char* name) { return JoinElementPath(element, name); };
    const DefSticker* sticker = index < page.slots.size() ? page.slots[index].sticker.Get() : nullptr;
    FireTrigger(in(sticker ? "set_shown" : "set_hidden"));
    if (!sticker)
        return;
    const PlayerProfile& profile = *GetProfile();
    const int price = GetPrice(*sticker);
    SetUserData(element, Format("{0}", index));
    SetText(in("sticker_number"), Format("{0}", index + 1));
    SetText(in("price_value"), Format("{0}", price));
    FireTrigger(in(index == slot ? "set_chosen" : "set_not_chosen"));
    if (profile.album.stickers.IsUnlocked(sticker))
    {
        if (const DefSprite* sprite = sticker->sprite.Get())
            SetSkeleton(in("sticker"), sprite->filename, sprite->filenameSkel);
        SetSkeletonSkin(in("sticker"), sticker->skin);
        SetSkeletonAnimation(in("sticker"), "idle");
        return FireTrigger(in("set_owned"));
    }
    if (!profile.album.IsUnlockConditionMet(sticker))
        return FireTrigger(in("set_locked"));
    FireTrigger(in("set_payable"));
    FireTrigger(in(profile.materials.GetStickies() >= price ? "set_for_sale" : "set_too_dear"));
}

// The chosen sticker

void StickersScreen::ShowChosen()
{
    const DefSticker* sticker = GetChosen();
    if (!sticker)
        return;
    const PlayerProfile& profile = *GetProfile();
    const bool isOwned = profile.album.stickers.IsUnlocked(sticker);
    const bool isOpen = profile.album.IsUnlockConditionMet(sticker);
    if (const DefSprite* sprite = sticker->sprite.Get())
        SetSkeleton("sticker_spine", sprite->filename, sprite->filenameSkel);
    SetSkeletonSkin("sticker_spine", sticker->skin);
    SetSkeletonAnimation("sticker_spine", "idle");
    FireTrigger(sticker->GetEffectName());
    FireTrigger(isOwned || isOpen ? "set_known" : "set_unknown");
    SetText("sticker_name", isOwned || isOpen ? GetGameText(GetNameKey(*sticker)) : AsciiString("?"));
    SetTextByKey("sticker_number_value", "STICKERS_NUMBER", slot + 1);
    SetText("buy_cost_value", Format("{0}", GetPrice(*sticker)));
    ShowTask(*sticker);
    FireTrigger(isOwned                                                           ? "buy_done"
                : isOpen && profile.materials.GetStickies() >= GetPrice(*sticker) ? "buy_enable"
                                                                                  : "buy_disable");
}

// What the player must do before he can buy it
void StickersScreen::ShowTask(const DefSticker& sticker)
{
    const PlayerProfile& profile = *GetProfile();
    const int defeated = profile.album.GetEnemyKills(sticker.unlock.enemyTag.Get());
    const StickerChallenge task = sticker.unlock.GetChallenge(defeated);
    const bool isDone = profile.album.IsUnlockConditionMet(&sticker);
    const bool isCounted = sticker.unlock.type == StickerUnlock::Type::EnemiesDefeated && sticker.unlock.amount > 0;
    if (isDone || task.message.empty())
        SetTextByKey("sticker_desc", "STICKERS_FREE");
    else
        SetTextByKey("sticker_desc", AsciiString(task.message), GetGameText(task.name), task.amount);
    SetAnimationTime("bar_fill", "bar_fill",
                     isDone      ? 1
                     : isCounted ? std::min(float(defeated) / float(sticker.unlock.amount), 1.0f)
                                 : 0);
}

// What the player does

void StickersScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("album_pressed"))
        ChooseAlbum(event.inheritedUserData.ToInt());
    else if (event.Is("sticker_pressed"))
        ChooseSlot(event.inheritedUserData.ToInt());
    else if (event.Is("buy_pressed"))
        Buy();
    else if (event.Is("buy_pressed_locked") && GetChosen() && GetProfile()->album.IsUnlockConditionMet(GetChosen()))
        Screens().ShowMessage(GetGameText("STICKERS_MESSAGE"));
}

void StickersScreen::ChooseAlbum(int chosen)
{
    const auto& albums = GetDefs<DefAlbum>();
    if (size_t(chosen) >= albums.GetCount())
        return;
    if (!GetProfile()->album.IsAvailable(albums[size_t(chosen)]))
        return Screens().ShowMessage(GetGameText("LOCKED"));
    album = chosen;
    slot = 0;
    Refresh();
}

void StickersScreen::ChooseSlot(int chosen)
{
    slot = size_t(std::clamp(chosen, 0, int(SlotsOnPage) - 1));
    ShowPage();
    ShowChosen();
}

void StickersScreen::Buy()
{
    PlayerProfile& profile = *GetProfile();
    const DefSticker* sticker = GetChosen();
    if (!sticker || profile.album.stickers.IsUnlocked(sticker) || !profile.album.IsUnlockConditionMet(sticker) ||
        profile.materials.GetStickies() < GetPrice(*sticker))
        return;
    profile.materials.SpendStickies(GetPrice(*sticker));
    profile.album.stickers.Set(sticker, true);
    profile.RequestSave();
    GameSoundManager::GetInstance()->PlaySound("uiRewardGetMarble");
    Refresh();
    SetSkeletonAnimation(JoinElementPath(Format("slot_{0}", slot + 1), "sticker"), "stick");
    GiveAlbumReward();
}

void StickersScreen::GiveAlbumReward()
{
    if (const DefHeroSkin* skin = GetProfile()->album.GetDueReward())
    {
        const Reward reward{RewardType::SkinHero, skin->GetId(), 1};
        GiveRewards({&reward, 1}, RewardSource::Event);
    }
}
}
}
