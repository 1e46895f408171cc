/*
 * Mixes clips into one pose for a root object and the objects below it. A frame goes through
 * `begin`, then `beginLayer`, `add` for its clips and `endLayer` for each layer, and at last
 * `write`; `show` does all this for a single clip. Each animated number is one entry in values_,
 * shared by all clips that move it, with the rest value read when it was first found. Clips and
 * layers add up as distances from that rest value, and only `write` touches the objects.
 */
#include "engine/animation/ClipPose.hpp"

#include "engine/base/ClassInfo.hpp"
#include "engine/base/Log.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

namespace {

float& axisOf(Vector3& vector, int axis) { return axis == 0 ? vector.x : axis == 1 ? vector.y : vector.z; }

// The same rotation between -180 and 180 degrees.
float shortTurn(float degrees) { return degrees - 360.0f * std::round(degrees / 360.0f); }

// Copies the bytes, because a field is known here only by its address and size.
template <class T> float readAs(const void* from) {
  T value;
  std::memcpy(&value, from, sizeof value);
  return static_cast<float>(value);
}
template <class T> void writeAs(void* to, float number) {
  const T value = static_cast<T>(number);
  std::memcpy(to, &value, sizeof value);
}

bool isNumber(const ValueInfo& info) {
  return info.kind == ValueKind::Bool || info.kind == ValueKind::Integer || info.kind == ValueKind::Float ||
         info.kind == ValueKind::Enumeration;
}

// One-byte numbers count as unsigned, from 0 to 255, and wider integers as signed.
float readNumber(const void* from, const ValueInfo& info) {
  if (info.kind == ValueKind::Float) return info.size == 8 ? readAs<double>(from) : readAs<float>(from);
  switch (info.size) {
    case 1: return readAs<std::uint8_t>(from);
    case 2: return readAs<std::int16_t>(from);
    case 4: return readAs<std::int32_t>(from);
    default: return readAs<std::int64_t>(from);
  }
}

void writeNumber(void* to, const ValueInfo& info, float number) {
  if (info.kind == ValueKind::Float) return info.size == 8 ? writeAs<double>(to, number) : writeAs<float>(to, number);
  // A curve may pass through fractions, so a bool switches above 0.5 and whole numbers are
  // rounded. The limits below matter because converting a float that the integer type cannot hold
  // is undefined.
  const auto whole = info.kind == ValueKind::Bool ? (number > 0.5f ? 1.0f : 0.0f) : roundHalfToEven(number);
  switch (info.size) {
    case 1: return writeAs<std::uint8_t>(to, clamp(whole, 0, 255));
    case 2: return writeAs<std::int16_t>(to, clamp(whole, -32768, 32767));
    // 2147483520 is the largest float below 2^31. The true maximum, 2147483647, would round up to
    // 2^31 as a float and no longer fit.
    case 4: return writeAs<std::int32_t>(to, clamp(whole, -2147483648.0f, 2147483520.0f));
    default: return writeAs<std::int64_t>(to, clamp(whole, -9.2e18f, 9.2e18f));
  }
}

}  // namespace

// Makes each clip look up its tracks again at its next use. clips_ and moved_ hold indices into
// values_, so both must be empty once entries are erased. Entries that remain keep their rest
// value, since the object may now show an animated one.
void ClipPose::rebind(SceneObject& root) {
  root_ = root;
  clips_.clear();
  moved_.clear();
  std::erase_if(values_, [](const Value& value) { return !value.target; });
}

void ClipPose::begin() {
  ++frame_;
  moved_.clear();
}

void ClipPose::beginLayer() {
  ++layer_;
  movedLayer_.clear();
}

void ClipPose::add(const Asset<AnimationClip>& clip, float seconds, float weight) {
  if (!clip || clip->tracks.empty()) return;
  // Must come before any reference into values_ is taken, because binding a new clip may add
  // entries and move the others.
  const BoundClip& binding = bound(clip);
  for (std::size_t i = 0; i < binding.values.size(); ++i) {
    const int index = binding.values[i];
    if (index < 0) continue;
    Value& value = values_[static_cast<std::size_t>(index)];
    // The first clip of a layer that touches a value clears the sums left by an earlier layer or
    // frame.
    if (value.layer != layer_) {
      value.layer = layer_;
      value.layerDelta = value.layerWeight = 0;
      movedLayer_.push_back(index);
    }
    // Rotations take the short way: with a rest of 350 degrees and a curve at 10, the difference
    // of -340 becomes 20.
    const float delta = clip->tracks[i].curve.evaluate(seconds) - value.rest;
    value.layerDelta += weight * (value.kind == Kind::Rotation ? shortTurn(delta) : delta);
    value.layerWeight += weight;
  }
}

void ClipPose::endLayer(float weight) {
  for (const int index : movedLayer_) {
    moveInFrame(index);
    Value& value = values_[static_cast<std::size_t>(index)];
    // The layer covers what lies below it only as far as its clips move this value. With a
    // distance of 10 from below, a layer weight of 0.5 and one clip at full weight with a distance
    // of 4, the result is 10 * 0.5 + 0.5 * 4 = 7.
    value.delta = value.delta * (1 - weight * value.layerWeight) + weight * value.layerDelta;
  }
}

// Lists a value once per frame and starts it at its rest, however many layers move it.
void ClipPose::moveInFrame(int index) {
  Value& value = values_[static_cast<std::size_t>(index)];
  if (value.frame == frame_) return;
  value.frame = frame_;
  value.delta = 0;
  moved_.push_back(index);
}

void ClipPose::write() {
  for (std::size_t i = 0; i < values_.size(); ++i) {
    Value& value = values_[i];
    const bool moves = value.frame == frame_;
    // A value that was moved in the last frame but not in this one is listed with distance 0,
    // which writes its rest value back once.
    if (value.away && !moves) moveInFrame(static_cast<int>(i));
    value.away = moves;
  }
  for (const int index : moved_) {
    const Value& value = values_[static_cast<std::size_t>(index)];
    if (value.place < 0) continue;
    Place& place = places_[static_cast<std::size_t>(value.place)];
    const auto kind = static_cast<std::size_t>(value.kind);
    // Axes are collected per transform, so that x, y and z are set together by one call. The bits
    // tell which of them are animated: x and z give 1 | 4 = 5.
    axisOf(place.values[kind], value.axis) = value.rest + value.delta;
    place.axes[kind] = static_cast<std::uint8_t>(place.axes[kind] | 1u << value.axis);
  }
  for (Place& place : places_) writePlace(place);

  // Switching objects and components on or off runs their callbacks, which may change this pose. So this comes last,
  // and values are read by index.
  for (std::size_t i = 0; i < moved_.size(); ++i) {
    // A copy, because a callback may make values_ grow and move. If it calls `rebind`, moved_
    // becomes empty and the loop ends before an outdated index is used.
    const Value value = values_[static_cast<std::size_t>(moved_[i])];
    Object* const target = value.place < 0 ? value.target.get() : nullptr;
    if (!target) continue;
    const float number = value.rest + value.delta;
    switch (value.kind) {
      case Kind::Active: static_cast<SceneObject*>(target)->setActive(number > 0.5f); break;
      case Kind::Enabled: static_cast<Behaviour*>(target)->setEnabled(number > 0.5f); break;
      default:
        // Writes straight into the object's memory at an offset counted from its Object address.
        // No setter runs, so the component is told afterwards.
        writeNumber(reinterpret_cast<char*>(target) + value.offset, *value.info, number);
        static_cast<Component*>(target)->onFieldsWritten();
    }
  }
}

void ClipPose::show(const Asset<AnimationClip>& clip, float seconds) {
  begin();
  beginLayer();
  add(clip, seconds, 1);
  endLayer(1);
  write();
}

void ClipPose::writePlace(Place& place) {
  Transform* const transform = place.transform.get();
  const auto merged = [&place](Kind kind, Vector3 current) {
    const auto index = static_cast<std::size_t>(kind);
    // Animated axes come from the collected values and the others stay as they are in `current`.
    // Clearing the bits afterwards keeps this frame's axes out of the next one.
    for (int axis = 0; axis < 3; ++axis)
      if (place.axes[index] >> axis & 1) axisOf(current, axis) = axisOf(place.values[index], axis);
    place.axes[index] = 0;
    return current;
  };
  const auto moves = [&place](Kind kind) { return place.axes[static_cast<std::size_t>(kind)] != 0; };
  if (!transform) return;
  if (moves(Kind::Position)) transform->setLocalPosition(merged(Kind::Position, transform->localPosition()));
  // Starts from the angles noted when the transform was first found, not from the current ones.
  // The same rotation can be read back as different Euler angles, which would not fit together
  // with single animated axes.
  if (moves(Kind::Rotation)) transform->setLocalEulerAngles(merged(Kind::Rotation, place.restAngles));
  if (moves(Kind::Scale)) transform->setLocalScale(merged(Kind::Scale, transform->localScale()));
}

const ClipPose::BoundClip& ClipPose::bound(const Asset<AnimationClip>& clip) {
  // A clip whose number of tracks has changed since it was bound is bound again.
  for (const BoundClip& binding : clips_)
    if (binding.clip == clip && binding.values.size() == clip->tracks.size()) return binding;
  std::erase_if(clips_, [&clip](const BoundClip& binding) { return binding.clip == clip; });
  BoundClip binding{clip, {}};
  binding.values.reserve(clip->tracks.size());
  for (const AnimationTrack& track : clip->tracks) {
    // Entry i belongs to track i, so a track without a target keeps its place as -1. The warning
    // comes once per binding, not in every frame.
    binding.values.push_back(find(track));
    if (binding.values.back() < 0)
      logWarning("Clip " + clip->name() + " finds nothing to move at \"" + track.path + "\" " + track.value);
  }
  clips_.push_back(std::move(binding));
  return clips_.back();
}

int ClipPose::find(const AnimationTrack& track) {
  Value value;
  if (!root_ || !locate(track, value)) return -1;
  // Two clips that move the same number must get the same entry, or they could not be blended.
  for (std::size_t i = 0; i < values_.size(); ++i) {
    const Value& known = values_[i];
    if (known.target.untyped() == value.target.untyped() && known.kind == value.kind && known.axis == value.axis &&
        known.offset == value.offset)
      return static_cast<int>(i);
  }
  // Read only for a new entry, before this pose first writes to it. For a known one, the object
  // may already show an animated value.
  value.rest = read(value);
  values_.push_back(value);
  return static_cast<int>(values_.size()) - 1;
}

bool ClipPose::locate(const AnimationTrack& track, Value& value) {
  const Ref<Transform> place =
      track.path.empty() ? Ref<Transform>(root_->transform()) : root_->transform().find(track.path);
  if (!place) return false;
  SceneObject& object = place->object();

  std::string_view rest = track.value;
  // Cuts off the part before the next dot: "position.x" gives "position" and leaves "x". After the
  // last part, nothing is left.
  const auto next = [&rest] {
    const auto dot = rest.find('.');
    const auto part = rest.substr(0, dot);
    rest.remove_prefix(dot == std::string_view::npos ? rest.size() : dot + 1);
    return part;
  };
  const auto first = next();

  if (first == "active") {
    value.kind = Kind::Active;
    value.target = Ref<Object>(object);
    return true;
  }
  constexpr std::string_view placeNames[] = {"position", "rotation", "scale"};
  for (std::size_t i = 0; i < std::size(placeNames); ++i) {
    if (first != placeNames[i]) continue;
    if (rest.size() != 1 || rest[0] < 'x' || rest[0] > 'z') return false;
    // Relies on the first three kinds having the order of placeNames. The axis is 0 for x, 1 for y
    // and 2 for z.
    value.kind = static_cast<Kind>(i);
    value.axis = static_cast<std::uint8_t>(rest[0] - 'x');
    value.target = Ref<Object>(*place);
    value.place = placeOf(*place);
    return true;
  }

  const ClassInfo* const type = ClassInfo::find(first);
  Component* const component = type ? object.findComponent(*type) : nullptr;
  if (!component) return false;
  value.target = Ref<Object>(component);
  // For a Behaviour, this comes before a field of the same name. Other components go on to the
  // search of their fields.
  if (rest == "enabled" && component->isA<Behaviour>()) {
    value.kind = Kind::Enabled;
    return true;
  }
  // Goes down through nested records and adds up the offsets: a record at 40 with a number at 8
  // inside gives 48. The path must end exactly at a number.
  const RecordInfo* record = &component->classInfo().record();
  while (record) {
    const FieldInfo* const field = record->find(next());
    if (!field) return false;
    value.offset += field->offset;
    value.info = field->value;
    record = field->value->kind == ValueKind::Record ? &field->value->record() : nullptr;
  }
  return rest.empty() && isNumber(*value.info);
}

// Gives each transform one place. Places are not erased, so the indices kept in values stay right
// after `rebind`.
int ClipPose::placeOf(Transform& transform) {
  for (std::size_t i = 0; i < places_.size(); ++i)
    if (places_[i].transform.get() == &transform) return static_cast<int>(i);
  places_.push_back({Ref<Transform>(transform), transform.localEulerAngles()});
  return static_cast<int>(places_.size()) - 1;
}

float ClipPose::read(const Value& value) const {
  Object* const target = value.target.get();
  // A function, so that places_ is indexed only for the kinds that have a place; for the others
  // the index is below 0.
  const auto place = [&]() -> const Place& { return places_[static_cast<std::size_t>(value.place)]; };
  const auto axis = [&value](Vector3 vector) { return axisOf(vector, value.axis); };
  switch (value.kind) {
    case Kind::Position: return axis(place().transform->localPosition());
    case Kind::Rotation: return axis(place().restAngles);
    case Kind::Scale: return axis(place().transform->localScale());
    case Kind::Active: return static_cast<SceneObject*>(target)->activeSelf() ? 1 : 0;
    case Kind::Enabled: return static_cast<Behaviour*>(target)->enabled() ? 1 : 0;
    default: return readNumber(reinterpret_cast<const char*>(target) + value.offset, *value.info);
  }
}

}  // namespace engine
