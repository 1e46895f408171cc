#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <vector>

namespace engine {

class Camera;
class Light;
class LodGroup;
class Material;
class Mesh;
class Renderer;
struct WorldBlock;

// All active and enabled components that take part in drawing.
class RenderWorld {
public:
  static void add(Renderer& renderer);
  static void remove(Renderer& renderer);
  static void add(Camera& camera);
  static void remove(Camera& camera);
  static void add(Light& light);
  static void remove(Light& light);
  static void add(LodGroup& group);
  static void remove(LodGroup& group);
  // Returns the light enabled last whose mask shares a layer with `cullingMask`. If it is null, there is only ambient
  // light.
  static const Light* light(std::int32_t cullingMask);

  static void drawNextFrame(const Asset<Mesh>& mesh,
      int subMesh,
      const Matrix4& placement,
      const Asset<Material>& material,
      int layer,
      Ref<Camera> camera);

  // Moves particles and chooses levels of detail.
  static void stepFrame();
  // Does what has an effect even if nobody looks at the screen: calls the cameras' callbacks, and draws those that
  // have a target of their own.
  static void lookFrame();
  // Draws all cameras and canvases to the screen's picture, once for each frame.
  static void showFrame();
  // Processes one camera. Its picture is drawn only if `paint` is true.
  static void draw(Camera& camera, bool paint);

private:
  static void paint(Camera& camera);
  // Returns the matrix of the sun's view.
  static Matrix4 drawShadows(const Light& sun, std::int32_t cullingMask, WorldBlock& block);
};

}  // namespace engine
