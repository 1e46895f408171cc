#pragma once

#include "engine/ui/Graphic.hpp"
#include "engine/ui/TextLayout.hpp"

namespace engine {

// Text on a canvas or, outside of every canvas, in the world at its transform, where a unit is a metre.
class Label : public Graphic {
public:
  const std::string& text() const { return text_; }
  void setText(std::string_view text);
  // None: the standard font.
  const Asset<Font>& font() const { return font_; }
  void setFont(Asset<Font> font);
  float size() const { return size_; }
  void setSize(float size);
  Alignment alignment() const { return alignment_; }
  void setAlignment(Alignment alignment);
  bool wrap() const { return wrap_; }
  // Times the font's line height.
  float lineSpacing() const { return lineSpacing_; }
  void setLineSpacing(float factor);
  bool richText() const { return richText_; }
  void setRichText(bool on);
  // The largest size between minSize and `size` at which the text fits its rectangle without a broken word.
  bool autoSize() const { return autoSize_; }
  void setAutoSize(bool on);
  float minSize() const { return minSize_; }
  // What it is drawn at, on a canvas with so many pixels a unit.
  float fittingSize(float pixelsPerUnit) const;

  // What the text takes at its full size, wrapped at a width unless that is 0.
  Vector2 preferredSize(float width = 0) const;
  // The id of the <link=id> under a screen position; empty when there is none.
  std::string linkAt(Vector2 screenPosition);
  // Which of the text's links that is, from 0; -1 when there is none.
  int linkIndexAt(Vector2 screenPosition);

  // For labels without one of their own: the builtin font "standard" until another is set.
  static void setStandardFont(Asset<Font> font);
  static const Asset<Font>& standardFont();

  void onEnable() override;
  void onFieldsWritten() override { change(); }

  FIELDS(text_, font_, size_, alignment_, wrap_, lineSpacing_, richText_, autoSize_, minSize_, outline_)

protected:
  void fill(GraphicMesh& mesh, float pixelsPerUnit) override;

private:
  void change();
  TextStyle style(float size) const;

  std::string text_;
  Asset<Font> font_;
  float size_ = 36;
  float lineSpacing_ = 1;
  float minSize_ = 10;
  Color outline_{0, 0, 0, 0};  // around each glyph, for text that stands before the world
  Alignment alignment_ = Alignment::Center;
  bool wrap_ = true;
  bool richText_ = true;
  bool autoSize_ = false;
  mutable bool preferredKnown_ = false;
  mutable float preferredWidth_ = 0;
  mutable Vector2 preferred_;
  mutable TextLayout layout_;
};

}  // namespace engine
