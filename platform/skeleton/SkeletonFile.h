#pragma once

#include "platform/skeleton/SkeletonData.h"

#include <cstddef>
#include <memory>
#include <span>

namespace Skeletal
{

// The binary form of a skeleton. Reading multiplies lengths by `scale`. Null, with the reason in `error`, if the bytes
// are damaged or name parts that the atlas doesn't have.
std::unique_ptr<SkeletonData> ReadSkeleton(std::span<const std::byte> bytes, const Atlas& atlas, float scale,
                                           std::string& error);
std::vector<std::byte> WriteSkeleton(const SkeletonData& data);

}
