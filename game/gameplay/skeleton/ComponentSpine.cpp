/*
 * Shows an animated figure as a UI component, from a sprite definition or, without one, from file
 * names. Property changes only set flags. Update waits until loading is due, then Refresh loads
 * the figure and starts its animation, in that order, because a new figure needs its animation
 * started again. Render queues Draw, which places the figure in the component's box and draws it
 * directly or, when translucent, by way of a texture.
 */
#include "game/gameplay/skeleton/ComponentSpine.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/MathHelpers.h"
#include "engine/core/Path.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/skeleton/BundleFigure.h"
#include "game/gameplay/skeleton/SpineBatch.h"
#include "game/gameplay/sound/GameSoundManager.h"

#include <utility>

namespace Tavrel
{
namespace
{
constexpr size_t GuidLength = 32;
constexpr int FramesForPictures = 2; // for the pictures that the screen shows next to it
constexpr float SecondsBetweenAnimations = 0.1f;

const RegisterComponentType<ComponentSpine, ComponentVisual> registration("ComponentSpine");

const DefSprite* FindSprite(const AsciiString& reference)
{
    // The GUID is the end of the text: a reference of 42 characters is read from position 10. Null
    // makes the callers use the component's own file names.
    if (reference.GetLength() < GuidLength || !GetDefDatabase())
        return nullptr;
    return GetDefs<DefSprite>().Find(Guid::FromString(reference.Substring(reference.GetLength() - GuidLength)));
}
}

void ComponentSpine::SetDefSprite(const DefSprite* sprite)
{
    defSprite = sprite ? "DefSprite " + sprite->GetGuid().ToString("") : AsciiString();
    // OnPropertyChanged ignores changes until the component is loaded, so the reload is requested
    // here as well.
    needsReload = true;
    Wake();
}

void ComponentSpine::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    for (const Property<AsciiString>* file : {&spineFile, &spineFileSkel, &spineSkin, &defSprite})
        needsReload |= &property == file;
    // If the files change while the component is hidden, the old figure isn't drawn any more. If
    // they change while it is shown, the old one stays until the new one is loaded.
    isOutdated |= needsReload && !IsShown();
    needsRestart |= &property == &animation || &property == &loop;
    if (&property == &play && play)
    {
        // This property works like a button: it goes back to false at once, so that it can be set
        // again.
        needsRestart = true;
        play = false;
    }
}

UIPropertyMapEntryGeneric* ComponentSpine::GetStandardProperty(int kind)
{
    return kind == 4 ? &play : ComponentVisual::GetStandardProperty(kind);
}

bool ComponentSpine::GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const
{
    if (key == "componentSpineAnimations")
        values = GetSpineAnimationNames(spineFile, spineFileSkel);
    else if (key == "componentSpineSkins")
        values = GetSpineSkinNames(spineFile);
    else
        return ComponentVisual::GetDropDownValues(key, values);
    return true;
}

// If somebody else uses the figure, workers load it.
bool ComponentSpine::IsTimeToLoad()
{
    const DefSprite* sprite = FindSprite(defSprite);
    const SmartPtr<BundleFigure> figureFile =
        sprite ? BundleFigure::Get({sprite->filename, sprite->filenameSkel, sprite->skin})
               : BundleFigure::Get({spineFile, spineFileSkel, spineSkin});
    // There is nothing to wait for: either no file is named, or the data is already there.
    if (!figureFile || figureFile->IsLoaded())
        return true;
    // A figure with users is being loaded for them, so the component waits until that is done.
    // Without users it loads the figure itself when its turn comes.
    return figureFile->GetUserCount() == 0 && loadTurn.HasCome(figure.IsLoaded());
}

bool ComponentSpine::LoadTurn::HasCome(bool isReplacement)
{
    // With nobody waiting, a first figure gets 1 + 2 = 3 and loads at the third call; the next to
    // ask gets 4 and loads one call later. This spreads loading over frames. A replacement with
    // nobody waiting gets 1 and loads at once.
    if (framesLeft == 0)
        framesLeft = ++waiting + (isReplacement ? 0 : FramesForPictures);
    if (framesLeft > 1)
        return --framesLeft, false;
    End();
    return true;
}

void ComponentSpine::LoadTurn::End()
{
    // May be called repeatedly, as the turn is given back only once. Load does so too, because it
    // can come before the turn is over.
    if (std::exchange(framesLeft, 0) > 0)
        --waiting;
}

void ComponentSpine::Update(float seconds)
{
    if (!needsReload || IsTimeToLoad())
        Refresh();
    else
        Wake();
    if (figure.IsLoaded())
    {
        player.Update();
        figure.Update(SpineInstance::AnyFrame, seconds * timeScale);
        if (isPlaying && player.HasEnded())
        {
            // Reset before the event, so that the end of an animation is reported once.
            isPlaying = false;
            animationEndedEvent(*this, animation);
        }
        // At a time scale of 0 the figure stands still and asks for no further updates.
        if (timeScale != 0)
            Wake();
    }
    ComponentVisual::Update(seconds);
}

void ComponentSpine::Refresh()
{
    if (needsReload)
        Load();
    if (needsRestart)
        ApplyAnimation();
    needsRestart = false;
}

void ComponentSpine::Load()
{
    needsReload = false;
    isOutdated = false;
    loadTurn.End();
    figure.Unload();
    const DefSprite* sprite = FindSprite(defSprite);
    // A definition brings its own skin, so the component's skin counts only without one.
    figure.skinOverride = sprite ? AsciiString() : *spineSkin;
    if (sprite)
        figure.LoadFromDefinition(*sprite);
    else if (!spineFile->IsEmpty())
        figure.LoadByNames(spineFile, spineFileSkel);
    figure.SetDefaultMix(SecondsBetweenAnimations);
    player.Bind(&figure, sprite, 0, this);
    needsRestart |= figure.IsLoaded();
    MarkDrawingDirty();
}

void ComponentSpine::ApplyAnimation()
{
    if (!figure.IsLoaded())
        return;
    // An empty name plays nothing and so has no end to report, but its start is still reported.
    isPlaying = !animation->IsEmpty();
    if (isPlaying && !player.Start(animation, loop))
        LogOnce("{0}: the figure has no animation \"{1}\"", GetFullPath(), animation);
    animationStartedEvent(*this, animation);
}

bool ComponentSpine::FindSkeletonPart(std::string_view bone, Vector2& offset)
{
    // Loads a pending figure right away, without waiting for its turn, because the caller needs
    // the answer now.
    Refresh();
    // Draw leaves the size on the screen in the scale. At a scale of one, the offset is in the
    // figure's own units.
    const Vector2 scaleBefore = std::exchange(figure.scale, Vector2::One);
    const bool isFound = figure.GetBonePosition(bone, offset);
    figure.scale = scaleBefore;
    return isFound;
}

void ComponentSpine::Render(DrawList& list)
{
    if (figure.IsLoaded() && !isOutdated)
        list.AddCallback({this, &ComponentSpine::Draw});
}

void ComponentSpine::Draw()
{
    const Vector2 screen = UserInterfaceManager::GetInstance().GetScreenSize();
    const Rectangle box = GetLocalRect();
    const TaggedMatrix& world = GetWorldTransform();
    // A box whose shorter side is 50 shows the figure at its own size: 200 by 100 at a world scale
    // of 1.5 gives 1.5 * 100 / 50 = 3.
    const float size = world.GetScale().x * std::min(box.Width(), box.Height()) / 50;
    const Colour shown = GetDerivedColour();
    // The view's camera is at (0, 0) in the middle of the screen, so positions count from there:
    // (1160, 540) on a 1920x1080 screen becomes (200, 0).
    figure.position = LocalToScreen({(box.left + box.right) / 2, (box.top + box.bottom) / 2}) - screen * 0.5f;
    // Alpha stays full because DrawAsPicture fades the finished picture as a whole.
    figure.tint = Colour::FromBytes(shown.Red() / 2, shown.Green() / 2, shown.Blue() / 2, 255);
    figure.scale = {size, size};
    figure.rotation = world.GetRotationZ() * RadiansPerDegree;
    figure.flipX = flipHorizontal;
    figure.flipY = flipVertical;

    if (shown.Alpha() < 255)
        return DrawAsPicture(screen, shown.Alpha());
    // An opaque figure needs no texture, so the one from an earlier fade is freed.
    picture.reset();
    DrawFigure({{0, 0}, screen, screen.y, 0, true});
}

void ComponentSpine::DrawFigure(const SpineView& view)
{
    // Beginning and flushing here makes the figure appear in the current target before the
    // function returns, which drawing into the picture relies on.
    BeginSpineDrawing();
    DrawSpineInstance(figure, view, 0);
    FlushSpineBatch();
}

// Parts that lie behind others would show through them, such as the jetpack through the hero.
void ComponentSpine::DrawAsPicture(Vector2 screen, uint8_t alpha)
{
    constexpr int Step = 128; // in pixels, so that a growing figure doesn't need a new texture in each frame
    // The result is larger than twice the reach: a reach of 150 gives 300 / 128 = 2, then 3 * 128
    // = 384, and a reach of 192 gives 512.
    const int side = (int(2 * figure.GetReach()) / Step + 1) * Step;
    const Vector2 size = {float(side), float(side)};
    // Whole pixels keep the picture's pixels in line with the screen's. For a figure at (200, 0)
    // on 1920x1080 and a side of 384, the corner is (968, 348).
    const Vector2 corner = {std::round(figure.position.x + (screen.x - size.x) / 2),
                            std::round(figure.position.y + (screen.y - size.y) / 2)};
    if (alpha == 0)
        return;
    if (!picture)
        picture = std::make_unique<RenderTargetRegion>();
    picture->SetRect({0, 0, side, side});
    // The camera is moved to the middle of the picture: 968 + (384 - 1920) / 2 = 200, which is the
    // figure's position again. If rendering fails, the figure isn't shown in this frame.
    if (!picture->Render([&] { DrawFigure({corner + (size - screen) / 2, size, size.y, 0, true}); }))
        return;
    std::array<Vertex, 4> quad = MakeQuad({corner.x, corner.y, corner.x + size.x, corner.y + size.y});
    for (Vertex& vertex : quad)
        vertex.colour.w = alpha;
    DrawList list;
    list.AddFan(quad, {picture->GetTexture(), BlendMode::Alpha, nullptr});
    list.Draw();
}

// "PLAYSOUNDCUE name" plays a sound.
void ComponentSpine::OnSpineEvent(const AsciiString& text)
{
    static const AsciiString Blank = " ";
    const std::vector<AsciiString> words = Tokenize(text, std::span(&Blank, 1), false);
    // The command may be in upper or lower case, and words after the name are ignored. Other texts
    // do nothing.
    if (words.size() >= 2 && words[0].EqualsNoCase(std::string_view("PLAYSOUNDCUE")) && GameSoundManager::GetInstance())
        GameSoundManager::GetInstance()->PlaySound(words[1]);
}

void ComponentSpine::OnSpriteEvent(const DefSpriteSpineEvent& event)
{
    // Events from a sprite definition refer to the sound directly; those without one are silent.
    if (event.soundCue && GameSoundManager::GetInstance())
        GameSoundManager::GetInstance()->PlaySoundDef(event.soundCue.Get());
}
}
