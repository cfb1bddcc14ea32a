#include <GLES3/gl3.h>

// These replace the driver's functions, so that the benchmarks measure our own work and not software rendering.
// Everything else stays real, including uploads.
void glDrawElements(GLenum, GLsizei, GLenum, const void*) {}
void glClearBufferfv(GLenum, GLint, const GLfloat*) {}
void glBlitFramebuffer(GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {}
