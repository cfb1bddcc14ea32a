#pragma once

#include "game/defs/DefBlocks.h"
#include "game/gameplay/skeleton/SkeletonTrackPlayer.h"

namespace Tavrel
{
class JetpackHero;
struct WorldSprite;

// Figures attached to the hero's bones: the jetpack, the weapon, and things that fall off when he dies. They come back
// when he revives.
class HeroAttachments
{
public:
    explicit HeroAttachments(JetpackHero& hero);
    ~HeroAttachments();

    void Update(float seconds); // once per step
    void Place();               // once per frame, after the hero's own figure

    void PlayOnJetpack(const AsciiString& anim, bool isLooping); // ignored while it is loose
    void ShowIdleJetpack();
    void SetJetpackSpeed(float speed);       // speed of its animation
    SpineInstance* GetJetpackFigure() const; // may be null
    void ShowWeapon(const DefPowerup& weapon);
    void HideWeapon();
    void PlayOnWeapon(const AsciiString& anim, bool isLooping);

    void ComeLoose();
    void Return();
    void Attach(); // at once

    bool GetPoint(const AsciiString& bone, Vector2& point) const;

private:
    enum class State
    {
        Attached,
        Loose,
        AtRest,
        Returning
    };
    struct Attachment
    {
        AsciiString name;
        State state = State::Attached;
        WorldSprite* sprite = nullptr;
        WorldSprite* shadow = nullptr; // only while detached
        SkeletonTrackPlayer player;
        AsciiString bone;
        Vector2 offset;
        Vector2 shadowOffset;
        float height = 0; // height of its middle above the floor
        float turn = 0;   // relative to its bone
        Vector2 position;
        Vector2 velocity;
        float angle = 0;
        float spin = 0;
        bool hasBounced = false;
        float fade = 0; // opacity of the shadow; also the remaining way back
        float fadeStep = 0;
    };
    Attachment* Find(std::string_view name) const;
    Attachment& Add(std::string_view name, const DefSprite& sprite, const AsciiString& bone);
    void Remove(std::string_view name);
    void AddDieSprites();
    void RemoveDieSprites();
    void ShowOnBody(const AsciiString& slot, bool isShown);
    bool IsJetpackSeen() const;

    void Throw(Attachment& attachment);
    void Fall(Attachment& attachment, float seconds);
    void Bounce(Attachment& attachment, float seconds);
    void Approach(Attachment& attachment);
    void PlaceShadow(Attachment& attachment);

    JetpackHero& hero;
    std::vector<std::unique_ptr<Attachment>> attachments;
};
}
