/*
 * Exercises the entity tree and its properties through a small registered type that records which
 * properties changed. Entities are created by type name, given a name and handed to a parent,
 * which may rename them; the tests then read the children back as one line of names to check order
 * and naming together. On this rest the tests of paths, XML reading, deferred deletion and prefab
 * instances. The last tests look at single properties: aliases that pass writes on, and animated
 * values that lapse as the shared clock ticks.
 */
#include "engine/core/BinaryWriter.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/entity/EntityLink.h"
#include "engine/entity/EntityUnknown.h"
#include "engine/ui/core/DrawLayer.h"
#include "engine/ui/files/EntityFileReader.h"

#include <gtest/gtest.h>
#include <tinyxml.h>

namespace Tavrel::GameCore
{
namespace
{
// An entity with its own property that records its notifications.
class Lamp : public GameCoreEntity
{
public:
    Property<float> brightness{this, "brightness", 0.5f};
    Property<AsciiString> label{this, "label"};
    std::vector<AsciiString> changes;

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override
    {
        // The base class handles the change first. Each call is recorded, so a test also notices a
        // notification that comes twice.
        GameCoreEntity::OnPropertyChanged(property);
        changes.push_back(property.GetName().Get());
    }
};
// Registration happens when the program's static objects are set up, so the type can be found by
// name before the first test runs.
const RegisterComponentType<Lamp, GameCoreEntity> registration("Lamp", {.isDrawn = TakesPart::LikeBase, .flags = 2});

// Returns a plain pointer that stays valid because the parent holds the entity after the local
// smart pointer is gone. The name is set before adding, since a clash is resolved when the child
// joins its parent. The type must be registered.
GameCoreEntity* AddNew(GameCoreEntity& parent, const AsciiString& type, const AsciiString& name)
{
    const SmartPtr<GameCoreEntity> entity = ComponentTypeRegistry::GetInstance().Find(type)->CreateInstance();
    entity->SetName(name);
    parent.AddChild(entity);
    return entity.Get();
}

AsciiString NamesOf(const GameCoreEntity& entity)
{
    AsciiString names;
    for (const GameCoreEntity* child = entity.GetFirstChild(); child; child = child->GetNextSibling())
        names.Append(child->GetName()).AppendChar(' ');
    return names;
}
}

TEST(GameCoreEntity, IsCreatedByNameWithItsProperties)
{
    const ComponentTypeDescriptor* type = ComponentTypeRegistry::GetInstance().Find("LAMP");
    ASSERT_TRUE(type);
    // The second instance must show the same properties as the first, neither missing nor doubled.
    for (int instance = 0; instance < 2; ++instance)
    {
        const SmartPtr<GameCoreEntity> entity = type->CreateInstance();
        EXPECT_EQ(entity->GetTypeName(), "Lamp");
        EXPECT_TRUE(entity->IsKindOf<GameCoreEntity>());
        EXPECT_FALSE(MakeEntity<GameCoreEntity>()->IsKindOf<Lamp>());
        // The type's own flags are 2, so the 1 in the result has to come from the base type.
        EXPECT_EQ(type->GetCombinedFlags(), 3u);
        EXPECT_TRUE(type->WantsDraw());

        const auto* lamp = Cast<Lamp>(entity.Get());
        ASSERT_TRUE(lamp);
        EXPECT_EQ(entity->FindProperty("BRIGHTNESS"), &lamp->brightness);
        // A property that exists under the name but holds another type isn't returned.
        EXPECT_EQ(entity->FindProperty<int32_t>("brightness"), nullptr);
        AsciiString names;
        for (size_t i = 0; i < entity->GetPropertyMap().GetCount(); ++i)
            names.Append(entity->GetPropertyMap()[i].GetName().Get()).AppendChar(' ');
        // Properties of the base come first, followed by the type's own in the order of their
        // declaration.
        EXPECT_EQ(names, "enabled isPickable brightness label ");
    }
}

TEST(GameCoreEntity, GivesClashingChildrenNewNames)
{
    const SmartPtr<GameCoreEntity> root = MakeEntity<GameCoreEntity>();
    for (const char* name : {"Button", "button", "Button_3", "Button_3", "Item_x", "Item_x", ""})
        AddNew(*root, "Lamp", name);
    // Names clash regardless of case, so "button" becomes "button_1". The second "Button_3" drops
    // its number and gets the first free one, 2, as 1 is taken. The end of "Item_x" is no number
    // and is kept, giving "Item_x_1". An empty name becomes that of the type.
    EXPECT_EQ(NamesOf(*root), "Button button_1 Button_3 Button_2 Item_x Item_x_1 Lamp ");
}

TEST(GameCoreEntity, FindsPaths)
{
    const SmartPtr<GameCoreEntity> screen = MakeEntity<GameCoreEntity>();
    screen->SetName("screen");
    GameCoreEntity* panel = AddNew(*screen, "Lamp", "panel");
    GameCoreEntity* title = AddNew(*panel, "Lamp", "title");
    GameCoreEntity* button = AddNew(*screen, "Lamp", "button");

    // A dot steps to a child, "@" searches deeper levels, and "^" climbs to the parent or to the
    // ancestor named after it. Steps don't search elsewhere: "panel.button" finds nothing because
    // the button is beside the panel. An empty path and the parent of the root give null.
    const std::tuple<GameCoreEntity*, const char*, GameCoreEntity*> cases[] = {
        {screen.Get(), "panel.TITLE", title},
        {screen.Get(), "@title", title},
        {title, "^screen.button", button},
        {title, "parent.this.title", title},
        {title, "^", panel},
        {screen.Get(), "parent", nullptr},
        {screen.Get(), "", nullptr},
        {screen.Get(), "panel.button", nullptr},
    };
    for (const auto& [from, path, found] : cases)
        EXPECT_EQ(from->FindByPath(path), found) << path;
    EXPECT_EQ(title->GetFullPath(), "screen.panel.title");
}

TEST(GameCoreEntity, FindsOrCreatesChildrenOfAType)
{
    const SmartPtr<GameCoreEntity> root = MakeEntity<GameCoreEntity>();
    const ComponentTypeDescriptor& lampType = ComponentTypeDescriptor::Of<Lamp>();
    auto* lamp = static_cast<Lamp*>(root->GetOrCreateChild("lamp", lampType));
    ASSERT_TRUE(lamp);
    EXPECT_EQ(root->GetOrCreateChild("LAMP", lampType), lamp);
    // The name is taken by a child of another type. The result is null, and the existing child is
    // neither replaced nor joined by a renamed one.
    EXPECT_EQ(root->GetOrCreateChild("lamp", ComponentTypeDescriptor::Of<DrawLayer>()), nullptr);

    lamp->brightness = 3;
    // The third argument is a pattern for a new child, which therefore starts with 3 and not with
    // the default 0.5.
    EXPECT_EQ(static_cast<Lamp*>(root->GetOrCreateChild("second", lampType, lamp))->brightness, 3);
    EXPECT_EQ(NamesOf(*root), "lamp second ");
}

TEST(GameCoreEntity, InheritsEnabled)
{
    const SmartPtr<GameCoreEntity> root = MakeEntity<GameCoreEntity>();
    auto* child = static_cast<Lamp*>(AddNew(*root, "Lamp", "child"));
    GameCoreEntity* grandchild = AddNew(*child, "Lamp", "grandchild");
    grandchild->SetEnabled(false);
    root->SetEnabled(false);
    EXPECT_FALSE(child->IsEnabled());
    // The child's own setting was never touched, yet it is told once, because its effective state
    // changed with the root's.
    EXPECT_EQ(child->changes, std::vector<AsciiString>{"enabled"});
    root->SetEnabled(true);
    EXPECT_TRUE(child->IsEnabled());
    // Enabling the root doesn't undo what was switched off on the grandchild itself.
    EXPECT_FALSE(grandchild->IsEnabled());
}

TEST(GameCoreEntity, KeepsUnknownXml)
{
    TiXmlDocument document;
    document.Parse(R"(<Lamp id="root">
        <Rocket id="rocket"><dataBlob>aGVsbG8=</dataBlob><Lamp/></Rocket>
        <Lamp id="lamp"><property name="brightness" data="2"/><property name="floor" data="3" type="int"/></Lamp>
        <Lamp id="LAMP"><property name="label" data="second"/><event name="OnOff" value="click"/></Lamp>
        <Lamp id="rocket"/>
        <Saucer id="rocket"/>
    </Lamp>)");
    const SmartPtr<GameCoreEntity> root = ReadEntityTree(*document.RootElement(), "test.xml");
    // "LAMP" has the name and type of an earlier child, so it is merged into that one. The later
    // "rocket" elements have other types and are added under new names; two unknown types with
    // different type names count as different too.
    EXPECT_EQ(NamesOf(*root), "rocket lamp rocket_1 rocket_2 ");

    auto* rocket = Cast<Entities::EntityUnknown>(root->FindChild("rocket"));
    ASSERT_TRUE(rocket);
    EXPECT_EQ(rocket->GetUnknownTypeName(), "Rocket");
    BinaryWriter data;
    // The data is written from a clone, which shows that copying an entity of unknown type doesn't
    // lose its contents.
    rocket->Clone()->WriteData(data);
    EXPECT_EQ(AsText(data.GetBytes()), "hello");
    EXPECT_EQ(NamesOf(*rocket), "Lamp ");

    auto* lamp = Cast<Lamp>(root->FindChild("lamp"));
    // Brightness comes from the first element, label and event from the second. "floor" isn't
    // declared by the type and is added with the type given in the file.
    EXPECT_EQ(lamp->brightness, 2);
    EXPECT_EQ(lamp->label.GetValue(), "second");
    EXPECT_EQ(lamp->FindProperty<int32_t>("floor")->GetValue(), 3);
    EXPECT_EQ(lamp->FindOrAddEvent(DefaultId("OnOff")), "click");
}

TEST(GameCoreEntity, OutlivesWalksOverItsTree)
{
    const SmartPtr<GameCoreEntity> root = MakeEntity<GameCoreEntity>();
    GameCoreEntityWeakPtr<> shop = AddNew(*root, "Lamp", "shop");
    AddNew(*shop, "Lamp", "door");
    AddNew(*root, "Lamp", "next");
    {
        // While this object lives, deletion only marks entities. The plain pointer below can thus
        // still be used, even after a flush.
        const ComponentDeletion::Deferral walking;
        GameCoreEntity* entity = shop.Get();
        ComponentDeletion::DeleteNow(entity);
        // Deleting again has no effect: the name checked below carries its mark just once.
        ComponentDeletion::DeleteNow(entity);
        ComponentDeletion::FlushDeletions();
        // Weak pointers let go as soon as the entity is marked, before it is really removed.
        EXPECT_EQ(shop.Get(), nullptr);
        EXPECT_EQ(entity->GetNextSibling()->GetName(), "next") << "the walk goes on";
        EXPECT_EQ(entity->GetName(), "shop_(to be deleted no:0)");
        // Marking also renames the entity, which frees "shop" for a new child while the old one is
        // still in the tree.
        EXPECT_EQ(AddNew(*root, "Lamp", "shop")->GetName(), "shop");
    }
    // With the deferral over, this flush removes the old entity. The "shop" that remains is the
    // new one.
    ComponentDeletion::FlushDeletions();
    EXPECT_EQ(NamesOf(*root), "next shop ");
    EXPECT_EQ(root->GetChildren().size(), 2u);
}

TEST(GameCoreEntity, RefusesToBecomeItsOwnAncestor)
{
    const SmartPtr<GameCoreEntity> root = MakeEntity<GameCoreEntity>();
    GameCoreEntity* child = AddNew(*root, "Lamp", "child");
    // This would close a ring in which a walk up the parents never ends, so the tree stays as it
    // was.
    child->AddChild(root);
    EXPECT_EQ(root->GetParent(), nullptr);
    child->AddChild(child);
    EXPECT_EQ(child->GetParent(), root.Get());
}

// An instance takes over the contents of its source, and keeps what was added to the instance itself.
TEST(GameCoreEntity, FollowsItsPrefab)
{
    const SmartPtr<GameCoreEntity> prefab = MakeEntity<GameCoreEntity>();
    prefab->SetName("prefab");
    auto* red = static_cast<Lamp*>(AddNew(*prefab, "Lamp", "red"));
    AddNew(*prefab, "Lamp", "blue");
    prefab->SetIdentityLink(EntityLink("lamps.xml", {}));
    // The resolver finds nothing, so the contents that the instance takes over below can't come
    // from a lookup by link.
    EntityLink::SetResolver([](const AsciiString&, const AsciiString&) -> GameCoreEntity* { return nullptr; });

    const SmartPtr<GameCoreEntity> instance = GameCoreEntity::Instantiate(prefab.Get(), "lamps.xml");
    ASSERT_TRUE(instance);
    EXPECT_EQ(NamesOf(*instance), "red blue ");
    GameCoreEntity* own = AddNew(*instance, "Lamp", "own");
    instance->MoveChild(*own, 1);
    auto* blue = static_cast<Lamp*>(instance->FindChild("blue"));
    blue->label = "mine";
    // Marks the label as set by the instance itself. Even so, "blue" goes when the prefab loses
    // it, since the entity came from there.
    blue->label.SetSetFromDescription(true);

    red->brightness = 1;
    static_cast<Lamp*>(prefab->FindChild("blue"))->label = "theirs";
    ComponentDeletion::DeleteNow(prefab->FindChild("blue"));
    AddNew(*prefab, "Lamp", "green");
    instance->SyncWithSource();
    // Before this, the instance held red, own, blue. "blue" is gone with its source, "green" is
    // new at the end, and "own" stays although the prefab has no such child.
    EXPECT_EQ(NamesOf(*instance), "red own green ");
    EXPECT_EQ(static_cast<Lamp*>(instance->FindChild("red"))->brightness, 1);

    // Index -1 moves the child to the end, so the prefab holds green, red. The instance takes this
    // order, and "own" stays behind "red", which it followed before.
    prefab->MoveChild(*red, -1);
    instance->SyncWithSource();
    EXPECT_EQ(NamesOf(*instance), "green red own ");
}

TEST(Property, AliasWritesToItsTarget)
{
    const SmartPtr<Lamp> outer = MakeEntity<Lamp>();
    const SmartPtr<Lamp> inner = MakeEntity<Lamp>();
    ASSERT_TRUE(inner->label.SetAliasTarget(&outer->label));
    // The inner label already leads to the outer one, so a link back would send a write round for
    // ever.
    EXPECT_FALSE(outer->label.SetAliasTarget(&inner->label)) << "a circle";
    EXPECT_FALSE(inner->label.SetAliasTarget(&outer->brightness)) << "another type";

    inner->label = "on";
    EXPECT_EQ(outer->label.GetValue(), "on");
    // One write through the alias tells both owners, each once.
    EXPECT_EQ(outer->changes, std::vector<AsciiString>{"label"});
    EXPECT_EQ(inner->changes, std::vector<AsciiString>{"label"});
}

TEST(Property, ShowsAnimationsValueForTwoFrames)
{
    const SmartPtr<Lamp> lamp = MakeEntity<Lamp>();
    lamp->Load(false);
    Timing::GetInstance().Tick(1 / 60.0);
    // The override covers the frame in which it is set and the next one. It hides the live value
    // without changing it, so 0.5 is back after the second further tick.
    lamp->brightness.SetFrameOverride(0.9f);
    EXPECT_EQ(lamp->brightness, 0.9f);
    EXPECT_EQ(lamp->brightness.GetLiveValue(), 0.5f);
    Timing::GetInstance().Tick(1 / 60.0);
    EXPECT_EQ(lamp->brightness, 0.9f);
    Timing::GetInstance().Tick(1 / 60.0);
    EXPECT_EQ(lamp->brightness, 0.5f);
    lamp->changes.clear();
    // The value has already fallen back by itself; pruning is what reports it. The list is cleared
    // first so that only this notification is counted.
    lamp->PruneAnimatedProperties();
    EXPECT_EQ(lamp->changes, std::vector<AsciiString>{"brightness"}) << "told once when the animation has ended";
    lamp->PruneAnimatedProperties();
    EXPECT_EQ(lamp->changes.size(), 1u);
}
}
