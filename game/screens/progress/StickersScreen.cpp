/*
 * Shows the released pages of all albums as tabs, with the stickers of one page and the details of
 * the chosen one, and sells stickers for stickies. `shown` and `slot` hold the selection, and
 * nearly everything on the screen is derived from them and the profile. Refresh redraws the tabs
 * and the page, and it runs whenever the stickies in the profile differ from the number drawn
 * last. Choosing a page or a slot redraws only the page and the details. ListPages has to run
 * before the first Refresh, because the tabs are indices into its list.
 */
#include "engine/ui/components/ComponentVisual.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefSticker.h"
#include "game/defs/DefTag.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/skeleton/BundleFigure.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Tavrel
{
namespace
{
// The sticker albums, page by page. Next to the page is the selected sticker, with its task and its price.
class StickersScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Refresh(); }
    void OnEvent(const ScreenEvent& event) override;

    // Both point into the definitions, which own them.
    struct Page
    {
        const DefAlbum* album = nullptr;
        const DefAlbumPage* page = nullptr;
    };

    // Null if there are no pages, so the callers check it before they draw.
    const DefAlbumPage* GetPage() const { return shown < pages.size() ? pages[shown].page : nullptr; }
    const DefAlbumPage::Slot* GetChosenSlot() const;
    const DefSticker* GetChosen() const;

    void ListPages();
    void Refresh();
    void ShowPage();
    void LoadFigures();
    void PlaceSlot(const Element& element, const DefAlbumPage& page, size_t index);
    void ShowSlot(size_t slot);
    void ShowChosen();
    void ShowTask(const DefSticker& sticker);

    void ChoosePage(int chosen);
    void ChooseSlot(int chosen);
    void Buy();
    void GiveAlbumReward();

    std::vector<Page> pages; // of all albums; each has a tab
    std::vector<Element> tabs;
    size_t shown = 0;
    size_t slot = 0;
    int shownStickies = -1;
    // Replaced as a whole each time the page is shown.
    std::vector<Bundle::AssetUse> figures; // of the stickers on this page
};

const RegisterScreen<StickersScreen> registration(CanvasStickers);

// The layout has one element for each, from slot_1 to slot_10, so slots of a page beyond the tenth
// wouldn't appear.
constexpr size_t SlotsOnPage = 10;

AsciiString GetNameKey(const DefSticker& sticker)
{
    std::string key = "STICKER_" + std::string(sticker.GetId().View());
    // Turns only a to z into capitals, which are 32 lower in ASCII, and leaves digits and
    // underscores alone: "cat_2" gives "STICKER_CAT_2".
    std::transform(key.begin(), key.end(), key.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
    return AsciiString(key);
}

int GetPrice(const DefSticker& sticker) { return GetMetaTables()->GetStickerPrice(sticker.priceTier); }

void StickersScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    ListPages();
    // No balance equals -1, so the update right below draws everything at once. The page and slot
    // from the last visit stay chosen.
    shownStickies = -1;
    OnUpdateRunning(0, 0);
    GiveAlbumReward(); // if the album was completed on several devices
}

void StickersScreen::OnUpdateRunning(float, float)
{
    if (GetProfile()->materials.GetStickies() != shownStickies)
        Refresh();
}

// Pages that aren't released come with later content.
void StickersScreen::ListPages()
{
    pages.clear();
    for (const DefAlbum& album : GetDefs<DefAlbum>())
        for (const DefAlbumPage& page : album.pages)
            if (page.isReleased)
                pages.push_back({&album, &page});
}

void StickersScreen::Refresh()
{
    // Noted before drawing, so that the next update doesn't see a difference and draw it all
    // again.
    shownStickies = GetProfile()->materials.GetStickies();
    // A tab is open or locked by its album, so all pages of one album open together. The labels
    // count from 1.
    tabs = ShowTabs(
        layout["swipie_albums"], int(pages.size()), int(shown),
        [this](int i) { return GetProfile()->album.IsAvailable(*pages[size_t(i)].album); },
        [](int i) { return Format("{0}", i + 1); });
    ShowPage();
    ShowChosen();
}

const DefAlbumPage::Slot* StickersScreen::GetChosenSlot() const
{
    const DefAlbumPage* page = GetPage();
    // ChooseSlot accepts every index up to 9, but a page may have fewer slots: with 6 of them,
    // index 8 gives null.
    return page && slot < page->slots.size() ? &page->slots[slot] : nullptr;
}

const DefSticker* StickersScreen::GetChosen() const
{
    const DefAlbumPage::Slot* chosen = GetChosenSlot();
    // Also null for a slot that has no sticker, so each caller has to check.
    return chosen ? chosen->sticker.Get() : nullptr;
}

// The page

void StickersScreen::ShowPage()
{
    const DefAlbumPage* page = GetPage();
    if (!page)
        return;
    const AlbumCount count = GetProfile()->album.Count(*page);
    layout["page_name"].SetTextByKey(pages[shown].album->name);
    layout["page_value"].SetText(Format("{0}/{1}", count.unlocked, count.total));
    // The next reward depends on the whole collection in the profile and not on this page.
    const DefHeroSkin* reward = GetProfile()->album.GetNextReward();
    layout["album_reward"].SetPicture(reward ? reward->icon : Picture());
    // Has to come before the slots and the chosen sticker are drawn, as they use these figures.
    LoadFigures();
    for (size_t i = 0; i < SlotsOnPage; ++i)
        ShowSlot(i);
}

// Otherwise the stickers would appear one by one, and the chosen one after its name.
void StickersScreen::LoadFigures()
{
    std::vector<BundleFigure::Names> names;
    // Collects only what will be drawn: the unlocked stickers of the page, and the chosen one,
    // which ShowChosen shows even if it is locked.
    for (const DefAlbumPage::Slot& place : GetPage()->slots)
        if (const DefSticker* sticker = place.sticker.Get();
            sticker && sticker->sprite && (sticker == GetChosen() || GetProfile()->album.stickers.IsUnlocked(sticker)))
            names.push_back({sticker->sprite->filename, sticker->sprite->filenameSkel, sticker->skin});
    // The old list is let go only after the new one is loaded.
    figures = BundleFigure::LoadNow(names);
}

// The page's template says where its slots are, and each slot where its own things are, from its middle.
void StickersScreen::PlaceSlot(const Element& element, const DefAlbumPage& page, size_t index)
{
    // ShowSlot has already checked that the index is within the page.
    const DefAlbumPage::Slot& place = page.slots[index];
    const Vector2 middle = place.buttonSize * 0.5f;
    element.SetWidth(place.buttonSize.x);
    element.SetProperty("height", place.buttonSize.y);
    // The template gives the middle of the slot, but an element is placed by its corner. A slot of
    // 100 by 80 with its middle at (300, 200) goes to (250, 160).
    element.SetPosition(page.GetSlotPosition(index) - middle);
    const auto placeMiddle = [&](const char* part, Vector2 offset, float scale)
    {
        element[part].Change(
            [place = middle + offset, scale](Component& found)
            {
                // The cast isn't checked at run time, so the three parts named below have to be
                // visual components in the layout.
                auto& visual = static_cast<ComponentVisual&>(found);
                // Half the scaled size is taken off to get from the middle to the corner. A
                // picture of 200 by 100 at scale 0.5 with its middle at (50, 40) starts at (0,
                // 15).
                const Vector2 corner = place - Vector2{visual.width, visual.height} * (scale / 2);
                visual.position = Vector3{corner.x, corner.y, 0};
                visual.scale = Vector3{scale, scale, 1};
            });
    };
    placeMiddle("sticker", {}, place.scale);
    placeMiddle("sticker_number", place.numberPosition, 1);
    placeMiddle("price", place.pricePosition, 1);
}

void StickersScreen::ShowSlot(size_t index)
{
    const DefAlbumPage& page = *GetPage();
    const Element element = layout[Format("slot_{0}", index + 1)];
    // A slot beyond those of the page, or without a sticker, is hidden and needs nothing else.
    const DefSticker* sticker = index < page.slots.size() ? page.slots[index].sticker.Get() : nullptr;
    element.FireTrigger(sticker ? "set_shown" : "set_hidden");
    if (!sticker)
        return;
    PlaceSlot(element, page, index);
    const PlayerProfile& profile = *GetProfile();
    const int price = GetPrice(*sticker);
    // Comes back with the press on the slot and goes to ChooseSlot. It counts from 0, unlike the
    // number the player sees.
    element.SetUserData(Format("{0}", index));
    element["sticker_number"].SetText(Format("{0}", index + 1));
    element["price_value"].SetText(Format("{0}", price));
    element.FireTrigger(index == slot ? "set_chosen" : "set_not_chosen");
    // Comes before the check of the condition, since a sticker that was a present may be owned
    // without its task being done.
    if (profile.album.stickers.IsUnlocked(sticker))
    {
        if (const DefSprite* sprite = sticker->sprite.Get())
            element["sticker"].SetSkeleton(sprite->filename, sprite->filenameSkel);
        element["sticker"].SetSkeletonSkin(sticker->skin);
        element["sticker"].SetProperty("loop", true);
        element["sticker"].SetSkeletonAnimation("idle");
        return element.FireTrigger("set_owned");
    }
    if (!profile.album.IsUnlockConditionMet(sticker))
        return element.FireTrigger("set_locked");
    // Here the condition is met, so only the price is left to decide.
    element.FireTrigger(profile.materials.GetStickies() >= price ? "set_for_sale" : "set_too_dear");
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
        layout["sticker_spine"].SetSkeleton(sprite->filename, sprite->filenameSkel);
    layout["sticker_spine"].SetSkeletonSkin(sticker->skin);
    layout["sticker_spine"].SetSkeletonAnimation("idle");
    layout.FireTrigger(sticker->GetEffectName());
    // An owned sticker is always known, even if its own condition isn't met.
    layout.FireTrigger(isOwned || isOpen ? "set_known" : "set_unknown");
    layout["sticker_name"].SetText(isOwned || isOpen ? GetGameText(GetNameKey(*sticker)) : AsciiString("?"));
    layout["sticker_number_value"].SetTextByKey("STICKERS_NUMBER", slot + 1);
    layout["buy_cost_value"].SetText(Format("{0}", GetPrice(*sticker)));
    ShowTask(*sticker);
    // The button is disabled both when the task is open and when stickies are missing. A press on
    // it then brings a message only in the second case, see OnEvent.
    layout.FireTrigger(isOwned                                                           ? "buy_done"
                       : isOpen && profile.materials.GetStickies() >= GetPrice(*sticker) ? "buy_enable"
                                                                                         : "buy_disable");
}

// What the player has to do before he can buy it
void StickersScreen::ShowTask(const DefSticker& sticker)
{
    const PlayerProfile& profile = *GetProfile();
    const int defeated = profile.album.GetEnemyKills(sticker.unlock.enemyTag.Get());
    const StickerChallenge task = sticker.unlock.GetChallenge(defeated);
    const bool isOwned = profile.album.stickers.IsUnlocked(&sticker); // presents need no task
    const bool isDone = isOwned || profile.album.IsUnlockConditionMet(&sticker);
    // Other tasks have no count to show, so their bar stays empty until they are done. The check
    // of the amount also keeps the division below from dividing by 0.
    const bool isCounted = sticker.unlock.type == StickerUnlock::Type::EnemiesDefeated && sticker.unlock.amount > 0;
    if (isDone || task.message.empty())
        layout["sticker_desc"].SetTextByKey(isOwned ? "STICKERS_OWNED" : "STICKERS_FREE");
    else
        layout["sticker_desc"].SetTextByKey(AsciiString(task.message), GetGameText(task.name), task.amount);
    // The bar has two meanings. While the task is open, 30 enemies of 50 give 0.6. Once it is
    // done, the bar shows the savings instead: 40 stickies at a price of 100 give 0.4.
    const float done = isOwned     ? 1
                       : isDone    ? float(profile.materials.GetStickies()) / float(GetPrice(sticker))
                       : isCounted ? float(defeated) / float(sticker.unlock.amount)
                                   : 0;
    // The animation serves as a scale from 0 to 1, so a player with more stickies than he needs
    // stays at the full bar.
    layout["bar_fill"].SetAnimationTime("bar_fill", std::min(1.0f, done));
}

// What the player does

void StickersScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("album_pressed"))
        ChoosePage(event.inheritedUserData.ToInt());
    else if (event.Is("sticker_pressed"))
        ChooseSlot(event.inheritedUserData.ToInt());
    else if (event.Is("buy_pressed"))
        Buy();
    else if (event.Is("buy_pressed_locked") && GetChosen() && GetProfile()->album.IsUnlockConditionMet(GetChosen()))
        Screens().ShowMessage(GetGameText("STICKERS_MESSAGE"));
}

void StickersScreen::ChoosePage(int chosen)
{
    // A negative index becomes a huge number in the cast, so this one check covers both ends.
    if (size_t(chosen) >= pages.size())
        return;
    if (!GetProfile()->album.IsAvailable(*pages[size_t(chosen)].album))
        return Screens().ShowMessage(GetGameText("LOCKED"));
    // ChangeTab gets the old page and the new one, while `shown` already takes the new value.
    ChangeTab(tabs, std::exchange(shown, size_t(chosen)), size_t(chosen));
    slot = 0;
    ShowPage();
    ShowChosen();
    layout.FireTrigger("play_page_in");
}

void StickersScreen::ChooseSlot(int chosen)
{
    // An index out of range goes to the nearest slot instead of being refused.
    slot = size_t(std::clamp(chosen, 0, int(SlotsOnPage) - 1));
    // The whole page is drawn again, because the mark moves from one slot to another and
    // LoadFigures has to load the figure of the newly chosen sticker.
    ShowPage();
    ShowChosen();
}

void StickersScreen::Buy()
{
    PlayerProfile& profile = *GetProfile();
    const DefSticker* chosen = GetChosen();
    // Everything is checked again here, so that a press can't buy a sticker twice or take more
    // stickies than there are.
    if (!chosen || profile.album.stickers.IsUnlocked(chosen) || !profile.album.IsUnlockConditionMet(chosen) ||
        profile.materials.GetStickies() < GetPrice(*chosen))
        return;
    profile.materials.SpendStickies(GetPrice(*chosen));
    profile.album.stickers.Set(chosen, true);
    // Requested after both changes, so that the payment and the sticker are saved together.
    profile.RequestSave();
    GameSoundManager::GetInstance()->PlaySound("uiRewardGetMarble");
    // Has to come before the animation below: ShowSlot puts every owned sticker into its idle
    // loop. It also notes the new balance, or the next update would draw the page again and cut
    // the animation short.
    Refresh();
    const Element sticker = layout[Format("slot_{0}", slot + 1)]["sticker"];
    sticker.SetProperty("loop", false); // it lands once
    sticker.SetSkeletonAnimation("stick");
    GiveAlbumReward();
}

// Called on entering and after each purchase. Without a due reward it does nothing.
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
