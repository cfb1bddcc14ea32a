#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"
#include "engine/render/Texture2D.h"

#include <vector>

namespace Tavrel::Bundle
{
// A 3D model as read from its file, before it gets its textures and animations.
class ModelContent : public RefCountedBase
{
public:
    // Called in this order, on the worker that has read the model
    virtual std::vector<AsciiString> GetTextureNames() const = 0; // textures of its materials
    virtual bool IsAnimated() const { return false; }
    virtual void SetTexture(const AsciiString& name, const SmartPtr<Texture2D>& texture) = 0; // null if it is missing
    virtual void AddAnimation(const SmartPtr<RefCountedBase>&) {}                             // from readAnimation
    virtual void Finish() {}
};

struct ModelSettings
{
    bool translateBinModel = true;            // applies the places of its nodes to the vertices of a static model
    bool crowdRender = false;                 // prepares a skinned model to be drawn many times
    std::vector<AsciiString> animations = {}; // by their keys
};

// How model files are read, on workers. engine/models fills this in before main; the functions return null for a file
// that can't be read.
struct ModelReaders
{
    SmartPtr<ModelContent> (*readModel)(const AsciiString& path, const ModelSettings& settings) = nullptr;
    SmartPtr<RefCountedBase> (*readAnimation)(const AsciiString& path) = nullptr;
};

inline constinit ModelReaders modelReaders;
}
