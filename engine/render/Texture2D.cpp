/*
 * Creates loaded textures and keeps the table of the texture bound to each stage. The table holds
 * plain pointers that don't keep a texture alive, so the destructor clears every stage that still
 * points to it.
 */
#include "engine/render/Texture2D.h"

#include "engine/render/Texture2D_iPhone.h"

namespace Tavrel
{
std::array<Texture2D*, Texture2D::StageCount> Texture2D::stages{};

SmartPtr<Texture2D> Texture2D::Create(const SmartPtr<TextureSource>& source, RescaleMode rescaleMode)
{
    // Loads at once, so that IsLoaded can already tell whether the picture was readable.
    const SmartPtr<Texture2D> texture = iPhone::Texture2D_iPhone::Create(source, false, rescaleMode, true);
    return texture && texture->IsLoaded() ? texture : nullptr;
}

Texture2D::~Texture2D()
{
    for (Texture2D*& stage : stages)
        if (stage == this)
            stage = nullptr;
}

void Texture2D::Bind(int stage)
{
    if (stage >= 0 && stage < StageCount)
        stages[size_t(stage)] = this;
}

void Texture2D::Unbind(int stage)
{
    if (stage >= 0 && stage < StageCount)
        stages[size_t(stage)] = nullptr;
}

Texture2D* Texture2D::GetBound(int stage) { return stage >= 0 && stage < StageCount ? stages[size_t(stage)] : nullptr; }
}
