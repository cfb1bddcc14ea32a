#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"
#include "engine/render/Texture2D.h"

#include <vector>

namespace Tavrel::Bundle
{
// A 3D model as its file gives it, before it has its textures and animations.
class ModelContent : public RefCountedBase
{
public:
    // Called in this order on the worker that has read it
    virtual std::vector<AsciiString> GetTextureNames() const = 0; // of its materials
    virtual bool IsAnimated() const { return false; }
    virtual void SetTexture(const AsciiString& name, const SmartPtr<Texture2D>& texture) = 0; // none when it is missing
    virtual void AddAnimation(const SmartPtr<RefCountedBase>&) {}                             // from readAnimation
    virtual void Finish() {}
};

struct ModelSettings
{
    bool translateBinModel = true;            // moves the vertices of a static model where its nodes are
    bool crowdRender = false;                 // prepares a skinned model for being drawn many times
    std::vector<AsciiString> animations = {}; // by their keys
};

// How the files of models are read. Whoever can do so fills this in before the program's start; on workers, and giving
// nothing for a file that can't be read.
struct ModelReaders
{
    SmartPtr<ModelContent> (*readModel)(const AsciiString& path, const ModelSettings& settings) = nullptr;
    SmartPtr<RefCountedBase> (*readAnimation)(const AsciiString& path) = nullptr;
};

inline constinit ModelReaders modelReaders;
}
