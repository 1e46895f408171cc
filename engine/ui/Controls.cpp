/*
 * Turns pointer and keyboard events into the values, signals and looks of buttons, sliders,
 * toggles, text fields, dropdowns and scrolled content. Where a control holds a value, its setter
 * stores it through a silent variant, which brings the look up to date through show(), and sends
 * `changed` only if the stored value differs. show() works from the fields alone, so it also runs
 * when the control is enabled or its fields are written. Scrolling has two phases: during a drag
 * the events move the content while onFrame measures its speed, and afterwards onFrame lets it
 * coast.
 */
#include "engine/ui/Controls.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/CanvasContents.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/Keyboard.hpp"
#include "engine/ui/Label.hpp"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

bool continuesCharacter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; }

// Returns at most `count` characters from the start of a UTF-8 text.
std::string_view firstCharacters(std::string_view text, int count) {
  // Counts only bytes that start a character, and stops at the first one beyond `count`, so no
  // character is cut in half. With a count of 2, "aéb" (4 bytes) ends at byte 3 and gives "aé".
  std::size_t end = 0;
  for (; end < text.size(); ++end)
    if (!continuesCharacter(text[end]) && count-- == 0) break;
  return text.substr(0, end);
}

}  // namespace

void Button::onPointerClick(PointerEvent& event) {
  event.use();
  clicked.send();
}

float Slider::allowed(float value) const {
  if (wholeNumbers_) value = roundHalfToEven(value);
  return std::max(min_, std::min(value, max_));
}
// A lower maximum can pull the value down, which sends `changed`. show() is needed even if the
// value stays, because its share of the range is different: with a minimum of 0, the value 5 is at
// 0.5 of 10 but at 0.25 of 20.
void Slider::setMax(float max) {
  max_ = max;
  setValue(value_);
  show();
}
void Slider::setValue(float value) {
  const float before = value_;
  // The comparison comes after clamping and rounding, so dragging beyond the end of the track
  // sends nothing more.
  setValueSilently(value);
  if (value_ != before) changed.send(value_);
}
void Slider::setValueSilently(float value) {
  value = allowed(value);
  if (value_ == value) return;
  value_ = value;
  show();
}
void Slider::setFill(Ref<RectTransform> fill) {
  fill_ = fill;
  show();
}
void Slider::onEnable() { show(); }

void Slider::show() {
  // An empty range gives 0 instead of a division by zero. The clamp is for values written directly
  // to the fields, which did not pass through allowed().
  const float fraction = max_ > min_ ? clamp01((value_ - min_) / (max_ - min_)) : 0;
  if (fill_) {
    const Vector2 end = fill_->anchorMax();
    fill_->setAnchorMax(vertical_ ? Vector2(end.x, fraction) : Vector2(fraction, end.y));
    fill_->object().setActive(fraction > 0);
  }
  if (handle_) {
    const Vector2 low = handle_->anchorMin(), high = handle_->anchorMax();
    handle_->setAnchorMin(vertical_ ? Vector2(low.x, fraction) : Vector2(fraction, low.y));
    handle_->setAnchorMax(vertical_ ? Vector2(high.x, fraction) : Vector2(fraction, high.y));
  }
}

// Sets the value at the pointer's place along the rectangle in which the handle or the fill moves.
void Slider::follow(const PointerEvent& event) {
  // The track is the parent of the moved part, or the slider's own rectangle if there is no such
  // parent. On a track from x = -50 with a width of 200, a pointer at x = 0 is at 50 / 200 = 0.25,
  // which gives 2.5 in a range from 0 to 10.
  const Ref<RectTransform> moved = handle_ ? handle_ : fill_;
  const Ref<Transform> track = moved && moved->parent() ? moved->parent() : Ref<Transform>(transform());
  if (!track->isA<RectTransform>()) return;
  const auto point = CanvasContents::pointOn(*track, event.position);
  const Rect area = static_cast<RectTransform&>(*track).rect();
  const float length = vertical_ ? area.height : area.width;
  if (!point || length <= 0) return;
  setValue(lerp(min_, max_, (vertical_ ? point->y - area.y : point->x - area.x) / length));
}
void Slider::onPointerDown(PointerEvent& event) { follow(event); }
void Slider::onDrag(PointerEvent& event) { follow(event); }

void Toggle::setOn(bool on) {
  if (on_ == on) return;
  setOnSilently(on);
  changed.send(on);
}
void Toggle::setOnSilently(bool on) {
  on_ = on;
  show();
}
void Toggle::show() {
  if (mark_) mark_->setEnabled(on_);
}
void Toggle::onEnable() { show(); }
void Toggle::onPointerClick(PointerEvent& event) {
  event.use();
  setOn(!on_);
}

void InputField::setText(std::string_view text) {
  const std::string before = text_;
  setTextSilently(text);
  // Compared after shortening: typing a fourth character into a full field of three leaves the
  // text equal and sends nothing.
  if (text_ != before) changed.send(text_);
}
void InputField::setTextSilently(std::string_view text) {
  text_ = maxLength_ > 0 ? firstCharacters(text, maxLength_) : text;
  show();
}
void InputField::setMaxLength(int characters) {
  maxLength_ = characters;
  // The copy keeps the view that setText() receives from pointing into `text_`, which is assigned
  // meanwhile.
  setText(std::string(text_));
}
void InputField::show() {
  if (label_) {
    label_->setRichText(false);  // marks that a player types are shown as text
    label_->setText(text_);
  }
  if (placeholder_) placeholder_->setEnabled(text_.empty());
}
void InputField::onEnable() { show(); }
void InputField::onDisable() { finish(); }

void InputField::onPointerClick(PointerEvent& event) {
  event.use();
  // Editing starts indirectly: the selection calls onSelect(), which sets `editing_`.
  if (const Ref<EventSystem> system = EventSystem::current()) system->setSelected(object());
}
void InputField::onSelect(PointerEvent&) { editing_ = true; }
void InputField::onDeselect(PointerEvent&) { finish(); }

void InputField::onUpdateSelected(PointerEvent& event) {
  if (!editing_) return;
  event.use();
  // New text goes to the end, and Backspace is applied after it. It removes one whole character:
  // for "é" the loop drops the second byte and the last pop_back() the first. setText() then
  // applies the length limit.
  std::string text = text_ + typedText();
  if (keyWentDown(Key::Backspace) && !text.empty()) {
    while (text.size() > 1 && continuesCharacter(text.back())) text.pop_back();
    text.pop_back();
  }
  if (text != text_) setText(text);
  if (!keyWentDown(Key::Enter) && !keyWentDown(Key::Escape)) return;
  const Ref<EventSystem> system = EventSystem::current();
  // Clearing the selection calls onDeselect(), which already finishes the editing. The finish()
  // below covers the case that the object was not the selected one, and otherwise does nothing.
  if (system && system->selected() == &object()) system->setSelected({});
  finish();
}

void InputField::finish() {
  if (!editing_) return;
  // Cleared before sending, so a handler that ends the selection or disables the field does not
  // cause a second `endEdit`.
  editing_ = false;
  endEdit.send(text_);
}

void Dropdown::setOptions(std::vector<std::string> options) {
  // Open items carry the old texts and indices, so they go first. The value is then fitted to the
  // new list without a signal: index 5 becomes 2 if three options are left.
  close();
  options_ = std::move(options);
  setValueSilently(value_);
}
void Dropdown::setValue(int index) {
  const int before = value_;
  setValueSilently(index);
  if (value_ != before) changed.send(value_);
}
void Dropdown::setValueSilently(int index) {
  value_ = index;
  show();
}
void Dropdown::show() {
  // With no options the upper limit is -1 and the outer max() makes it 0, so the index alone does
  // not prove that an option exists.
  value_ = std::max(
      0, std::min(value_, static_cast<int>(options_.size()) - 1));  // a value from the content may be out of range
  if (label_) label_->setText(options_.empty() ? std::string() : options_[static_cast<std::size_t>(value_)]);
}
void Dropdown::onEnable() { show(); }
void Dropdown::onDisable() { close(); }
void Dropdown::onPointerClick(PointerEvent& event) {
  event.use();
  open_ ? close() : open();
}

void Dropdown::open() {
  if (open_ || !item_) return;
  open_ = true;
  for (int i = 0; i < static_cast<int>(options_.size()); ++i) {
    const Ref<SceneObject> item = instantiate(item_, item_->transform().parent());
    if (item->transform().isA<RectTransform>()) {
      auto& place = static_cast<RectTransform&>(item->transform());
      // Copies start at the place of `item_`, and each is moved by its index times its height: at
      // a height of 30, the third one by 60.
      place.setAnchoredPosition(place.anchoredPosition() - Vector2(0, place.height() * static_cast<float>(i)));
    }
    if (const Ref<Label> label = item->getComponentInChildren<Label>(true))
      label->setText(options_[static_cast<std::size_t>(i)]);
    Ref<Button> button = item->getComponent<Button>();
    if (!button) button = item->addComponent<Button>();
    button->clicked.listen(this, [this, i] {
      // Closed before the value is set, so handlers of `changed` find the list closed and may open
      // it again.
      close();
      setValue(i);
    });
    item->setActive(true);
    shown_.push_back(item);
  }
}

void Dropdown::close() {
  open_ = false;
  for (const Ref<SceneObject>& item : shown_) destroy(item);
  shown_.clear();
}

// Needs a non-null `content_`, which the callers check. If the pointer cannot be projected onto
// the view, the last place is returned, so that a drag step moves nothing.
Vector2 ScrollView::pointerInView(const PointerEvent& event) const {
  const Ref<Transform> view = content_->parent();
  return view ? CanvasContents::pointOn(*view, event.position).value_or(lastPointer_) : lastPointer_;
}

// Moves the content, but not so far that the view would show what lies beside it. Content that is smaller than the view
// stays where it is.
void ScrollView::moveContent(Vector2 by) {
  if (!content_ || !content_->parent() || !content_->parent()->isA<RectTransform>()) return;
  const Rect view = static_cast<RectTransform&>(*content_->parent()).rect();
  const Rect own = content_->rect();
  const Vector2 scale = content_->localScale().xy();
  const Vector2 corner = content_->localPosition().xy() + Vector2(own.x, own.y) * scale;
  const Vector2 size = own.size() * scale;
  // Works on one axis and limits the step so that both edges of the view stay covered. For a view
  // from 0 to 100 and content from -50 to 250, `by` may lie between -150 and 50: the first brings
  // the content's end to 100, the second its start to 0.
  const auto allowed = [](float by, float low, float length, float viewLow, float viewLength) {
    if (length <= viewLength) return 0.0f;
    return clamp(by, viewLow + viewLength - low - length, viewLow - low);
  };
  const Vector2 moved(horizontal_ ? allowed(by.x, corner.x, size.x, view.x, view.width) : 0,
      vertical_ ? allowed(by.y, corner.y, size.y, view.y, view.height) : 0);
  content_->setAnchoredPosition(content_->anchoredPosition() + moved);
}

void ScrollView::onDisable() {
  dragging_ = false;
  velocity_ = {};
}
// A press stops content that is still coasting, even if no drag follows.
void ScrollView::onInitializePotentialDrag(PointerEvent&) { velocity_ = {}; }

void ScrollView::onBeginDrag(PointerEvent& event) {
  if (!content_) return;
  dragging_ = true;
  lastPointer_ = pointerInView(event);
  lastPosition_ = content_->anchoredPosition();
}
void ScrollView::onDrag(PointerEvent& event) {
  if (!dragging_ || !content_) return;
  const Vector2 pointer = pointerInView(event);
  moveContent(pointer - lastPointer_);
  lastPointer_ = pointer;
}
void ScrollView::onEndDrag(PointerEvent&) {
  dragging_ = false;
  if (!inertia_) velocity_ = {};
}

void ScrollView::onFrame() {
  const float time = Time::unscaledFrameTime();
  // A frame without duration would divide by zero in the speed below.
  if (!content_ || time <= 0) return;
  if (dragging_) {
    // The speed of the finger, smoothed over a few frames. The content moves on with it after the drag.
    const Vector2 speed = (content_->anchoredPosition() - lastPosition_) / time;
    velocity_ = lerp(velocity_, speed, time * 10);
    lastPosition_ = content_->anchoredPosition();
  } else if (velocity_ != Vector2()) {
    const Vector2 before = content_->anchoredPosition();
    moveContent(velocity_ * time);
    // The power makes the slowing independent of the frame rate: two frames of half a second leave
    // the same share as one of a second. Coasting ends below one unit a second, or when an edge
    // allowed no movement.
    velocity_ *= std::pow(slowdown_, time);
    if (velocity_.lengthSquared() < 1 || content_->anchoredPosition() == before) velocity_ = {};
  }
}

COMPONENT(Button, Behaviour);
COMPONENT(Slider, Behaviour);
COMPONENT(Toggle, Behaviour);
COMPONENT(InputField, Behaviour);
COMPONENT(Dropdown, Behaviour);
COMPONENT(ScrollView, Behaviour);

}  // namespace engine
