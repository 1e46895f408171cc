#include "Recipes.hpp"

#include "engine/animation/AnimationClip.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/AssetLoaders.hpp"

#include <algorithm>
#include <map>

// Makes the clip of a figure from a few poses:
//   {"length": 0.5, "loop": true, "joints": [["head", "Body/Head"], ["arm", "Body/ArmR", "Body/ArmL"]],
//    "poses": [[0, {"head": [5, 20, 0], "armR": -40, "armL": 40}], [0.5, {"arm": [0, 0, 90]}]]}
// Times are shares of the length. Values are Euler angles in degrees; a single number is a rotation about x. A joint
// moves smoothly between the poses that name it. Of a pair, "arm" names both joints, "armR" and "armL" one of them; the
// left one is written as if it were the right one. "hold": {joint: value} keeps joints still, whatever the poses say.

using engine::JsonValue;
using engine::Vector3;

namespace {

struct Joint {
  std::string name;
  std::string path;
  std::string leftPath;  // if set, the joint is a pair and this is the left one
  bool shifts = false;   // its values are positions instead of angles
  FIELDS(name, path, leftPath, shifts)
};

struct PoseRecipe {
  float length = 1;
  bool loop = false;
  bool mirrored = false;   // exchanges left and right
  bool alternate = false;  // the poses are the first half; the second half is their mirror image
  std::vector<Joint> joints;
  FIELDS(length, loop, mirrored, alternate, joints)
};

using Keys = std::map<float, Vector3>;                          // by time
using Channels = std::map<std::pair<std::string, bool>, Keys>;  // by path, and `shifts` of the joint

void addValue(Channels& channels, const PoseRecipe& recipe, float time, const JsonValue& named, bool mirrored) {
  const Vector3 value = named.kind == JsonValue::Kind::List ? engine::readJsonAs<Vector3>(named)
                                                            : Vector3(engine::readJsonAs<float>(named), 0, 0);
  for (const Joint& joint : recipe.joints) {
    const bool pair = !joint.leftPath.empty(), whole = named.name == joint.name;
    const bool right = whole || (pair && named.name == joint.name + (mirrored ? 'L' : 'R'));
    const bool left = pair && (whole || named.name == joint.name + (mirrored ? 'R' : 'L'));
    const Vector3 image = value * (joint.shifts ? Vector3(-1, 1, 1) : Vector3(1, -1, -1));
    if (right) channels[{joint.path, joint.shifts}][time] = mirrored && !pair ? image : value;
    if (left) channels[{joint.leftPath, joint.shifts}][time] = image;
    if (left || right) return;
  }
  named.fail("there is no joint " + named.name);
}

// A curve through all keys that does not go beyond them.
engine::Curve smoothCurve(std::vector<engine::CurveKey> keys, const PoseRecipe& recipe) {
  const auto count = std::ssize(keys);
  if (recipe.loop) {
    const auto round = keys;
    for (const auto& key : round) keys.push_back({key.time + recipe.length, key.value});
    for (auto key = round.rbegin(); key != round.rend(); ++key)
      keys.insert(keys.begin(), {key->time - recipe.length, key->value});
  }
  for (std::size_t i = 1; i + 1 < keys.size(); ++i) {
    const float before = (keys[i].value - keys[i - 1].value) / (keys[i].time - keys[i - 1].time);
    const float after = (keys[i + 1].value - keys[i].value) / (keys[i + 1].time - keys[i].time);
    if (before * after > 0) keys[i].inTangent = keys[i].outTangent = 2 * before * after / (before + after);
  }
  if (recipe.loop) return {{keys.begin() + count - 1, keys.begin() + 2 * count + 1}};
  return {keys};
}

void addTracks(engine::AnimationClip& clip, const PoseRecipe& recipe, const Channels::value_type& channel) {
  const auto& [path, shifts] = channel.first;
  constexpr std::pair<char, float Vector3::*> axes[] = {{'x', &Vector3::x}, {'y', &Vector3::y}, {'z', &Vector3::z}};
  for (const auto& [letter, axis] : axes) {
    std::vector<engine::CurveKey> keys;
    for (const auto& [time, value] : channel.second) keys.push_back({time * recipe.length, value.*axis});
    const bool still = std::ranges::all_of(keys, [&](const auto& key) { return key.value == keys[0].value; });
    if (still && keys[0].value == 0) continue;
    clip.tracks.push_back({path,
        std::string(shifts ? "position." : "rotation.") + letter,
        still ? engine::Curve{{keys[0]}} : smoothCurve(keys, recipe)});
  }
}

}  // namespace

std::vector<std::uint8_t> makeClip(const JsonValue& json) {
  const JsonValue* const poses = json.find("poses");
  if (!poses) return bytesOf(writeJson(json));  // written track by track
  const auto recipe = readRecipe<PoseRecipe>(json, {"poses", "hold"});

  Channels channels;
  for (const JsonValue& pose : poses->items) {
    if (pose.items.size() != 2) pose.fail("a pose is [time, {joint: value, …}]");
    const auto time = engine::readJsonAs<float>(pose.items[0]);
    if (time < 0 || (recipe.loop && time >= 1)) pose.fail("the times of a loop lie from 0 to below 1");
    for (const JsonValue& value : pose.items[1].items) {
      addValue(channels, recipe, time, value, recipe.mirrored);
      if (recipe.alternate) addValue(channels, recipe, time + 0.5f, value, !recipe.mirrored);
    }
  }
  if (const JsonValue* const hold = json.find("hold")) {
    Channels held;
    for (const JsonValue& value : hold->items) addValue(held, recipe, 0, value, recipe.mirrored);
    for (const auto& [channel, keys] : held) channels[channel] = keys;
  }
  const auto clip = engine::createAsset<engine::AnimationClip>();
  clip->length = recipe.length;
  clip->loop = recipe.loop;
  for (const auto& channel : channels) addTracks(*clip, recipe, channel);
  return engine::writeAsset(*clip);
}
