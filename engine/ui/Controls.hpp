#pragma once

#include "engine/ui/Graphic.hpp"
#include "engine/ui/RectTransform.hpp"
#include "engine/ui/Signal.hpp"

#include <string>
#include <string_view>
#include <vector>

// Controls react to the pointer callbacks that the game's input code sends; nothing here reads a device.
namespace engine {

class Label;

class Button : public Behaviour {
public:
  Signal<> clicked;

  void onPointerClick(PointerEvent& event) override;
};

class Slider : public Behaviour {
public:
  Signal<float> changed;

  float min() const { return min_; }
  void setMin(float min);
  float max() const { return max_; }
  void setMax(float max);
  float value() const { return value_; }
  // Clamped to min and max, and a whole number when wanted.
  void setValue(float value);
  void setValueSilently(float value);
  // Fill and handle are moved by their anchors; the fill is switched off at the lowest value.
  void setFill(Ref<RectTransform> fill);

  void onEnable() override;
  void onFieldsWritten() override { show(); }
  void onPointerDown(PointerEvent& event) override;
  void onDrag(PointerEvent& event) override;

  FIELDS(min_, max_, value_, wholeNumbers_, vertical_, fill_, handle_)

private:
  float allowed(float value) const;
  void show();
  void follow(const PointerEvent& event);

  float min_ = 0;
  float max_ = 1;
  float value_ = 0;
  bool wholeNumbers_ = false;
  bool vertical_ = false;
  Ref<RectTransform> fill_;
  Ref<RectTransform> handle_;
};

class Toggle : public Behaviour {
public:
  Signal<bool> changed;

  bool isOn() const { return on_; }
  void setOn(bool on);
  void setOnSilently(bool on);

  void onEnable() override;
  void onFieldsWritten() override { show(); }
  void onPointerClick(PointerEvent& event) override;

  FIELDS(on_, mark_)

private:
  void show();

  bool on_ = false;
  Ref<Graphic> mark_;  // shown while it is on
};

// Takes what is typed while it is the selected object.
class InputField : public Behaviour {
public:
  Signal<std::string_view> changed;
  // Enter, Escape, or another object was selected.
  Signal<std::string_view> endEdit;

  const std::string& text() const { return text_; }
  void setText(std::string_view text);
  void setTextSilently(std::string_view text);
  // In characters; 0 is any length.
  int maxLength() const { return maxLength_; }
  void setMaxLength(int characters);

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { show(); }
  void onPointerClick(PointerEvent& event) override;
  void onSelect(PointerEvent& event) override;
  void onDeselect(PointerEvent& event) override;
  void onUpdateSelected(PointerEvent& event) override;

  FIELDS(text_, label_, placeholder_, maxLength_)

private:
  void show();
  void finish();

  std::string text_;
  Ref<Label> label_;
  Ref<Graphic> placeholder_;  // shown while there is no text
  std::int32_t maxLength_ = 0;
  bool editing_ = false;
};

// One of several texts. A click shows them in a list of copies of `item`, whose label gets the text.
class Dropdown : public Behaviour {
public:
  Signal<int> changed;

  const std::vector<std::string>& options() const { return options_; }
  void setOptions(std::vector<std::string> options);
  int value() const { return value_; }
  void setValue(int index);
  void setValueSilently(int index);
  bool isOpen() const { return open_; }
  void open();
  void close();

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { show(); }
  void onPointerClick(PointerEvent& event) override;

  FIELDS(options_, value_, label_, item_)

private:
  void show();

  std::vector<std::string> options_;
  std::int32_t value_ = 0;
  Ref<Label> label_;
  Ref<SceneObject> item_;  // inactive; the copies lie beside it, below one another
  std::vector<Ref<SceneObject>> shown_;
  bool open_ = false;
};

// Shows a part of a larger content that dragging moves; its position may also be written.
class ScrollView : public Behaviour {
public:
  Ref<RectTransform> content() const { return content_; }
  void setContent(Ref<RectTransform> content) { content_ = content; }
  bool horizontal() const { return horizontal_; }
  void setHorizontal(bool on) { horizontal_ = on; }
  bool vertical() const { return vertical_; }
  void setVertical(bool on) { vertical_ = on; }
  // Units a second; dies away.
  Vector2 velocity() const { return velocity_; }
  void stop() { velocity_ = {}; }

  void onFrame() override;
  void onDisable() override;
  void onInitializePotentialDrag(PointerEvent& event) override;
  void onBeginDrag(PointerEvent& event) override;
  void onDrag(PointerEvent& event) override;
  void onEndDrag(PointerEvent& event) override;

  FIELDS(content_, horizontal_, vertical_, inertia_, slowdown_)

private:
  Vector2 pointerInView(const PointerEvent& event) const;
  void moveContent(Vector2 by);

  Ref<RectTransform> content_;
  bool horizontal_ = true;
  bool vertical_ = true;
  bool inertia_ = true;
  bool dragging_ = false;
  float slowdown_ = 0.135f;  // what is left of the speed after a second
  Vector2 velocity_;
  Vector2 lastPointer_;
  Vector2 lastPosition_;
};

}  // namespace engine
