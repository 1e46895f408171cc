#pragma once

#include "engine/ui/Graphic.hpp"
#include "engine/ui/TextLayout.hpp"

namespace engine {

// Text on a canvas. Without a canvas above it, the text stands in the world at its transform, and one unit is a metre.
class Label : public Graphic {
public:
  const std::string& text() const { return text_; }
  void setText(std::string_view text);
  // Null: the standard font.
  const Asset<Font>& font() const { return font_; }
  void setFont(Asset<Font> font);
  float size() const { return size_; }
  void setSize(float size);
  Alignment alignment() const { return alignment_; }
  void setAlignment(Alignment alignment);
  bool wrap() const { return wrap_; }
  // A factor for the font's line height.
  float lineSpacing() const { return lineSpacing_; }
  void setLineSpacing(float factor);
  bool richText() const { return richText_; }
  void setRichText(bool on);
  // Uses the largest size between `minSize` and `size` at which the text fits its rectangle without breaking a word.
  bool autoSize() const { return autoSize_; }
  void setAutoSize(bool on);
  float minSize() const { return minSize_; }
  // The size at which the text is drawn on a canvas with this many pixels per unit.
  float fittingSize(float pixelsPerUnit) const;

  // The size that the text needs at its full font size. It is wrapped at `width`, or not at all if `width` is 0.
  Vector2 preferredSize(float width = 0) const;
  // Returns the id of the <link=id> at a screen position, or an empty text.
  std::string linkAt(Vector2 screenPosition);
  // Returns the index of that link among the links of the text, or -1.
  int linkIndexAt(Vector2 screenPosition);

  // The font of labels that have none of their own. It is the builtin font "standard" until another one is set.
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
  Color outline_{0, 0, 0, 0};  // around each glyph, so that text can be read in front of the world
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
