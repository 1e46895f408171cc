/*
 * Turns sorted draw queues and canvas layers into OpenGL calls. A queue is sorted, its placements
 * and quad indices are written to shared buffers in that order, and runs of matching neighbours
 * then become single calls. Canvas layers inside a queue go through the second `draw`, which
 * handles masks with the stencil buffer. `drawShadows` sends a queue through the same path into a
 * depth texture and leaves that target bound, so `begin` has to come after it and before drawing
 * to the screen or a texture.
 */
#include "engine/graphics/Painter.hpp"

#include "engine/graphics/DrawQueue.hpp"
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Programs.hpp"
#include "engine/graphics/UiDrawList.hpp"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <algorithm>
#include <cstddef>

namespace engine {

Graphics::Statistics Painter::statistics;
bool Painter::invertCulling = false;

namespace {

// OpenGL takes an offset into the bound buffer through a pointer parameter.
const void* at(std::size_t offset) { return reinterpret_cast<const void*>(offset); }

// Buffers that are filled again for each queue.
struct Streams {
  GLuint placements = 0;
  GLuint quadArray = 0, quadVertices = 0, quadIndices = 0;
  GLuint uiArray = 0, uiVertices = 0, uiIndices = 0;
  GLuint boneBuffer = 0, boneTexture = 0;

  static Streams& get() {
    static Streams streams;
    // The buffers are made on first use, because that needs an open graphics device.
    if (streams.placements == 0) streams.make();
    return streams;
  }

private:
  void make() {
    for (GLuint* buffer : {&placements, &quadVertices, &quadIndices, &uiVertices, &uiIndices, &boneBuffer})
      glGenBuffers(1, buffer);
    const auto attribute = [](GLuint index, GLint count, GLenum type, std::size_t stride, std::size_t offset) {
      glEnableVertexAttribArray(index);
      // Byte colours are normalised, so 255 reaches the shader as 1.0. Float attributes pass
      // unchanged.
      glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride), at(offset));
    };
    using Quad = DrawQueue::Vertex;
    glGenVertexArrays(1, &quadArray);
    glBindVertexArray(quadArray);
    glBindBuffer(GL_ARRAY_BUFFER, quadVertices);
    // The vertex array remembers this binding, so it must be bound first. Later refills keep the
    // same buffer names, and the attributes set here stay valid.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, quadIndices);
    attribute(GpuMeshes::Position, 3, GL_FLOAT, sizeof(Quad), offsetof(Quad, position));
    attribute(GpuMeshes::Uv, 2, GL_FLOAT, sizeof(Quad), offsetof(Quad, uv));
    attribute(GpuMeshes::Color, 4, GL_UNSIGNED_BYTE, sizeof(Quad), offsetof(Quad, color));
    glGenVertexArrays(1, &uiArray);
    glBindVertexArray(uiArray);
    glBindBuffer(GL_ARRAY_BUFFER, uiVertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, uiIndices);
    attribute(GpuMeshes::Position, 3, GL_FLOAT, sizeof(UiVertex), offsetof(UiVertex, position));
    attribute(GpuMeshes::Uv, 2, GL_FLOAT, sizeof(UiVertex), offsetof(UiVertex, uv));
    attribute(GpuMeshes::Uv + 1, 2, GL_FLOAT, sizeof(UiVertex), offsetof(UiVertex, uv2));
    attribute(GpuMeshes::Color, 4, GL_FLOAT, sizeof(UiVertex), offsetof(UiVertex, color));
    glGenTextures(1, &boneTexture);
  }
};

// Replaces the whole storage, so the driver need not wait for earlier draws that still read the
// old contents. An index buffer is attached to the vertex array bound at that moment, so callers
// bind theirs first.
template <class T> void stream(GLenum target, GLuint buffer, const std::vector<T>& data) {
  glBindBuffer(target, buffer);
  glBufferData(target, static_cast<GLsizeiptr>(data.size() * sizeof(T)), data.data(), GL_STREAM_DRAW);
}

// A call with 36 indices and 10 instances adds one draw call and 120 triangles.
void count(std::size_t indices, int instances = 1) {
  ++Painter::statistics.drawCalls;
  Painter::statistics.triangles += static_cast<int>(indices / 3) * instances;
}

std::uint32_t keywordsOf(const DrawQueue::Item& item) {
  return (item.firstBone >= 0 ? bit(Keyword::Skinned) : 0) | (item.shadowed ? bit(Keyword::Shadowed) : 0);
}

// Draws one submesh for a run of items whose placements lie next to each other, beginning at
// `firstPlacement`. Returns false without drawing if the mesh or the material cannot be bound.
bool drawMeshes(const DrawQueue::Item& item, std::size_t firstPlacement, int instances) {
  if (!GpuMeshes::bind(*item.mesh) || !Programs::bind(*item.material, keywordsOf(item), item.picture)) return false;
  glBindBuffer(GL_ARRAY_BUFFER, Streams::get().placements);
  // The instanced call below has no parameter for a first instance, so the attribute pointers
  // themselves move to the start of the run. Each row is four floats.
  for (int row = 0; row < 3; ++row)
    glVertexAttribPointer(GpuMeshes::Placement + row,
        4,
        GL_FLOAT,
        GL_FALSE,
        sizeof(DrawQueue::Placement),
        at(firstPlacement * sizeof(DrawQueue::Placement) + row * sizeof(Vector4)));
  if (item.firstBone >= 0) Programs::setFirstBone(item.firstBone);
  const SubMesh part = item.mesh->part(static_cast<int>(item.subMesh));
  // Front faces are clockwise. Mirroring reverses that and so does `invertCulling`; when both
  // apply they cancel out.
  glFrontFace(item.mirrored != Painter::invertCulling ? GL_CCW : GL_CW);
  glDrawElementsInstanced(GL_TRIANGLES,
      static_cast<GLsizei>(part.indexCount),
      GL_UNSIGNED_INT,
      at(part.firstIndex * sizeof(std::uint32_t)),
      instances);
  count(part.indexCount, instances);
  return true;
}

// Items with bones stay alone, because a call has just one first bone. Canvas layers stay alone
// because they issue calls of their own.
bool goTogether(const DrawQueue::Item& a, const DrawQueue::Item& b) {
  return a.material == b.material && a.picture == b.picture && a.mesh == b.mesh && a.subMesh == b.subMesh &&
         a.mirrored == b.mirrored && a.shadowed == b.shadowed && !a.ui && !b.ui && a.firstBone < 0 && b.firstBone < 0;
}

}  // namespace

bool Painter::begin(RenderTexture* target, const Rect& pixels) {
  Programs::setSamples(target ? 1 : GpuDevice::samples());
  if (!target)
    GpuDevice::bindScreen();
  else if (!GpuTextures::bindTarget(*target))
    return false;
  const auto x = static_cast<GLint>(pixels.x), y = static_cast<GLint>(pixels.y);
  const auto width = static_cast<GLsizei>(pixels.width), height = static_cast<GLsizei>(pixels.height);
  glViewport(x, y, width, height);
  glScissor(x, y, width, height);
  // The viewport does not limit `glClear`, but the scissor rectangle does, so clearing stays
  // within this part.
  glEnable(GL_SCISSOR_TEST);
  return true;
}

void Painter::drawShadows(DrawQueue& queue, const WorldBlock& world) {
  static GLuint frameBuffer = 0, map = 0;
  glActiveTexture(GL_TEXTURE0 + shadowTextureUnit);
  if (map == 0) {
    glGenTextures(1, &map);
    glBindTexture(GL_TEXTURE_2D, map);
    glTexImage2D(GL_TEXTURE_2D,
        0,
        GL_DEPTH_COMPONENT24,
        shadowMapSize,
        shadowMapSize,
        0,
        GL_DEPTH_COMPONENT,
        GL_UNSIGNED_INT,
        nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // Sampling gives the result of a depth comparison instead of the depth, and linear filtering
    // can blend neighbouring results into softer edges.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glGenFramebuffers(1, &frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map, 0);
    // The frame buffer has depth alone, so there is no colour attachment to write or read.
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
  }
  // The map must not be bound for reading while it is being drawn into.
  glBindTexture(GL_TEXTURE_2D, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
  glViewport(0, 0, shadowMapSize, shadowMapSize);
  // Both a scissor rectangle and a closed depth mask would restrict the clear.
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  Programs::setCastingShadows(true);
  draw(queue, world);
  Programs::setCastingShadows(false);
  // `draw` may have selected the texture unit for bones, so the unit is chosen again.
  glActiveTexture(GL_TEXTURE0 + shadowTextureUnit);
  glBindTexture(GL_TEXTURE_2D, map);
}

void Painter::clear(bool color, bool depth, const Color& background) {
  // `glClear` obeys the write masks, and earlier drawing may have left some closed.
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glDepthMask(GL_TRUE);
  glStencilMask(0xff);
  glClearColor(background.r, background.g, background.b, background.a);
  glClear((color ? GL_COLOR_BUFFER_BIT : 0u) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
}

bool Painter::draw(DrawQueue& queue, const WorldBlock& world) {
  if (queue.order.empty()) return true;
  // This reorders the caller's queue, and everything below relies on that order.
  std::sort(queue.order.begin(), queue.order.end());

  // The placements and quads in drawing order, so that neighbours can be drawn in one call.
  static std::vector<DrawQueue::Placement> placements;
  static std::vector<std::uint32_t> indices;
  placements.clear();
  indices.clear();
  for (const DrawQueue::Order& order : queue.order) {
    const DrawQueue::Item& item = queue.items[order.item];
    if (item.mesh) placements.push_back(queue.placements[item.placement]);
    // For quads, `placement` is the first vertex instead of an index into the placements. A value
    // of 8 with two quads gives 8, 9, 10, 8, 10, 11 and then 12, 13, 14, 12, 14, 15.
    for (std::uint32_t quad = 0; quad < item.quadCount; ++quad)
      for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(item.placement + quad * 4 + corner);
  }
  Streams& streams = Streams::get();
  glBindVertexArray(0);
  stream(GL_ARRAY_BUFFER, streams.placements, placements);
  if (!queue.boneRows.empty()) {
    stream(GL_TEXTURE_BUFFER, streams.boneBuffer, queue.boneRows);
    glActiveTexture(GL_TEXTURE0 + boneTextureUnit);
    glBindTexture(GL_TEXTURE_BUFFER, streams.boneTexture);
    glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, streams.boneBuffer);
  }
  if (!indices.empty()) {
    glBindVertexArray(streams.quadArray);
    stream(GL_ARRAY_BUFFER, streams.quadVertices, queue.vertices);
    stream(GL_ELEMENT_ARRAY_BUFFER, streams.quadIndices, indices);
  }
  Programs::setWorld(world);

  constexpr int portion = 20'000;  // triangles
  // Counts from the last early draw. Runs of 12,000 and 9,000 triangles pass the portion together,
  // and counting starts again.
  int drawnEarly = statistics.triangles;
  std::size_t placement = 0, index = 0;
  bool all = true;
  for (std::size_t i = 0; i < queue.order.size();) {
    const DrawQueue::Item& item = queue.items[queue.order[i].item];
    std::size_t next = i + 1, quads = item.quadCount;
    // Just neighbours are merged, so the sorted order holds. Items of 10, 5 and 1 quads become one
    // call with 96 indices.
    while (next < queue.order.size() && goTogether(item, queue.items[queue.order[next].item]))
      quads += queue.items[queue.order[next++].item].quadCount;
    const int together = static_cast<int>(next - i);
    if (item.ui) {
      draw(*item.ui, world);
    } else if (item.mesh) {
      // The call stands before `all`, so later meshes are still drawn after a failure. The
      // position moves on either way, or the following runs would use the wrong placements.
      all = drawMeshes(item, placement, together) && all;
      placement += static_cast<std::size_t>(together);
    } else if (quads > 0) {
      if (Programs::bind(*item.material, keywordsOf(item), item.picture)) {
        glBindVertexArray(streams.quadArray);
        glFrontFace(invertCulling ? GL_CCW : GL_CW);
        glDrawElements(
            GL_TRIANGLES, static_cast<GLsizei>(quads * 6), GL_UNSIGNED_INT, at(index * sizeof(std::uint32_t)));
        count(quads * 6);
      }
      // Skipped quads also have indices in the buffer, so the position advances even if binding
      // failed.
      index += quads * 6;
    }
    if (statistics.triangles - drawnEarly > portion) {
      GpuDevice::drawEarly();
      drawnEarly = statistics.triangles;
    }
    i = next;
  }
  return all;
}

void Painter::draw(const UiLayer& layer, const WorldBlock& world) {
  const UiDrawList& list = *layer.list;
  if (list.batches.empty() || list.indices.empty()) return;
  static const Asset<Material> standard = Material::create("UI");
  static const std::int32_t stencilCompare = Graphics::propertyId("_StencilComp");
  constexpr float notEqual = 6;

  Programs::setWorld(world);
  const Streams& streams = Streams::get();
  // Has to be bound before the index buffer is filled, since that binding belongs to the vertex
  // array.
  glBindVertexArray(streams.uiArray);
  stream(GL_ARRAY_BUFFER, streams.uiVertices, list.vertices);
  stream(GL_ELEMENT_ARRAY_BUFFER, streams.uiIndices, list.indices);
  bool masked = false;
  for (const UiDrawList::Batch& batch : list.batches) {
    if (batch.indexCount == 0) continue;
    const Material& material = batch.material ? *batch.material : *standard;
    const std::uint32_t keywords = bit(Keyword::Ui) | (batch.mask ? bit(Keyword::Cutout) : 0);
    if (!Programs::bind(material, keywords, batch.texture.get())) continue;
    // Comes after the bind, so that this setting has the last word on the depth test.
    if (!layer.camera) glDisable(GL_DEPTH_TEST);
    // The stencil buffer is cleared just once for a layer, and not at all if no batch is a mask.
    if (batch.mask && !masked) {
      glStencilMask(0xff);
      glClear(GL_STENCIL_BUFFER_BIT);
      masked = true;
    }
    if (batch.maskDepth > 0 || batch.mask) {
      const bool outside = batch.outside || material.getFloat(stencilCompare) == notEqual;
      // The batch that closes a mask undoes what the first one has written to the stencil buffer.
      const int level = batch.maskDepth + (batch.mask < 0 ? 1 : 0);
      glEnable(GL_STENCIL_TEST);
      // A mask opened at depth 0 tests for 0 and raises its pixels to 1. Contents at depth 1 test
      // for 1, or for 0 if they show outside the mask. The closing batch at depth 0 tests for 1
      // and lowers the pixels to 0 again.
      glStencilFunc(GL_EQUAL, outside ? std::max(0, level - 1) : level, 0xff);
      glStencilOp(GL_KEEP, GL_KEEP, batch.mask > 0 ? GL_INCR : batch.mask < 0 ? GL_DECR : GL_KEEP);
    } else {
      glDisable(GL_STENCIL_TEST);
    }
    // An opening mask may show its own picture while it marks pixels. Hidden and closing ones
    // change the stencil buffer alone.
    const GLboolean seen = !(batch.mask && (batch.hidden || batch.mask < 0));
    glColorMask(seen, seen, seen, seen);
    glDrawElements(GL_TRIANGLES,
        static_cast<GLsizei>(batch.indexCount),
        GL_UNSIGNED_INT,
        at(batch.firstIndex * sizeof(std::uint32_t)));
    count(batch.indexCount);
  }
  // Later drawing must not inherit the mask state, which was set here directly and not through
  // Programs.
  glDisable(GL_STENCIL_TEST);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  Programs::forget();
}

}  // namespace engine
