#include <GLES3/gl3.h>

// Stands in for the driver's own, so that the benchmarks measure our work and not the drawing of pixels on the
// processor. Everything else, uploads too, stays real.
void glDrawElements(GLenum, GLsizei, GLenum, const void*) {}
