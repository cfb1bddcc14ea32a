/*
 * Checks that components built from a prefab file follow later edits of it. The test writes a
 * prefab, shows one plain copy and one with values and a child of its own, then rewrites the file
 * under the same path and reports the change to the manager. Both button pointers are taken before
 * the change and read again after it, so the buttons must be updated in place and not replaced.
 */
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentQuad.h"
#include "tests/engine/ui/InterfaceFixture.h"

using namespace Tavrel;

using Prefab = InterfaceFixture;

namespace
{
// {0} sets the width of both the button and its "paper" child; {1} takes further children, so the
// second version of the prefab can add one.
constexpr const char* Tag = R"(
    <component type='ComponentButton'>
      <property name='width' value='{0}'/><property name='height' value='20'/>
      <component type='ComponentQuad' Id='paper'>
        <property name='width' value='{0}'/><property name='height' value='20'/>
      </component>
      {1}
    </component>)";
}

TEST_F(Prefab, ChangesReachAllCopiesExceptTheirOwnChanges)
{
    AddFile("interfacetest/prefabs/tag.prefab", Format(Tag, 50, "").View());
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentButton' Id='plain' prefab='tag'/>
        <component type='ComponentButton' Id='own' prefab='tag'>
          <property name='height' value='33'/>
          <component type='ComponentQuad' Id='paper'><property name='width' value='44'/></component>
          <component type='ComponentQuad' Id='more'/>
        </component>)");
    const auto* plain = screen.FindComponent<ComponentButton>("plain");
    const auto* own = screen.FindComponent<ComponentButton>("own");
    ASSERT_TRUE(plain && own);
    EXPECT_EQ(plain->width, 50);
    EXPECT_EQ(own->FindComponent<ComponentQuad>("paper")->width, 44);
    EXPECT_EQ(own->FindComponent<ComponentQuad>("paper")->height, 20);

    AddFile("interfacetest/prefabs/tag.prefab",
            Format(Tag, 70, "<component type='ComponentQuad' Id='string'/>").View());
    // The own height of 33 and the paper's 44 must outlive this, while the width, which "own" does
    // not set, goes from 50 to 70.
    manager.OnFileChanged("interfacetest/prefabs/tag.prefab");
    EXPECT_EQ(plain->width, 70);
    EXPECT_EQ(own->width, 70);
    EXPECT_EQ(own->height, 33);
    EXPECT_EQ(own->FindComponent<ComponentQuad>("paper")->width, 44);
    EXPECT_TRUE(own->FindComponent("more"));
    for (const ComponentButton* copy : {plain, own})
        EXPECT_TRUE(copy->FindComponent("string") && copy->FindComponent("string")->IsLoaded());
}
