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

  float max() const { return max_; }
  void setMax(float max);
  float value() const { return value_; }
  // The value is clamped to `min` and `max`, and rounded if the slider has only whole numbers.
  void setValue(float value);
  void setValueSilently(float value);
  // The fill and the handle are moved by their anchors. At the lowest value the fill's object is deactivated.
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
  Ref<Graphic> mark_;  // shown while the toggle is on
};

// Takes typed text while its object is selected.
class InputField : public Behaviour {
public:
  Signal<std::string_view> changed;
  // Sent after Enter or Escape, when the object is no longer selected, or when the program ends.
  Signal<std::string_view> endEdit;

  const std::string& text() const { return text_; }
  void setText(std::string_view text);
  void setTextSilently(std::string_view text);
  // In characters; 0 allows any length.
  int maxLength() const { return maxLength_; }
  void setMaxLength(int characters);

  void onEnable() override;
  void onDisable() override;
  void onQuit() override { finish(); }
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

// Lets the user choose one of several texts. A click shows them as a list of copies of `item`, each with its text in
// the label.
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
  Ref<SceneObject> item_;  // inactive; its copies get the same parent and stand below one another
  std::vector<Ref<SceneObject>> shown_;
  bool open_ = false;
};

// Shows a part of a larger content, which moves when it is dragged or its position is set.
class ScrollView : public Behaviour {
public:
  Ref<RectTransform> content() const { return content_; }
  void setContent(Ref<RectTransform> content) { content_ = content; }
  void setHorizontal(bool on) { horizontal_ = on; }
  // In units a second. Decreases after a drag.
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
  float slowdown_ = 0.135f;  // share of the speed that is left after a second
  Vector2 velocity_;
  Vector2 lastPointer_;
  Vector2 lastPosition_;
};

}  // namespace engine
