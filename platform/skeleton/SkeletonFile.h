#pragma once

#include "platform/skeleton/SkeletonData.h"

#include <cstddef>
#include <memory>
#include <span>

namespace Skeletal
{

// The packed form of a skeleton. Lengths are multiplied by `scale` on reading. Null, and the reason in `error`, when
// the bytes are damaged or speak of parts that the atlas lacks.
std::unique_ptr<SkeletonData> ReadSkeleton(std::span<const std::byte> bytes, const Atlas& atlas, float scale,
                                           std::string& error);
std::vector<std::byte> WriteSkeleton(const SkeletonData& data);

}
