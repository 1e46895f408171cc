#pragma once

#include "engine/animation/AnimationClip.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/SceneObject.hpp"

#include <vector>

namespace engine {

// The values that clips animate on one object and the objects below it. The values of several clips and layers are
// blended and then written together. A value that the previous pose changed and this one does not returns to its value
// at rest.
//   begin(); { beginLayer(); add(…); add(…); endLayer(weight); }…; write();
class ClipPose {
public:
  // Looks up all targets again at the next use. The values at rest stay known.
  void rebind(SceneObject& root);

  void begin();
  void beginLayer();
  void add(const Asset<AnimationClip>& clip, float seconds, float weight);
  void endLayer(float weight);
  void write();
  // Does all this for a single clip.
  void show(const Asset<AnimationClip>& clip, float seconds);

private:
  enum class Kind : std::uint8_t { Position, Rotation, Scale, Active, Enabled, Field };
  struct Value {
    Kind kind = Kind::Field;
    std::uint8_t axis = 0;
    Ref<Object> target;
    std::uint32_t offset = 0;         // Field
    const ValueInfo* info = nullptr;  // Field
    int place = -1;                   // Position, Rotation, Scale: index in places_

    float rest = 0;
    float delta = 0;  // difference from `rest` after the blend so far
    float layerDelta = 0;
    float layerWeight = 0;
    std::uint32_t frame = 0;  // of the latest change to `delta`
    std::uint32_t layer = 0;  // of the latest change to `layerDelta`
    bool away = false;        // not at rest since the latest `write`
  };
  struct Place {
    Ref<Transform> transform;
    Vector3 restAngles;
    Vector3 values[3];  // by Kind
    std::uint8_t axes[3] = {};
  };
  struct BoundClip {
    Asset<AnimationClip> clip;
    std::vector<int> values;  // index in values_ for each track; -1 if there is nothing to animate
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
  std::vector<int> moved_;       // indexes of the values that change in this frame
  std::vector<int> movedLayer_;  // indexes of the values that change in this layer
  std::uint32_t frame_ = 0;
  std::uint32_t layer_ = 0;
};

}  // namespace engine
