#pragma once

#include "engine/ui/components/ComponentTexture.h"

#include <memory>

namespace Tavrel
{
class LaboratoryMarker;
class LaboratoryScene;

// A round window into the laboratory. It only works while it is visible. If the player switches it off, the layout
// behind it shows. A ComponentVisual3d inside follows the node or the wandering model of the same name, and plays
// "walk" and "rest" when the wanderer does, but rests only where the window shows it.
class ComponentLaboratory final : public ComponentTexture
{
public:
    ComponentLaboratory();
    ~ComponentLaboratory() override;

    Property<float> sharpness{this, "sharpness", 2}; // width and height of the picture, compared with the screen

    uint64_t GetSceneSteps() const { return sceneSteps; } // number of updates

    void Update(float seconds) override;
    void Render(DrawList& list) override;
    void OnTouchDown(Vector2 point, bool& handled) override; // some things react

protected:
    void BuildQuadVertices(std::vector<Vertex>& corners) const override;

private:
    bool IsWanted() const;
    void MakeScene();
    void PlaceMarkers();
    Vector2 SnapToPixels(Vector2 local) const; // of the screen
    void Draw();

    std::unique_ptr<LaboratoryScene> scene; // created when it is first visible
    std::vector<std::pair<AsciiString, SmartPtr<LaboratoryMarker>>> markers;
    bool wasResting = false;
    SmartPtr<Texture2D> picture;
    Vector2i pictureSize;
    Vector2i lastWantedSize;
    uint64_t sceneSteps = 0;
};
}
