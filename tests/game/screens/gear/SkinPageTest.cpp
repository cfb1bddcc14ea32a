/*
 * Tests which skins the hero page lists under its filters and when it lets the player wear the
 * random one. Filters of different kinds narrow the list together, and List() turns it into one
 * string, so that order and content are compared at once.
 */
#include "game/screens/gear/SkinPage.h"

#include "game/profile/parts/Wardrobe.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
class SkinPageTest : public testing::Test
{
protected:
    std::string List() const
    {
        std::string ids;
        for (const DefSkin* skin : page.FindListed())
            ids += (ids.empty() ? "" : " ") + std::string(skin->GetId().View());
        return ids;
    }

    void Unlock(std::initializer_list<const char*> ids) const
    {
        for (const char* id : ids)
            GetProfile()->wardrobe.SetUnlocked(GetDefs<DefHeroSkin>().FindById(id), true);
    }

    TestGame game;
    SkinPage page{SkinPage::Heroes};
};
}

TEST_F(SkinPageTest, ListsWhatPassesItsFilters)
{
    Unlock({"boo"});
    EXPECT_EQ(List(), "telmo wenna robotelmo osric boo toast nightcap woolly chef");
    page.Toggle(SkinRarity::Rare);
    EXPECT_EQ(List(), "wenna boo woolly");
    page.Toggle(DefCharacterSkin::Character::Wenna);
    EXPECT_EQ(List(), "wenna woolly");
    // The two skins left, wenna and woolly, are both locked, so nothing passes all three filters.
    page.Toggle(SkinPage::Locks::Unlocked);
    EXPECT_EQ(List(), "");
    page.Toggle(DefCharacterSkin::Character::Wenna);
    EXPECT_EQ(List(), "boo");
    // Locked replaces Unlocked instead of joining it, otherwise boo would still be listed.
    page.Toggle(SkinPage::Locks::Locked);
    EXPECT_EQ(List(), "wenna woolly");
    page.ClearFilters();
    page.Toggle(SkinPage::Locks::Unlocked);
    EXPECT_EQ(List(), "telmo boo");
}

TEST_F(SkinPageTest, OffersASurpriseToWhoHasFiveSkins)
{
    // With telmo, who is unlocked from the start, five skins are open, but random is refused until
    // woolly joins them.
    Unlock({"wenna", "osric", "boo", "chef"});
    page.Select("random");
    EXPECT_FALSE(page.WearSelected());
    Unlock({"woolly"});
    EXPECT_TRUE(List().ends_with(" random"));
    // The filter hides random from the list, yet it stays selected and can be worn.
    page.Toggle(SkinRarity::Uncommon);
    EXPECT_EQ(List(), "telmo osric");
    EXPECT_TRUE(page.WearSelected());
    EXPECT_EQ(GetProfile()->wardrobe.GetHeroSkin()->GetId(), "random");
}
