#pragma once

#include "engine/assets/BundleAssetReference.h"

namespace Tavrel::Bundle
{
// Groups references within a bundle; it has no asset of its own.
class BundleFolder final : public BundleAssetReference
{
};
}
