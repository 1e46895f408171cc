#pragma once

#include "engine/animation/AnimationClip.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/SceneObject.hpp"

#include <vector>

namespace engine {

// The numbers that clips move on one object and its children. Each is found once, blended between clips and layers and
// then written with the others. What the pose before moved and this one doesn't returns to the value it had at rest.
//   begin(); { beginLayer(); add(…); add(…); endLayer(weight); }…; write();
class ClipPose {
public:
  // Looks everything up anew at the next use; values at rest stay known.
  void rebind(SceneObject& root);

  void begin();
  void beginLayer();
  void add(const Asset<AnimationClip>& clip, float seconds, float weight);
  void endLayer(float weight);
  void write();
  // All of it for one clip alone.
  void show(const Asset<AnimationClip>& clip, float seconds);

private:
  enum class Kind : std::uint8_t { Position, Rotation, Scale, Active, Enabled, Field };
  struct Value {
    Kind kind = Kind::Field;
    std::uint8_t axis = 0;
    Ref<Object> target;
    std::uint32_t offset = 0;         // Field
    const ValueInfo* info = nullptr;  // Field
    int place = -1;                   // Position, Rotation, Scale: in places_

    float rest = 0;
    float delta = 0;  // from rest, the sum of the blend
    float layerDelta = 0;
    float layerWeight = 0;
    std::uint32_t frame = 0;  // of the latest delta
    std::uint32_t layer = 0;  // of the latest layerDelta
    bool away = false;        // from rest, since the latest write
  };
  struct Place {
    Ref<Transform> transform;
    Vector3 restAngles;
    Vector3 values[3];  // by Kind
    std::uint8_t axes[3] = {};
  };
  struct BoundClip {
    Asset<AnimationClip> clip;
    std::vector<int> values;  // one a track, -1 where there is nothing to move
  };

  const BoundClip& bound(const Asset<AnimationClip>& clip);
  int find(const AnimationTrack& track);
  bool locate(const AnimationTrack& track, Value& value);
  int placeOf(Transform& transform);
  float read(const Value& value) const;
  void writePlace(Place& place);

  void moveInFrame(int index);

  Ref<SceneObject> root_;
  std::vector<BoundClip> clips_;
  std::vector<Value> values_;
  std::vector<Place> places_;
  std::vector<int> moved_;       // in this frame
  std::vector<int> movedLayer_;  // in this layer
  std::uint32_t frame_ = 0;
  std::uint32_t layer_ = 0;
};

}  // namespace engine
