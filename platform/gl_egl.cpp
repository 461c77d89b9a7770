#include "platform/gl.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GL/gl.h>
#include <GL/glu.h>
#include <malloc.h>

#include <array>
#include <deque>
#include <memory>
#include <vector>

#include "platform/font.h"

namespace platform::gl {
namespace {

// The buffer is finer than the picture and averaged down: drawn one pixel wide, the outlines of small characters would
// cover the characters themselves. In a large picture they wouldn't, and there each pixel costs time.
constexpr int kFinest = 3, kCoarsest = 2;
constexpr int kMostPixels = 2'000'000;  // of the buffer, for the finest

int Finer(int width, int height) {
  return width * height <= kMostPixels / (kFinest * kFinest) ? kFinest : kCoarsest;
}

// Opened once and never ended: the driver loses memory each time it is loaded anew.
EGLDisplay display = EGL_NO_DISPLAY;

struct Surface {
  EGLConfig config = nullptr;
  EGLContext context = EGL_NO_CONTEXT;
  EGLSurface buffer = EGL_NO_SURFACE;
  int width = 0, height = 0;     // of the picture
  int finer = kFinest;           // pixels of the buffer for one of the picture, in both directions
  std::vector<uint32_t> pixels;  // of the buffer, kept from frame to frame
};
Surface surface;

bool OpenDriver() {
  for (EGLDisplay found : {eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr),
                           eglGetDisplay(EGL_DEFAULT_DISPLAY)}) {
    if (!eglInitialize(found, nullptr, nullptr)) continue;
    display = found;
    return true;
  }
  return false;
}

bool OpenContext() {
  // Frames are large. The C library would hand their memory back to the system each time, which costs more than
  // drawing.
  mallopt(M_TRIM_THRESHOLD, 512 << 20);
  mallopt(M_MMAP_THRESHOLD, 32 << 20);  // the most that it takes

  if (display == EGL_NO_DISPLAY && !OpenDriver()) return false;
  const EGLint wanted[] = {EGL_SURFACE_TYPE,
                           EGL_PBUFFER_BIT,
                           EGL_RENDERABLE_TYPE,
                           EGL_OPENGL_BIT,
                           EGL_RED_SIZE,
                           8,
                           EGL_GREEN_SIZE,
                           8,
                           EGL_BLUE_SIZE,
                           8,
                           EGL_ALPHA_SIZE,  // else the driver converts every pixel that is read
                           8,
                           EGL_DEPTH_SIZE,
                           1,
                           EGL_NONE};
  EGLint found = 0;
  if (!eglBindAPI(EGL_OPENGL_API) || !eglChooseConfig(display, wanted, &surface.config, 1, &found)) return false;
  if (found == 0) return false;
  surface.context = eglCreateContext(display, surface.config, EGL_NO_CONTEXT, nullptr);
  return surface.context != EGL_NO_CONTEXT;
}

bool OpenBuffer(int width, int height) {
  const int finer = Finer(width, height);
  const EGLint size[] = {EGL_WIDTH, width * finer, EGL_HEIGHT, height * finer, EGL_NONE};
  const EGLSurface buffer = eglCreatePbufferSurface(display, surface.config, size);
  if (buffer == EGL_NO_SURFACE) return false;
  const bool current = eglMakeCurrent(display, buffer, buffer, surface.context);
  if (surface.buffer != EGL_NO_SURFACE) eglDestroySurface(display, surface.buffer);
  surface.buffer = buffer;
  surface.width = width;
  surface.height = height;
  surface.finer = finer;
  surface.pixels.resize(static_cast<size_t>(width) * height * finer * finer);
  return current;
}

// The outline of a glyph as closed lines, in em.
using Vertex = std::array<double, 3>;
struct Contours {
  double unitsPerEm;
  std::vector<std::vector<Vertex>> all;

  Vertex Em(double x, double y) const { return {x / unitsPerEm, y / unitsPerEm, 0}; }
};

int StartContour(const FT_Vector* to, void* user) {
  auto& contours = *static_cast<Contours*>(user);
  contours.all.push_back({contours.Em(to->x, to->y)});
  return 0;
}

int AddLine(const FT_Vector* to, void* user) {
  auto& contours = *static_cast<Contours*>(user);
  contours.all.back().push_back(contours.Em(to->x, to->y));
  return 0;
}

// The display font has curves with one control point only.
int AddCurve(const FT_Vector* control, const FT_Vector* to, void* user) {
  constexpr int kPieces = 6;
  auto& contours = *static_cast<Contours*>(user);
  const Vertex from = contours.all.back().back();
  const Vertex middle = contours.Em(control->x, control->y), end = contours.Em(to->x, to->y);
  for (int i = 1; i <= kPieces; ++i) {
    const double t = static_cast<double>(i) / kPieces, a = (1 - t) * (1 - t), b = 2 * t * (1 - t), c = t * t;
    contours.all.back().push_back(
        {a * from[0] + b * middle[0] + c * end[0], a * from[1] + b * middle[1] + c * end[1], 0});
  }
  return 0;
}

int AddCubic(const FT_Vector*, const FT_Vector*, const FT_Vector* to, void* user) {
  return AddLine(to, user);
}

void DrawLines(const Contours& contours) {
  glBegin(GL_LINES);
  for (const std::vector<Vertex>& contour : contours.all) {
    for (size_t i = 0; i < contour.size(); ++i) {
      glVertex3dv(contour[i].data());
      glVertex3dv(contour[(i + 1) % contour.size()].data());
    }
  }
  glEnd();
}

// Where contours cross, the tessellator asks for a new corner.
void Combine(const GLdouble at[3], void* [4], const GLfloat[4], void** made, void* user) {
  auto& corners = *static_cast<std::deque<Vertex>*>(user);
  *made = corners.emplace_back(Vertex{at[0], at[1], at[2]}).data();
}

void Ignore(GLboolean) {}

void DrawFilled(Contours& contours) {
  std::deque<Vertex> corners;
  const std::unique_ptr<GLUtesselator, void (*)(GLUtesselator*)> tessellator(gluNewTess(), gluDeleteTess);
  GLUtesselator* const tess = tessellator.get();
  gluTessCallback(tess, GLU_TESS_BEGIN, reinterpret_cast<_GLUfuncptr>(glBegin));
  gluTessCallback(tess, GLU_TESS_END, reinterpret_cast<_GLUfuncptr>(glEnd));
  gluTessCallback(tess, GLU_TESS_VERTEX, reinterpret_cast<_GLUfuncptr>(glVertex3dv));
  gluTessCallback(tess, GLU_TESS_COMBINE_DATA, reinterpret_cast<_GLUfuncptr>(Combine));
  gluTessCallback(tess, GLU_TESS_EDGE_FLAG, reinterpret_cast<_GLUfuncptr>(Ignore));  // with it, triangles only
  gluTessProperty(tess, GLU_TESS_WINDING_RULE, GLU_TESS_WINDING_NONZERO);
  gluTessNormal(tess, 0, 0, 1);
  gluTessBeginPolygon(tess, &corners);
  for (std::vector<Vertex>& contour : contours.all) {
    gluTessBeginContour(tess);
    for (Vertex& corner : contour) gluTessVertex(tess, corner.data(), corner.data());
    gluTessEndContour(tess);
  }
  gluTessEndPolygon(tess);
}

// Each pixel of the picture from a square of the buffer.
template <int finer>
void Average(Image& picture) {
  const size_t fineWidth = static_cast<size_t>(surface.width) * finer;
  uint32_t* to = picture.Pixels();
  for (int y = surface.height - 1; y >= 0; --y) {  // OpenGL counts rows from the bottom
    const uint32_t* square = surface.pixels.data() + y * finer * fineWidth;
    for (int x = 0; x < surface.width; ++x, square += finer) {
      uint32_t redBlue = 0, green = 0;  // sums of nine values at most, 12 bits
      for (int row = 0; row < finer; ++row) {
        for (int column = 0; column < finer; ++column) {
          const uint32_t pixel = square[row * fineWidth + column];
          redBlue += pixel & 0xFF00FF;
          green += pixel >> 8 & 0xFF;
        }
      }
      constexpr uint32_t kAll = finer * finer;
      *to++ = 0xFF000000 | (redBlue >> 16) / kAll << 16 | green / kAll << 8 | (redBlue & 0xFFFF) / kAll;
    }
  }
}

}  // namespace

bool Open(int width, int height) {
  if (width <= 0 || height <= 0) return false;
  if (surface.context == EGL_NO_CONTEXT && !OpenContext()) {
    Close();
    return false;
  }
  if ((width != surface.width || height != surface.height) && !OpenBuffer(width, height)) {
    Close();
    return false;
  }
  glViewport(0, 0, width * surface.finer, height * surface.finer);
  glScissor(0, 0, width * surface.finer, height * surface.finer);
  return true;
}

void Close() {
  if (surface.context != EGL_NO_CONTEXT) {
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (surface.buffer != EGL_NO_SURFACE) eglDestroySurface(display, surface.buffer);
    eglDestroyContext(display, surface.context);
  }
  surface = {};
}

bool Glyph(char code, bool filled) {
  Contours contours{};
  FT_Outline* const outline = SubstituteOutline(code, contours.unitsPerEm);
  if (!outline) return false;
  const FT_Outline_Funcs steps{StartContour, AddLine, AddCurve, AddCubic, 0, 0};
  FT_Outline_Decompose(outline, &steps, &contours);
  filled ? DrawFilled(contours) : DrawLines(contours);
  return true;
}

Picture Swap() {
  if (surface.buffer == EGL_NO_SURFACE) return nullptr;
  glReadPixels(0, 0, surface.width * surface.finer, surface.height * surface.finer, GL_BGRA,
               GL_UNSIGNED_INT_8_8_8_8_REV, surface.pixels.data());
  auto picture = std::make_shared<Image>(surface.width, surface.height);
  surface.finer == kFinest ? Average<kFinest>(*picture) : Average<kCoarsest>(*picture);
  return picture;
}

}  // namespace platform::gl
