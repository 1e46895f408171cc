#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/RectTransform.hpp"

#include <memory>

namespace engine {

class Camera;
struct CanvasContents;

// What shows the graphics below it, in the order of the tree: later ones lie on top. Below another canvas it only
// groups, and gives what is below it an order of its own when `overrideOrder` is set.
class Canvas : public Behaviour {
public:
  ENUM_IN_CLASS(Mode,
      std::uint8_t,
      Overlay,  // over everything, in pixels
      Camera,   // fills the screen at a distance in front of a camera
      World)    // stands where its transform is

  Canvas();
  ~Canvas() override;

  Mode mode() const { return mode_; }
  void setMode(Mode mode);
  // None: the enabled one with the lowest depth, which then stays the choice until it is disabled.
  Ref<Camera> camera() const { return camera_; }
  void setCamera(Ref<Camera> camera);
  float planeDistance() const { return planeDistance_; }
  void setPlaneDistance(float metres);
  // Higher ones lie on top; equal ones follow the tree.
  int sortingOrder() const { return sortingOrder_; }
  void setSortingOrder(int order);
  bool overrideOrder() const { return overrideOrder_; }
  void setOverrideOrder(bool on);

  // Pixels for each canvas unit: the screen's size over the reference resolution, its width counting fully at match 0,
  // its height at match 1. Without a reference resolution one unit is one pixel.
  float scaleFactor() const;
  Vector2 referenceResolution() const { return referenceResolution_; }
  void setReferenceResolution(Vector2 units);
  float match() const { return match_; }
  void setMatch(float match);

  // The topmost canvas above, or itself.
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

// Fades everything below it, and may switch off its hits.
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

// What lies below it can be hit while it is enabled; where several stand above a graphic, all must be.
class GraphicRaycaster : public Behaviour {
public:
  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
