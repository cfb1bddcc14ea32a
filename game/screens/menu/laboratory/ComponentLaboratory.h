#pragma once

#include "engine/ui/components/ComponentTexture.h"

#include <memory>

namespace Tavrel
{
class LaboratoryMarker;
class LaboratoryScene;

// A round window into the laboratory. It works while it is seen, outside a run, and as long as the player wants it;
// else what lies behind it is seen. A ComponentVisual3d in it follows the node, or the wandering model, of its name,
// and plays "walk" and "rest" with the wanderer.
class ComponentLaboratory final : public ComponentTexture
{
public:
    ComponentLaboratory();
    ~ComponentLaboratory() override;

    Property<float> sharpness{this, "sharpness", 2}; // pixels that are drawn for each one of the screen, to a side

    uint64_t GetSceneSteps() const { return sceneSteps; } // how often it has moved

    void Update(float seconds) override;
    void Render(DrawList& list) override;
    void OnTouchDown(Vector2 point, bool& handled) override; // some things in it mind being touched

protected:
    void BuildQuadVertices(std::vector<Vertex>& corners) const override;

private:
    bool IsWanted() const;
    void MakeScene();
    void PlaceMarkers();
    Vector2 SnapToPixels(Vector2 local) const; // of the screen
    void Draw();

    std::unique_ptr<LaboratoryScene> scene; // made when it is first seen
    std::vector<std::pair<AsciiString, SmartPtr<LaboratoryMarker>>> markers;
    bool wasResting = false;
    SmartPtr<Texture2D> picture;
    Vector2i pictureSize;
    uint64_t sceneSteps = 0;
};
}
