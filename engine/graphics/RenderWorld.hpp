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

// All that is active and enabled and has to do with drawing.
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
  // The newest that lights one of these layers; none: it is dark but for the ambient light.
  static const Light* light(std::int32_t cullingMask);

  static void drawNextFrame(const Asset<Mesh>& mesh,
      int subMesh,
      const Matrix4& placement,
      const Asset<Material>& material,
      int layer,
      Ref<Camera> camera);

  // Moves particles and chooses levels of detail.
  static void stepFrame();
  // What has consequences without being seen: the cameras' callbacks, what they see, and their own targets.
  static void lookFrame();
  // Draws all cameras and canvases to the screen's picture, once for each frame.
  static void showFrame();
  // One camera; with `paint` its picture is drawn, too.
  static void draw(Camera& camera, bool paint);
  // Counts frames from 1.
  static std::int32_t frame();

private:
  // Returns what the sun sees.
  static Matrix4 drawShadows(const Light& sun, std::int32_t cullingMask, WorldBlock& block);
};

}  // namespace engine
