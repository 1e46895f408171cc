#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/ui/Graphic.hpp"

namespace engine {

// Shows a sprite, or a rectangle of one colour if it has none.
class Image : public Graphic {
public:
  ENUM_IN_CLASS(Mode, std::uint8_t, Simple, Sliced, Filled)
  ENUM_IN_CLASS(Fill, std::uint8_t, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Clockwise, CounterClockwise)

  const Asset<Sprite>& sprite() const { return sprite_; }
  void setSprite(Asset<Sprite> sprite);
  // Shown instead of the sprite while it is set. Copies of the object start without it.
  const Asset<Sprite>& overrideSprite() const { return overrideSprite_; }
  void setOverrideSprite(Asset<Sprite> sprite);
  const Asset<Sprite>& shownSprite() const { return overrideSprite_ ? overrideSprite_ : sprite_; }

  Mode mode() const { return mode_; }
  // With `Sliced`, the borders of the sprite keep their size.
  void setMode(Mode mode);
  // The share of a filled image that shows, from 0 to 1. Clockwise and CounterClockwise start at the top.
  float fillAmount() const { return fillAmount_; }
  void setFillAmount(float amount);
  bool preserveAspect() const { return preserveAspect_; }
  void setPreserveAspect(bool on);

  FIELDS(sprite_, mode_, fillAmount_, fillDirection_, preserveAspect_)

protected:
  void fill(GraphicMesh& mesh, float pixelsPerUnit) override;

private:
  Asset<Sprite> sprite_;
  Asset<Sprite> overrideSprite_;
  Mode mode_ = Mode::Simple;
  Fill fillDirection_ = Fill::LeftToRight;
  bool preserveAspect_ = false;
  float fillAmount_ = 1;
};

// Is not drawn, but can be hit.
class HitArea : public Graphic {
protected:
  void fill(GraphicMesh&, float) override {}
};

// The graphic of its object becomes a mask: what is below the object is neither shown nor hit outside of it.
class Mask : public Behaviour {
public:
  bool showGraphic() const { return showGraphic_; }
  void setShowGraphic(bool show);

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override;

  FIELDS(showGraphic_)

private:
  bool showGraphic_ = true;
};

// Inverts the nearest mask above for the graphic of its object, which then shows only outside of the mask.
class OutsideMask : public Behaviour {
public:
  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
