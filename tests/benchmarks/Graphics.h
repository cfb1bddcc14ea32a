#pragma once

// Starts the engine's renderer on an off-screen window of 1280 x 720 pixels, once for all benchmarks.
bool StartGraphics();
