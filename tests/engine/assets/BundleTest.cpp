/*
 * Tests how bundles load, share and release their assets, from the bundle files up to a screen
 * that needs one. The fixture mounts files in memory and drives the workers, the main thread's
 * queue and the manager by hand, so a load goes forward only when a test lets it. Several tests
 * name one file in different ways or from two bundles and check that there is one asset, which
 * goes when its last user does. The last fixture does the same with an interface screen and
 * watches the GPU memory.
 */
#include "engine/assets/AnimationAsset.h"
#include "engine/assets/BundleAssetReference.h"
#include "engine/assets/BundleManager.h"
#include "engine/assets/BundleModel.h"
#include "engine/assets/BundleSound.h"
#include "engine/assets/BundleTextureReference.h"
#include "engine/assets/EntityAssetTexture.h"
#include "engine/core/FileRoots.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/core/WorkerPool.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "tests/engine/render/PictureFiles.h"
#include "tests/engine/ui/InterfacePicture.h"

#include <gtest/gtest.h>

#include <thread>

namespace Tavrel::Bundle
{
namespace
{
using GameCore::Cast;
using GameCore::GameCoreEntity;

// Bundles with files in memory: two pictures, and those that a test adds.
class BundleTest : public testing::Test
{
protected:
    // The file system takes over the memory root, but the raw pointer is kept so that tests can
    // add and remove files after mounting. It may be used only until the destructor unmounts the
    // root.
    BundleTest()
    {
        auto memory = MakeMemoryRoot();
        files = memory.get();
        FileSystem::GetInstance().Mount(std::move(memory), "bundle test", 100);
        for (const char* path : {"ui/coin.png", "ui/gem.png"})
            files->Add(path, MakePictureFiles().front().bytes);
    }
    ~BundleTest() override
    {
        // The manager is a singleton that outlives the test, so its bundles must go before the
        // next one. Tasks still in the queue run next, while the files are still mounted.
        manager.Shutdown();
        MainThreadQueue::GetInstance().RunPending();
        FileSystem::GetInstance().Unmount("bundle test");
    }

    void AddFile(const AsciiString& path, std::string_view text)
    {
        const auto* first = reinterpret_cast<const std::byte*>(text.data());
        files->Add(path, {first, first + text.size()});
    }
    void FinishLoading(const BundleEntity& bundle)
    {
        // Runs the worker's tasks, then what they left for the main thread, then the manager,
        // until the bundle is no longer loading. There is no limit: a bundle that stayed in
        // Loading would keep the test here.
        while (bundle.GetStatus() == BundleEntity::Status::Loading)
        {
            GetWorkerPool().RunQueued();
            MainThreadQueue::GetInstance().RunPending();
            manager.Update();
        }
    }
    // Puts a space after each name, the last one too, so the expected texts end with a space.
    // Without children the result is empty.
    static AsciiString NamesOf(const GameCoreEntity& entity)
    {
        AsciiString names;
        for (const GameCoreEntity* child = entity.GetFirstChild(); child; child = child->GetNextSibling())
            names.Append(child->GetName()).AppendChar(' ');
        return names;
    }

    // Declared before the interface manager, so it is created first and destroyed last.
    TestDevice device;
    UserInterfaceManager uiManager{VelloUIProjectConfiguration(), "~base"};
    BundleManager& manager = BundleManager::GetInstance();
    MemoryRoot* files;
};

using Status = BundleEntity::Status;
}

TEST_F(BundleTest, LoadsAndUnloadsWhatItsFileNames)
{
    // The list is spread over two BundleManager elements, with an unknown tag and a foreign
    // element in between. Both shop and menu must still be found.
    AddFile("bundles/bundlemanager.xml", "<BundleManager><bundle>shop</bundle><x>missing</x></BundleManager>"
                                         "<Other><bundle>menu</bundle></Other>"
                                         "<BundleManager><bundle>menu</bundle></BundleManager>");
    // The coin's path has a backslash and capitals here and a "./" in the menu's file. Both have
    // to lead to the asset "ui/coin.png", or the sharing checked below would fail.
    AddFile("bundles/shop.xml", R"(<BundleEntity id="shop">
        <property name="Load On Startup" data="true"/>
        <BundleTextureReference id="coin"><property name="TextureName" data="UI\Coin.png"/></BundleTextureReference>
        <BundleFolder id="more">
            <BundleTextureReference id="gem"><property name="TextureName" data="ui/gem.png"/></BundleTextureReference>
        </BundleFolder>
    </BundleEntity>)");
    AddFile("bundles/menu.xml", R"(<BundleEntity id="menu">
        <BundleTextureReference id="coin"><property name="TextureName" data="ui/./coin.png"/></BundleTextureReference>
    </BundleEntity>)");
    manager.Initialise();
    BundleEntity& shop = *manager.FindBundle("shop");
    BundleEntity& menu = *manager.FindBundle("MENU");
    EXPECT_EQ(shop.GetStatus(), Status::Unloaded);

    // "Load On Startup" takes effect in the first Update; after Initialise the bundle is still
    // unloaded.
    manager.Update();
    EXPECT_EQ(shop.GetStatus(), Status::Loading);
    FinishLoading(shop);
    EXPECT_EQ(shop.GetStatus(), Status::Ready);
    const auto texture = manager.GetTexture("ui/coin.png", {});
    ASSERT_TRUE(texture->GetTexture());
    EXPECT_EQ(texture->GetTexture()->GetWidth(), PictureSize);

    // Setting the property starts the loading, and it reads false again at once. The menu is ready
    // without FinishLoading because the shop has already loaded the coin.
    menu.loadContent = true;
    EXPECT_FALSE(menu.loadContent) << "it is a button";
    EXPECT_EQ(menu.GetStatus(), Status::Ready) << "both name the same file";
    // The shop gives up its content, but the menu still uses the coin. So the texture stays, and
    // the shop is Unused, not yet Unloaded.
    shop.UnloadContent();
    EXPECT_EQ(shop.GetStatus(), Status::Unused);
    EXPECT_TRUE(texture->GetTexture());
    // Takes away the coin's last user. The texture goes, and the shop's status changes with it
    // although nothing was called on the shop.
    menu.unloadContent = true;
    EXPECT_FALSE(texture->GetTexture());
    EXPECT_EQ(shop.GetStatus(), Status::Unloaded);
}

TEST_F(BundleTest, FindsBundlesAndWhatIsInThem)
{
    // The root element is a folder instead of a BundleEntity, yet FindOrCreateBundle must return a
    // bundle of this name, and the same one when asked twice.
    AddFile("bundles/wrong.xml", "<BundleFolder id='wrong'/>");
    manager.Initialise();
    GameCoreEntity* root = manager.FindEntityByPath("$ROOT_BundleManager$");
    ASSERT_TRUE(root);
    BundleEntity& bundle = manager.FindOrCreateBundle("wrong");
    EXPECT_EQ(&manager.FindOrCreateBundle("wrong"), &bundle);
    const auto folder = ComponentTypeRegistry::GetInstance().Find("BundleFolder")->CreateInstance();
    folder->SetName("more");
    bundle.AddChild(folder);
    EXPECT_EQ(NamesOf(*root), "[Unbundled] wrong ");

    // Dots directly after the root's name and at the end are passed over. An unknown name gives
    // null, and so does an existing one without the root in front.
    const std::pair<const char*, GameCoreEntity*> cases[] = {
        {"$ROOT_BundleManager$..", root},
        {"$ROOT_BundleManager$.wrong", &bundle},
        {"$ROOT_BundleManager$wrong.more", folder.Get()},
        {"$ROOT_BundleManager$.menu", nullptr},
        {"wrong", nullptr},
    };
    for (const auto& [path, found] : cases)
        EXPECT_EQ(manager.FindEntityByPath(path), found) << path;
}

TEST_F(BundleTest, CanBeUnloadedWhileItLoads)
{
    manager.Initialise();
    const auto texture = manager.GetTexture("ui/coin.png", {});
    int loadedCount = 0;
    texture->loaded.Add([&](BundleAsset&) { ++loadedCount; });
    // Each use ends with its round, so the load is requested and given up twenty times before
    // anything has run the queues here.
    for (int i = 0; i < 20; ++i)
        AssetUse givenUp(texture);
    const AssetUse use(texture);
    // Has to bring the texture by itself, without the test running the queues.
    texture->WaitForLoad();
    EXPECT_TRUE(texture->GetTexture());
    // Runs whatever the abandoned loads left behind. None of it may report the asset as loaded a
    // second time.
    GetWorkerPool().RunQueued();
    MainThreadQueue::GetInstance().RunPending();
    EXPECT_EQ(loadedCount, 1);
}

TEST_F(BundleTest, KeepsTexturesWithOtherSettingsApart)
{
    manager.Initialise();
    // The opposite of the default in each setting, as the two descriptions below show.
    const TextureSettings plain{
        .hasMipMaps = false, .wraps = false, .isFiltered = false, .rescaleMode = RescaleMode::Pad};
    // Case, slashes and ".." are evened out before the lookup, so both paths give the same asset.
    EXPECT_EQ(manager.GetTexture("ui/x/../Coin.png", {}), manager.GetTexture("ui\\coin.png", {}));
    EXPECT_FALSE(manager.GetTexture("ui/coin.png", plain) == manager.GetTexture("ui/coin.png", {}));
    EXPECT_EQ(BundleTextureReference::GetDescriptionName("ui\\coin.png", {}), "ui/coin (MIPS,SCALE,WRAP,FILTER)");
    EXPECT_EQ(BundleTextureReference::GetDescriptionName("coin", plain), "coin (NOMIPS,PAD,CLAMP,NOFILTER)");

    // There and back: the reference made from an asset must carry its settings and lead to that
    // same asset.
    const auto reference =
        StaticCast<BundleTextureReference>(manager.GetTexture("ui/coin.png", plain)->MakeReference());
    EXPECT_EQ(reference->GetSettings(), plain);
    EXPECT_EQ(reference->AcquireAsset(), manager.GetTexture("ui/coin.png", plain));
    // In lower case the word isn't taken for Pad: the mode becomes Scale, although it was Pad
    // before.
    reference->upscaleMethod = "pad";
    EXPECT_EQ(reference->GetSettings().rescaleMode, RescaleMode::Scale);

    // This name gives way to the first file's, without extension and with a forward slash. By the
    // second file the reference already has a name of its own, which stays.
    reference->SetName("BundleTexture");
    reference->textureName = "ui\\gem.png";
    reference->textureName = "ui\\other.png";
    EXPECT_EQ(reference->GetName(), "ui/gem") << "only the first name is taken from the file";
}

TEST_F(BundleTest, RemembersTheUsersOfAnAsset)
{
    manager.Initialise();
    BundleEntity& shop = manager.FindOrCreateBundle("shop");
    GameCoreEntity& unbundled = *manager.FindBundle("[Unbundled]");
    const auto coin = manager.GetTexture("ui/coin.png", {});
    const auto gem = manager.GetTexture("ui/gem.png", {});
    // The second round repeats all the calls, to show that nothing is entered twice.
    for (int i = 0; i < 2; ++i)
    {
        // The coin gets its place under the shop. The call without a bundle must not add it to
        // "[Unbundled]" as well, where the gem goes for lack of another place.
        manager.PlaceInTree(coin, &shop);
        manager.PlaceInTree(coin, nullptr);
        manager.PlaceInTree(gem, nullptr);
        // The tree is checked only after the waiting main-thread tasks have run.
        MainThreadQueue::GetInstance().RunPending();
    }
    EXPECT_EQ(NamesOf(shop), "ui/coin (MIPS,SCALE,WRAP,FILTER) ");
    EXPECT_EQ(NamesOf(unbundled), "ui/gem (MIPS,SCALE,WRAP,FILTER) ");
    // Four calls have left one reference, and that counts as one user. Deleting it ends the use.
    EXPECT_EQ(coin->GetUserCount(), 1);
    ComponentDeletion::DeleteNow(shop.GetFirstChild());
    EXPECT_EQ(coin->GetUserCount(), 0);
}

namespace
{
// A model whose materials name two textures, one of which is missing.
struct TestModel : ModelContent
{
    // The coin is named twice on purpose: the model must be given a texture for each name, in this
    // order, repeated or not.
    std::vector<AsciiString> GetTextureNames() const override { return {"ui/coin.png", "missing.png", "ui/coin.png"}; }
    bool IsAnimated() const override { return true; }
    void SetTexture(const AsciiString& name, const SmartPtr<Texture2D>& texture) override
    {
        // Writes down each call, with "(none)" for a missing texture, so that the test can compare
        // the whole order as one text.
        log.Append(name).Append(texture ? " " : "(none) ");
    }
    void AddAnimation(const SmartPtr<RefCountedBase>&) override { log.Append("animation "); }

    AsciiString log;
};
}

TEST_F(BundleTest, KeepsWhatAModelNeeds)
{
    // The readers are global, so the former ones are kept to be put back at the end of the test.
    // The model reader knows only the lower-case path, though the bundle file says "Hero.mesh"; it
    // returns null for others.
    const ModelReaders former = std::exchange(
        modelReaders,
        {.readModel = [](const AsciiString& path, const ModelSettings&) -> SmartPtr<ModelContent>
         { return path == "hero.mesh" ? MakeSmart<TestModel>() : SmartPtr<TestModel>(); },
         .readAnimation = [](const AsciiString&) -> SmartPtr<RefCountedBase> { return MakeSmart<RefCountedBase>(); }});
    // Both animation references name the same file in different case, so the model should be given
    // one animation, not two.
    AddFile("bundles/lab.xml", R"(<BundleEntity id="lab">
        <BundleModelReference id="hero"><property name="ModelName" data="Hero.mesh"/>
            <BundleAnimationReference id="run"><property name="AnimationName" data="Run.anim"/></BundleAnimationReference>
            <BundleAnimationReference id="same"><property name="AnimationName" data="run.anim"/></BundleAnimationReference>
        </BundleModelReference>
    </BundleEntity>)");
    manager.Initialise();
    BundleEntity& lab = manager.FindOrCreateBundle("lab");
    lab.LoadContent();
    FinishLoading(lab);

    // A request without animations finds the loaded model, and so does one that names its
    // animation. Asking for "jump.anim" gives another model.
    const auto model = manager.GetModel("hero.mesh", {});
    EXPECT_EQ(model, manager.GetModel("hero.mesh", {.animations = {"run.anim"}}));
    EXPECT_FALSE(model == manager.GetModel("hero.mesh", {.animations = {"jump.anim"}}));
    ASSERT_TRUE(model->GetModel());
    // Textures come first, in the order of the names, then the single animation. The missing file
    // is reported without stopping the load.
    EXPECT_EQ(static_cast<TestModel&>(*model->GetModel()).log, "ui/coin.png missing.png(none) ui/coin.png animation ");
    const auto texture = manager.GetTexture("ui/coin.png", {});
    EXPECT_TRUE(texture->IsLoaded());
    // No bundle names the coin; it was loaded for the model alone and goes with it. The pointers
    // held by this test don't keep the content loaded.
    lab.UnloadContent();
    EXPECT_FALSE(texture->IsLoaded());
    modelReaders = former;
}

TEST_F(BundleTest, MetadataHasThePicturesSize)
{
    const auto picture = GameCore::MakeEntity<GameCore::MetaData::EntityAssetTexture>();
    EXPECT_TRUE(picture->IsSupportedExtension(".TEX"));
    EXPECT_FALSE(picture->IsSupportedExtension("png"));
    // An arbitrary mark: if the file can't be read, the width must keep it.
    picture->width = 7;
    picture->assetPath = "ui\\missing.png";
    picture->ReadSourceSize();
    EXPECT_EQ(picture->width, 7);
    picture->assetPath = "ui\\coin.png";
    picture->ReadSourceSize();
    EXPECT_EQ(picture->width, PictureSize);
    EXPECT_EQ(picture->sourceHeight, PictureSize);
}

namespace
{
// A screen that shows a coin from a bundle
class BundledScreen : public InterfacePicture
{
protected:
    // The base class goes first because its manager is used next. The bundles are initialised
    // last, when their file is in place.
    void SetUp() override
    {
        InterfacePicture::SetUp();
        manager.GetTextures().provider = {};
        files->Add("ui/coin.png", MakePictureFiles().front().bytes);
        // The name is "UIScreen_Bundle_" followed by the screen's name. Besides the coin there are
        // a reference without a file name and a sound whose file doesn't exist; neither may keep
        // the screen from opening.
        AddFile("bundles/uiscreen_bundle_shop.xml", R"(<BundleEntity id="UIScreen_Bundle_shop">
            <BundleTextureReference id="coin">
                <property name="TextureName" data="ui/coin.png"/><property name="TextureWrap" data="false"/>
            </BundleTextureReference>
            <BundleTextureReference id="nothing"/>
            <BundleSoundReference id="missing"><property name="SoundName" data="missing"/></BundleSoundReference>
        </BundleEntity>)");
        AddScreen("shop", "<component type='ComponentTexture'><property name='texture' value='ui/coin.png'/>"
                          "</component>");
        bundles.Initialise();
    }
    void TearDown() override { bundles.Shutdown(); }

    // One round finishes waiting loads before the bundles are updated, and draws the interface's
    // frame last, so that the frame sees what has just arrived.
    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            GetWorkerPool().RunQueued();
            MainThreadQueue::GetInstance().RunPending();
            bundles.Update();
            RunFrames();
        }
    }
    // The pixel at (50, 50) is opaque only if the picture was drawn there.
    bool ShowsCoin()
    {
        Draw();
        return At(50, 50).Alpha() == 255;
    }

    // The inherited name manager means the interface's manager in this fixture.
    BundleManager& bundles = BundleManager::GetInstance();
};
}

TEST_F(BundledScreen, KeepsItsPicturesLoadedWhileItIsOpen)
{
    const ScreenEntry* entry = manager.LoadScreen("shop", false, true);
    // The sleep gives other threads time to work. After 1,000 rounds the test goes on in any case,
    // so a stuck load fails instead of hanging.
    for (int i = 0; i < 1000 && entry->state == ScreenEntry::State::Loading; ++i)
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Run(1);
    }
    // Removed before the screen is first shown, so the picture can only come from what was loaded
    // already.
    files->Remove("ui/coin.png");
    entry->screen->SetEnabled(true);
    // As many frames as are enough to free the textures of a closed screen below; while it is open
    // they must stay.
    Run(200);
    EXPECT_TRUE(ShowsCoin()) << "its file is gone, but it was read before";
    const auto* bundle = bundles.FindBundle("UIScreen_Bundle_shop");
    const Json::Value missing = bundle->FindChild("missing")->ToJson();
    // A failed load counts as finished: the state is "Loaded" and the error is kept beside it.
    EXPECT_EQ(missing["m_asset"]["errorInLoading"], "TRUE");
    EXPECT_EQ(missing["m_asset"]["loadState"], "Loaded");
    EXPECT_EQ(bundle->FindChild("nothing")->ToJson()["m_asset"], "NULL");

    const int64_t memory = Texture::GetTotalGPUMemory();
    entry->screen->SetEnabled(false);
    // After 100 frames the memory is unchanged, after 200 it has dropped, so the release falls
    // somewhere in between.
    Run(100);
    EXPECT_EQ(Texture::GetTotalGPUMemory(), memory) << "it may be opened again";
    Run(100);
    EXPECT_LT(Texture::GetTotalGPUMemory(), memory);

    // The content was released, so the file is needed again for the second opening.
    files->Add("ui/coin.png", MakePictureFiles().front().bytes);
    // Asked again after each frame until it answers true. The memory is then back at its old value
    // before the screen is enabled.
    while (!manager.prepareScreen("shop"))
        Run(1);
    EXPECT_EQ(Texture::GetTotalGPUMemory(), memory);
    entry->screen->SetEnabled(true);
    Run(1);
    EXPECT_TRUE(ShowsCoin());
}
}
