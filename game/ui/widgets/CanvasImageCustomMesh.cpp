#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"

// An image whose second texture coordinate is the position within the whole image, from 0 to 1, even if its sprite is
// sliced or tiled.
class CanvasImageCustomMesh : public engine::Image {
protected:
  void fill(engine::GraphicMesh& mesh, float pixelsPerUnit) override {
    Image::fill(mesh, pixelsPerUnit);
    if (mesh.vertices.empty()) return;
    engine::Bounds box(mesh.vertices.front().position, mesh.vertices.front().position);
    for (const engine::UiVertex& vertex : mesh.vertices) box.include(vertex.position);
    const engine::Vector3 size = box.size();
    if (size.x == 0 || size.y == 0) return;
    for (engine::UiVertex& vertex : mesh.vertices)
      vertex.uv2 = {(vertex.position.x - box.min.x) / size.x, (vertex.position.y - box.min.y) / size.y};
  }
};

COMPONENT(CanvasImageCustomMesh, engine::Image);
