#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/RectTransform.hpp"

#include <memory>

namespace engine {

class Camera;
struct CanvasContents;

// Draws the graphics below it in the order of the tree, later ones on top. A canvas below another canvas only groups
// its graphics, unless `overrideOrder` is set: then it draws them itself, with its own `sortingOrder`.
class Canvas : public Behaviour {
public:
  ENUM_IN_CLASS(Mode,
      std::uint8_t,
      Overlay,  // over everything, in pixels
      Camera,   // fills the screen at a distance in front of a camera
      World)    // in the world, where its transform is

  Canvas();
  ~Canvas() override;

  Mode mode() const { return mode_; }
  void setMode(Mode mode);
  // Null: the enabled camera with the lowest `depth`, which stays the choice until it is disabled.
  Ref<Camera> camera() const { return camera_; }
  void setCamera(Ref<Camera> camera);
  float planeDistance() const { return planeDistance_; }
  void setPlaneDistance(float metres);
  // A canvas with a higher order lies on top. Canvases with the same order follow the tree.
  int sortingOrder() const { return sortingOrder_; }
  void setSortingOrder(int order);
  bool overrideOrder() const { return overrideOrder_; }
  void setOverrideOrder(bool on);

  // Pixels per canvas unit: the size of the screen divided by the reference resolution. At match 0 only the width
  // counts, at match 1 only the height. Without a reference resolution, one unit is one pixel.
  float scaleFactor() const;
  Vector2 referenceResolution() const { return referenceResolution_; }
  void setReferenceResolution(Vector2 units);
  float match() const { return match_; }
  void setMatch(float match);

  // The topmost canvas above this one, or this one if there is none.
  Canvas& rootCanvas();
  RectTransform* rectTransform() const;

  void onCreate() override;
  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override;

  FIELDS(mode_, camera_, planeDistance_, sortingOrder_, overrideOrder_, referenceResolution_, match_)

private:
  friend struct CanvasContents;

  Mode mode_ = Mode::Overlay;
  bool overrideOrder_ = false;
  Ref<Camera> camera_;
  float planeDistance_ = 10;
  std::int32_t sortingOrder_ = 0;
  Vector2 referenceResolution_;
  float match_ = 0;
  std::unique_ptr<CanvasContents> contents_;
};

// Fades everything below it, and can keep it from being hit.
class CanvasGroup : public Behaviour {
public:
  float alpha() const { return alpha_; }
  void setAlpha(float alpha);
  bool blocksHits() const { return blocksHits_; }
  void setBlocksHits(bool blocks);

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override;

  FIELDS(alpha_, blocksHits_)

private:
  float alpha_ = 1;
  bool blocksHits_ = true;
};

// Graphics below it can be hit while it is enabled. If several are above a graphic, all must be enabled.
class GraphicRaycaster : public Behaviour {
public:
  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
