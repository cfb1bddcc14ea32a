#include <GLES3/gl3.h>

// Stand in for the driver's own, so that the benchmarks measure our work and not the drawing of pixels on the
// processor. Everything else, uploads too, stays real.
void glDrawElements(GLenum, GLsizei, GLenum, const void*) {}
void glClearBufferfv(GLenum, GLint, const GLfloat*) {}
void glBlitFramebuffer(GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {}
