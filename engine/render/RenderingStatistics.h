#pragma once

#include "engine/render/DiagnosticData.h"

namespace Tavrel
{
// Counts what the GPU has to do, for the whole program: the interface, the run and models. Create it while there is a
// renderer.
class RenderingStatistics final : public DiagnosticDataPublisher
{
public:
    RenderingStatistics();
    ~RenderingStatistics() override;

    void PublishBuild() override;  // the driver
    void PublishValues() override; // since the last time

private:
    int passes = 0;
    int draws = 0;
};
}
