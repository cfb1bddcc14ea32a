#pragma once

#include "game/defs/DefBlocks.h"
#include "game/gameplay/skeleton/SkeletonTrackPlayer.h"

namespace Tavrel
{
class JetpackHero;
struct WorldSprite;

// What the hero carries, each thing a figure of its own on one of his bones: the jetpack, the weapon, what falls off
// him when he dies. Things fly off with the hero's death and come back when he gets up.
class HeroAttachments
{
public:
    explicit HeroAttachments(JetpackHero& hero);
    ~HeroAttachments();

    void Update(float seconds); // once a step
    void Place();               // once a frame, after the hero's own figure

    void ShowWeapon(const DefPowerup& weapon);
    void HideWeapon();
    void PlayOnWeapon(const AsciiString& anim, bool isLooping);
    void PlayOnJetpack(const AsciiString& anim, bool isLooping, int track = 0);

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
        WorldSprite* shadow = nullptr;
        AsciiString bone;
        Vector2 offset;
        float turn = 0; // on its bone
        Vector2 position;
        Vector2 velocity;
        float angle = 0;
        float spin = 0;
        bool hasBounced = false;
        bool isSeenLooseOnly = false; // what falls off him is part of his picture before
        float fade = 1;
        float fadeStep = 0;
    };
    Attachment* Find(std::string_view name);
    Attachment& Add(std::string_view name, const DefSprite& sprite, const AsciiString& bone, bool isInFront);
    void Remove(std::string_view name);
    void Fall(Attachment& attachment, float seconds);

    JetpackHero& hero;
    std::vector<std::unique_ptr<Attachment>> attachments;
};
}
