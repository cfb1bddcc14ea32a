#pragma once

#include "game/defs/DefBackground.h"

namespace Tavrel
{
class BackgroundPicture;
class BackgroundPictures;
class GameplayWorld;
struct WorldSprite;

// A piece of scenery placed in a run, with the things on it, which it owns.
class BackgroundChunk
{
public:
    BackgroundChunk(GameplayWorld& world, BackgroundPictures& pictures, const DefBackgroundChunk& definition,
                    int layer);
    ~BackgroundChunk();
    BackgroundChunk(const BackgroundChunk&) = delete;
    BackgroundChunk& operator=(const BackgroundChunk&) = delete;

    void PlaceElements(float height); // once, when its place is known; relative to it
    void Move(Vector2 offset);
    void MoveTo(float y); // for scenery that is fixed to the view
    void OpenHoles();
    void ShowFiguresBetween(float left, float right); // and hide the others

    const DefBackgroundChunk* GetDefinition() const { return definition.Get(); }
    int GetLayer() const { return layer; } // the render layer
    float GetEnd() const { return position.x + width; }
    const std::vector<const BackgroundPicture*>& GetPictures() const { return pictures; }
    const BackgroundPicture* GetTransition() const { return transition; } // may be null

    int id = 0;
    Vector2 position;         // position of its left end
    bool isBeginning = false; // there is nothing before it

private:
    struct Element
    {
        DefRef<DefBackgroundVariantElement> definition;
        Vector2 position;
        bool isHole = false; // hidden until the holes open
        bool isActive = false;
        WorldSprite* sprite = nullptr;
        int entity = 0; // its serial
        int effect = 0;
    };
    bool IsThere(const DefBackgroundChunkElement& element) const;
    static const DefBackgroundElementVariant* ChooseVariant(const DefBackgroundChunkElement& element);
    void AddElement(const DefBackgroundVariantElement& part, Vector2 place, bool isHole);
    void Activate(Element& element);

    GameplayWorld& world;
    DefRef<DefBackgroundChunk> definition;
    const int layer;
    std::vector<const BackgroundPicture*> pictures;
    const BackgroundPicture* transition = nullptr;
    float width = 0;
    std::vector<Element> elements;
};
}
