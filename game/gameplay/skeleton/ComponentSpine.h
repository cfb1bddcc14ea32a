#pragma once

#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/RenderTargetRegion.h"
#include "game/gameplay/skeleton/SkeletonTrackPlayer.h"

#include <memory>

namespace Tavrel
{
// Shows an animated figure in the middle of its rectangle, scaled so that 100 skeleton units fill the shorter side.
class ComponentSpine : public ComponentVisual, private SpineEventListener
{
public:
    // Files, without their extensions, or the record that names them
    Property<AsciiString> spineFile{this, "spineFile"};
    Property<AsciiString> spineFileSkel{this, "spineFileSkel"};
    Property<AsciiString> spineSkin{this, "spineSkin"};
    Property<AsciiString> defSprite{this, "defSprite"}; // any text ending with the record's guid

    // Playing
    Property<AsciiString> animation{this, "animation"};
    Property<bool> keepAspect{this, "keepAspect", true};
    Property<float> animationFraction{this, "animationFraction", 0};
    Property<float> timeScale{this, "timeScale", 0}; // 0: stands still
    Property<bool> manualPlayback{this, "manualPlayback", false};
    Property<bool> flipHorizontal{this, "flipHorizontal", false};
    Property<bool> flipVertical{this, "flipVertical", false};
    Property<bool> play{this, "play", false}; // restarts the animation, then resets itself
    Property<bool> loop{this, "loop", false};

    ComponentEvent<const AsciiString&> animationStartedEvent{this, "OnSpineAnimationStartedEvent"};
    ComponentEvent<const AsciiString&> animationEndedEvent{this, "OnSpineAnimationFinishedEvent"}; // not for loops

    void SetDefSprite(const DefSprite* sprite);                    // null: back to the files
    bool FindSkeletonPart(std::string_view bone, Vector2& offset); // a bone's offset from the middle, unscaled

    UIPropertyMapEntryGeneric* GetStandardProperty(int kind) override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;
    void Update(float seconds) override;
    void Render(DrawList& list) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    bool IsTimeToLoad(); // asked once a frame

    // Loading a skeleton takes milliseconds. If several appear at once, each is loaded in its own frame, after the
    // pictures next to them. One that replaces another doesn't wait for pictures, since the texts change at once.
    class LoadTurn
    {
    public:
        ~LoadTurn() { End(); }
        bool HasCome(bool isReplacement);
        void End();

    private:
        static inline int waiting = 0;
        int framesLeft = 0; // 0: doesn't wait
    };

    void Refresh(); // applies changed properties
    void Load();
    void ApplyAnimation();
    void Draw();
    void DrawFigure(const SpineView& view);
    void DrawAsPicture(Vector2 screen, uint8_t alpha);
    void OnSpineEvent(const AsciiString& text) override;
    void OnSpriteEvent(const DefSpriteSpineEvent& event) override;

    SpineInstance figure;
    std::unique_ptr<RenderTargetRegion> picture; // exists while the figure is translucent
    SkeletonTrackPlayer player;
    LoadTurn loadTurn;
    bool needsReload = true;
    bool isOutdated = false; // changed while it was hidden: the old figure doesn't appear again
    bool needsRestart = true;
    bool isPlaying = false; // until the end has been reported
};
}
