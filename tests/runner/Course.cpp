/*
 * Gives tests a real run on a track that holds only what they draw. The constructor empties the
 * shipped blocks and starts a run; lay() then turns a picture, one string per lane and one
 * character per cell, into pieces ahead of the runner. play() moves the hero through them frame by
 * frame, flicks at the given places and reports speed, height and states. The pieces hang under
 * one object, so the next lay() can remove them together.
 */
#include "tests/runner/Course.hpp"

#include "engine/time/Time.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/level/objects/Zipline.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "tools/races/SolidsWatch.hpp"

#include <algorithm>
#include <map>

using engine::Vector3;

namespace {

// Clears the loaded assets themselves, so it has to happen before a run builds its level from
// them.
void emptyAllBlocks() {
  for (const engine::Asset<SiteTemplate>& site : ResLoad::instance->SiteTemplates) {
    if (!site) continue;
    for (const engine::Asset<BlockInfo>& list : {site->LevelBlockInfo, site->TransitionBlocks}) {
      if (!list) continue;
      for (BlockTemplate& block : list->Blocks) {
        block.LaneObjects.clear();
        block.LevelTriggers.clear();
      }
    }
  }
}

}  // namespace

Course::Course(PLAYMODE mode) {
  EXPECT_TRUE(director.goHome());
  emptyAllBlocks();
  EXPECT_TRUE(mode == PLAYMODE::free_run ? director.startFreeRun(1) : director.start({}));
  if (const engine::Ref<StatSystem> stats = hero().StatSystem) stats->InitStat(0, 0, 0);
  seconds(1);
}

void Course::lay(const std::vector<std::string>& picture, int speedStep) {
  if (pieces) engine::destroyNow(pieces);
  // The shutters in this list were destroyed with the old pieces.
  shutters.clear();
  RuntimeStatisticsBase::Set(RUNTIMESTAT::SpeedIncreaseCount, speedStep);
  runner().SetX(0);
  runner().Init(0);
  runner().SetRunningState();
  pieces = engine::SceneObject::create("Course");
  startZ = runner().Position().z + 2 * cell;

  // The middle lane lies at x = 0: three lanes start one lane width to the left, a single one at
  // 0.
  float x = -LevelController::LaneWidth * static_cast<float>(picture.size() / 2);
  for (const std::string& lane : picture) {
    for (std::size_t first = 0, end = 0; first < lane.size(); first = end) {
      const bool joins = std::string_view("#W_/").find(lane[first]) != std::string_view::npos;
      // Equal neighbours of these kinds become one piece: "##.#" gives a wall of two cells, a gap
      // and a wall of one. At the lane's end the search finds nothing, and min() turns that into
      // the lane's size.
      end = joins ? std::min(lane.find_first_not_of(lane[first], first), lane.size()) : first + 1;
      build(lane[first], x, startZ + static_cast<float>(first) * cell, static_cast<int>(end - first));
    }
    x += LevelController::LaneWidth;
  }
}

engine::Ref<LaneObject> Course::put(const std::string& name, const Vector3& place) {
  const auto shipped = ResLoad::LoadBundleAsset<engine::Transform>("Templates/Kit/" + name, ResLoad::TemplateExtension);
  const engine::Ref<engine::SceneObject> copy = engine::instantiate(shipped->object(), pieces->transform());
  copy->transform().setPosition(place);
  return copy->getComponent<LaneObject>();
}

void Course::dig(float x, float z, float length) {
  const engine::Ref<engine::SceneObject> hole = engine::SceneObject::create("Hole", pieces->transform());
  // z is the near edge, but the position is the middle. The box is 1.5 shorter than the hole,
  // which leaves 0.75 free at each end.
  hole->transform().setPosition({x, -0.3f, z + length / 2});
  hole->addComponent<engine::BoxCollider>()->setSize({2.7f, 1.4f, length - 1.5f});  // as the level leaves of one
  hole->addComponent<LevelTrigger>()->GlobalType = GLOBALTYPE::Hole;
}

void Course::build(char piece, float x, float z, int cells) {
  // Splits a long piece into the longest templates there are: seven cells of wall become wall-4
  // and, four cells on, wall-3.
  const auto joined = [&](const std::string& name, int longest) {
    for (int first = 0; first < cells; first += longest)
      put(name + "-" + std::to_string(std::min(longest, cells - first)), {x, 0, z + static_cast<float>(first) * cell});
  };
  const auto tie = [&](const char* end, float at) {
    put(end, {x, 0, z + at})->getComponent<Zipline>()->index = 1000;  // no block's
  };
  static const std::map<char, const char*> single = {{'h', "hurdle"},
      {'b', "bar"},
      {'g', "gate"},
      {'T', "tower"},
      {'c', "canopy"},
      {'o', "window"},
      {'x', "stack"},
      {'m', "shutter"},
      {'Z', "wall-1"},
      {'t', "trampoline"},
      {'U', "catapult"},
      {'>', "pad"},
      {'<', "goo"}};
  // No early return, because 'Z' needs both parts: the wall from this table and the start of the
  // rope from the switch below.
  if (const auto found = single.find(piece); found != single.end()) {
    const engine::Ref<LaneObject> object = put(found->second, {x, 0, z});
    if (piece == 'm') shutters.push_back({object, x});
  }
  // clang-format off
  switch (piece) {
    case '#': joined("wall", 4); break;
    case 'W': joined("side", 4); break;
    case '/': joined("ramp", 2); break;
    case 'Z': tie("rope-start", 4.5f); break;
    case 'z': tie("rope-end", 3); break;
    case '_': dig(x, z, static_cast<float>(cells) * cell); break;
    default: break;
  }
  // clang-format on
}

// To the next lane on the right and back, as in the races.
void Course::slideShutters(float seconds) {
  // Rises from 0 to 1 in two seconds and falls back in the next two: 0.5 after one second, 1 after
  // two, 0.5 after three.
  const float share = std::abs(std::remainder(seconds / 2, 2.0f));
  for (const auto& [shutter, x] : shutters) {
    const Vector3 at = shutter->transform().position();
    shutter->transform().setPosition({x + LevelController::LaneWidth * share, at.y, at.z});
  }
}

Course::Run Course::play(float z, const std::vector<Swipe>& swipes, const std::function<bool()>& stopsEarly) {
  Run run;
  MOVEMENTSTATE state = runner().MovementState();
  SolidsWatch solids(&runner());
  auto swipe = swipes.begin();
  bool pressed = false;
  // The limit of 8 seconds ends the loop if the hero never gets to z.
  while (place().z < z && run.seconds < 8) {
    // The finger comes down only just before its flick: a longer touch would be a boost.
    const float ahead = swipe == swipes.end() ? 100 : swipe->z - place().z;
    // The flick waits for both place and height. Press and lift are never done in the same pass,
    // so at least one frame lies between them.
    if (pressed && ahead <= 0 && place().y >= swipe->y) {
      lift(swipe++->type);
      pressed = false;
    } else if (!pressed && ahead < 3 && place().y >= swipe->y - 1) {
      press();
      pressed = true;
    }
    // As quick for a hero as at 20 m/s, so that a shutter meets him at the same place whatever MovementSpeed is.
    slideShutters(run.seconds * runner().BaseSettings->MovementSpeed / 20);
    const float x = place().x;
    frames();
    run.fastestAside = std::max(run.fastestAside, std::abs(place().x - x) / engine::Time::frameTime());
    if (const SolidsFault fault = solids.check(false); fault != SolidsFault::None)
      ADD_FAILURE() << "the hero " << engine::nameOf(fault) << ' ' << solids.details();
    run.seconds += engine::Time::frameTime();
    run.highest = std::max(run.highest, place().y);
    // exchange() returns the state of the last frame and stores the new one, so a state is noted
    // only when it changes.
    if (std::exchange(state, runner().MovementState()) != runner().MovementState())
      run.states += (run.states.empty() ? "" : " ") + engine::nameOf(state);
    if (stopsEarly && stopsEarly()) break;
  }
  // A finger still down would otherwise reach into the next play().
  if (pressed) lift(SWIPETYPE::None);
  return run;
}
