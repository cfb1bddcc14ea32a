/*
 * Checks the registered entity types against a table: their direct base, whether they want updates
 * and drawing, what kinds they belong to and which children they accept. Families groups types
 * that share a base and traits. For every type in it, the test writes the registry's answers as
 * strings of names, through KindsOf and ChildrenOf, and compares them with the expected strings. A
 * registered type that is absent from the table goes unnoticed, so new types have to be added by
 * hand.
 */
#include "engine/entity/GameCoreEntity.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
// KindsOf writes the kinds in this order, so the expected strings must keep it too.
constexpr const char* Kinds[] = {"Entity",      "Component",       "UIModifier",  "ComponentTrigger", "EntityAsset",
                                 "BundleAsset", "BundleAnimation", "BundleSound", "BundleEntity"};
// Each of these must be registered, because ChildrenOf uses what Find returns without checking it.
// Their order is also the order within the expected strings.
constexpr const char* Children[] = {
    "GameCoreEntity", "Component",       "UIModifier",           "ComponentTrigger",
    "BundleEntity",   "EntityAssetBase", "BundleModelReference", "BundleAnimationReference"};

// The strings are compared as a whole: the names stand in the order of the lists above, and each
// is followed by a space, even the last.
struct Traits
{
    bool isUpdated;
    bool isDrawn;
    const char* kinds;    // only those listed above
    const char* children; // the types listed above that it accepts
};
// Shared by many rows below. Drawn, NotDrawn and Passive differ just in their flags, so a change
// to the kinds or children of Drawn changes all three.
constexpr Traits Drawn = {true, true, "Component ", "Component UIModifier ComponentTrigger "};
constexpr Traits NotDrawn = {true, false, Drawn.kinds, Drawn.children};
constexpr Traits Passive = {false, false, Drawn.kinds, Drawn.children};
// A modifier is a kind of Component as well, yet it accepts nothing but other modifiers.
constexpr Traits Modifier = {true, true, "Component UIModifier ", "UIModifier "};
constexpr Traits Entity = {true, true, "Entity ", "GameCoreEntity "};
constexpr Traits SourceFile = {true, true, "EntityAsset ", "EntityAssetBase "};
constexpr const char* AnyAsset = "BundleModelReference BundleAnimationReference ";

// Several rows may have the same base and traits; they are checked in the same way as one long
// row.
struct Family
{
    // The immediate base, not any ancestor; empty for the type that has none.
    const char* base;
    // Written out for every row, since traits can differ from those of the base: Component isn't
    // drawn, but ComponentTransition is.
    Traits traits;
    std::vector<const char*> types;
};
const Family Families[] = {
    {"", Entity, {"GameCoreEntity"}},
    {"GameCoreEntity", Entity, {"DrawLayer", "EntityUnknown"}},
    {"GameCoreEntity", SourceFile, {"EntityAssetBase"}},
    {"EntityAssetBase", SourceFile, {"EntityAssetTexture"}},

    {"GameCoreEntity", {true, true, "", ""}, {"SceneRoot", "BundleAssetReference"}},
    {"SceneRoot", {true, true, "", "BundleEntity "}, {"BundleManagerRootNode"}},
    {"GameCoreEntity", {true, true, "BundleEntity ", AnyAsset}, {"BundleEntity"}},
    {"BundleAssetReference", {true, true, "BundleAsset ", AnyAsset}, {"BundleFolder"}},
    {"BundleAssetReference", {true, true, "BundleAsset ", ""}, {"BundleTextureReference"}},
    {"BundleAssetReference", {true, true, "BundleAsset BundleSound ", ""}, {"BundleSoundReference"}},
    {"BundleAssetReference", {true, true, "BundleAsset BundleAnimation ", ""}, {"BundleAnimationReference"}},
    {"BundleAssetReference", {true, true, "BundleAsset ", "BundleAnimationReference "}, {"BundleModelReference"}},

    {"GameCoreEntity", NotDrawn, {"Component"}},
    {"Component", NotDrawn, {"ComponentVisual", "ComponentSound", "ComponentScreen"}},
    {"Component", Drawn, {"ComponentTransition", "ComponentSeqTrigger"}},
    {"Component", Passive, {"ComponentDataSource"}},
    {"Component", {false, false, "Component ComponentTrigger ", ""}, {"ComponentTrigger"}},
    {"ComponentTrigger", {false, false, "Component ComponentTrigger ", ""}, {"ComponentTriggerAnimation"}},
    {"Component", {true, false, "Component ", "ComponentTrigger "}, {"ComponentTriggerGroup"}},
    {"ComponentScreen", NotDrawn, {"ComponentScreenDialog"}},

    {"ComponentVisual", Drawn, {"ComponentSpine", "ComponentQuad", "ComponentText", "ComponentButtonToggle"}},
    {"ComponentVisual", Drawn, {"ComponentTriangleList", "ComponentRenderTarget", "ComponentTexture", "ComponentPath"}},
    {"ComponentVisual", Drawn, {"ComponentScrollableSpace", "ComponentMagicParticle", "ComponentProfileBar"}},
    {"ComponentVisual", NotDrawn, {"ComponentLazyLoader", "ComponentInstance", "ComponentDataSourceNode"}},
    {"ComponentVisual", NotDrawn, {"ComponentPathWaypoint", "ComponentPathFollower", "ComponentPathPoint"}},
    {"ComponentVisual", NotDrawn, {"ComponentClippingBounds", "ComponentClipper", "ComponentFlow", "ComponentMarquee"}},
    {"ComponentVisual", NotDrawn, {"ComponentTableLayout", "ComponentTableRow", "ComponentSwipieDotsContainer"}},
    {"ComponentVisual", NotDrawn, {"ComponentDebugger", "ComponentVisual3d", "ComponentFPS"}},
    {"ComponentVisual", NotDrawn, {"ComponentGenericPage", "ComponentGenericScrollingPane"}},
    {"ComponentGenericPage", NotDrawn, {"ComponentSwipiePage"}},
    {"ComponentGenericScrollingPane", NotDrawn, {"ComponentPanZoom", "ComponentGenericPageArray"}},
    {"ComponentGenericPageArray", NotDrawn, {"ComponentSwipie", "ComponentCredits"}},
    {"ComponentSwipie", NotDrawn, {"ComponentMarkdownSwipie"}},
    {"ComponentTexture", Drawn, {"ComponentSprite", "ComponentSlideBar", "ComponentWindow"}},
    {"ComponentTexture", Drawn, {"ComponentAdvertisingSpace"}},
    {"ComponentWindow", Drawn, {"ComponentButton", "ComponentFocusGlow", "ComponentExpandingItem"}},
    {"ComponentButtonToggle", Drawn, {"ComponentButtonRadio"}},
    {"ComponentTriangleList", Drawn, {"ComponentPolygon", "ComponentPieChartSegment", "ComponentLineGraph"}},
    {"ComponentTriangleList", Drawn, {"ComponentDistortionMesh"}},
    {"ComponentText", Drawn, {"ComponentTextFormat", "ComponentTextInput", "ComponentTimer"}},

    {"Component", Modifier, {"UIModifier"}},
    {"UIModifier",
     Modifier,
     {"UIModifierPropertyCopy", "UIModifierInterpolator", "UIModifierGroup", "UIModifierScroll"}},
    {"UIModifier", Modifier, {"UIModifierRotate", "UIModifierShake", "UIModifierSineWave", "UIModifierVelocitySquish"}},
};

// Tests every entry of Kinds, so a type can have several: for UIModifier the result is "Component
// UIModifier ".
AsciiString KindsOf(const ComponentTypeDescriptor& type)
{
    AsciiString kinds;
    for (const char* kind : Kinds)
        if (type.IsOfKind(DefaultId(kind)))
            kinds.Append(kind).AppendChar(' ');
    return kinds;
}

// Asks about whole types, so a listed child stands for itself and not for the types derived from
// it. For ComponentTriggerGroup the result is "ComponentTrigger ".
AsciiString ChildrenOf(const ComponentTypeDescriptor& type)
{
    AsciiString children;
    for (const char* child : Children)
        if (type.AcceptsChildrenOf(*ComponentTypeRegistry::GetInstance().Find(child)))
            children.Append(child).AppendChar(' ');
    return children;
}
}

// Screens and bundles use these types, so their names and the children that they accept mustn't change.
TEST(ComponentTypes, AreAllThereWithTheirTraits)
{
    for (const auto& [base, traits, types] : Families)
        for (const char* name : types)
        {
            // All types run through the same lines, so a failure needs the name to tell which one
            // it was.
            SCOPED_TRACE(name);
            const ComponentTypeDescriptor* type = ComponentTypeRegistry::GetInstance().Find(name);
            // Ends the whole test at the first type that isn't registered, as the checks below use
            // the pointer; later types are then not checked.
            ASSERT_TRUE(type);
            EXPECT_EQ(type->GetBase() ? type->GetBase()->GetName() : "", base);
            EXPECT_EQ(type->WantsUpdate(), traits.isUpdated);
            EXPECT_EQ(type->WantsDraw(), traits.isDrawn);
            EXPECT_EQ(KindsOf(*type), traits.kinds);
            EXPECT_EQ(ChildrenOf(*type), traits.children);

            // Exactly one type in the table is abstract.
            EXPECT_EQ(type->IsAbstract(), AsciiString("ComponentGenericPageArray") == name);
            // Where no instance can be made, this check is skipped. Otherwise the entity must
            // report this very descriptor, compared by address; a class that reports its base's
            // descriptor would fail.
            if (const SmartPtr<GameCore::GameCoreEntity> entity = type->CreateInstance())
                EXPECT_EQ(&entity->GetTypeDescriptor(), type);
        }
}
