#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/ui/Graphic.hpp"

namespace engine {

// A sprite, or a plain coloured rectangle without one.
class Image : public Graphic {
public:
  ENUM_IN_CLASS(Mode, std::uint8_t, Simple, Sliced, Filled)
  ENUM_IN_CLASS(Fill, std::uint8_t, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Clockwise, CounterClockwise)

  const Asset<Sprite>& sprite() const { return sprite_; }
  void setSprite(Asset<Sprite> sprite);
  // Shown in place of the sprite while it is set; copies start without it.
  const Asset<Sprite>& overrideSprite() const { return overrideSprite_; }
  void setOverrideSprite(Asset<Sprite> sprite);
  const Asset<Sprite>& shownSprite() const { return overrideSprite_ ? overrideSprite_ : sprite_; }

  Mode mode() const { return mode_; }
  // Sliced: the sprite's borders keep their size.
  void setMode(Mode mode);
  // How much of a filled image shows, 0 to 1; the round ones start at the top.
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

// Invisible; only takes hits.
class HitArea : public Graphic {
protected:
  void fill(GraphicMesh&, float) override {}
};

// Its object's graphic is the shape outside of which nothing below it shows or is hit.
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

// Turns the nearest mask above round for the graphics of its own object: they show only where the mask is not.
class OutsideMask : public Behaviour {
public:
  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
