#pragma once

#include "engine/ui/components/ComponentTexture.h"

#include <memory>

namespace Tavrel
{
class LaboratoryScene;

// A round window into the laboratory. It works while it is seen, outside a run, and as long as the player wants it;
// else what lies behind it is seen.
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
    void Draw();

    std::unique_ptr<LaboratoryScene> scene; // made when it is first seen
    SmartPtr<Texture2D> picture;
    Vector2i pictureSize;
    uint64_t sceneSteps = 0;
};
}
