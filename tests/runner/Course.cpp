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
#include "game/util/gameplay/Gval.hpp"

using engine::Vector3;

namespace {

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
  RuntimeStatisticsBase::Set(RUNTIMESTAT::SpeedIncreaseCount, speedStep);
  runner().SetX(0);
  runner().Init(0);
  runner().SetRunningState();
  pieces = engine::SceneObject::create("Course");
  startZ = runner().Position().z + 2 * cell;

  float x = picture.size() == 1 ? 0 : -LevelController::LaneWidth;
  for (const std::string& lane : picture) {
    for (std::size_t first = 0, end = 0; first < lane.size(); first = end) {
      const bool joins = std::string_view("#W_/").find(lane[first]) != std::string_view::npos;
      end = joins ? std::min(lane.find_first_not_of(lane[first], first), lane.size()) : first + 1;
      build(lane[first], x, startZ + static_cast<float>(first) * cell, static_cast<float>(end - first) * cell);
    }
    x += LevelController::LaneWidth;
  }
}

engine::Ref<engine::SceneObject> Course::addBox(
    std::int32_t layer, float x, float z, float low, float high, float depth) {
  const engine::Ref<engine::SceneObject> box = engine::SceneObject::create("Box", pieces->transform());
  box->setLayer(layer);
  box->transform().setPosition({x, 0, z});
  const engine::Ref<engine::BoxCollider> collider = box->addComponent<engine::BoxCollider>();
  collider->setSize({2.7f, high - low, depth});
  collider->setCenter({0, (low + high) / 2, depth / 2});
  const engine::Ref<LaneObject> object = box->addComponent<LaneObject>();
  object->CustomShape = true;
  object->MyCollider = collider;
  return box;
}

void Course::build(char piece, float x, float z, float length) {
  const auto solid = [&](float low, float high, float depth) {
    return addBox(Gval::layer_Obstacle, x, z, low, high, depth);
  };
  const auto trigger = [&](GLOBALTYPE type, float from, float low, float depth) {
    addBox(Gval::layer_Trigger, x, from, low, 0.4f, depth)->addComponent<LevelTrigger>()->GlobalType = type;
  };
  const auto pad = [&](GLOBALTYPE type) { trigger(type, z + cell - 3, 0, 3); };
  const auto ropeEnd = [&](bool isStart, float height, float at) {
    const engine::Ref<Zipline> end = engine::SceneObject::create("Rope", pieces->transform())->addComponent<Zipline>();
    end->transform().setPosition({x, height, at});
    end->isStartPiece = isStart;
    end->index = 1000;  // no block's
  };

  // clang-format off
  switch (piece) {
    case 'h': solid(0, 1.4f, 0.5f); break;
    case 'b': solid(0.9f, 2.2f, 0.5f); break;
    case 'g': solid(0.9f, 4, 0.5f); break;
    case '#': solid(0, 4, length); break;
    case 'W': solid(-1, 6, length); break;
    case 'T': solid(0, 10, cell); break;
    case 'c': solid(0, 10, cell); addBox(Gval::layer_Obstacle, x, z - 1.5f, 7, 7.3f, 1.5f); break;
    case 'x': solid(0, 4, 1)->getComponent<LaneObject>()->isHitKnockdown = true; break;
    case 'Z': solid(0, 4, cell); ropeEnd(true, 5.6f, z + cell - 1.5f); break;
    case 'z': ropeEnd(false, 3.2f, z); break;
    case '_': trigger(GLOBALTYPE::Hole, z + 0.15f, -1, length - 0.3f); break;
    case 't': pad(GLOBALTYPE::JumpTrigger); break;
    case 'U': pad(GLOBALTYPE::JumpTrigger2); break;
    case '>': pad(GLOBALTYPE::SpeedUpTrigger); break;
    case '<': pad(GLOBALTYPE::SlowDownTrigger); break;
    case '/': addBox(Gval::layer_Ramp, x, z, 0, std::hypot(length, 4.0f), 4)
                  ->transform().setEulerAngles({std::atan2(length, 4.0f) * engine::radiansToDegrees, 0, 0}); break;
    default: break;
  }
  // clang-format on
}

Course::Run Course::play(float z, const std::vector<Swipe>& swipes, const std::function<bool()>& stopsEarly) {
  Run run;
  MOVEMENTSTATE state = runner().MovementState();
  auto swipe = swipes.begin();
  bool pressed = false;
  while (place().z < z && run.seconds < 8) {
    // The finger comes down only just before its flick: a longer touch would be a boost.
    const float ahead = swipe == swipes.end() ? 100 : swipe->z - place().z;
    if (pressed && ahead <= 0 && place().y >= swipe->y) {
      lift(swipe++->type);
      pressed = false;
    } else if (!pressed && ahead < 3 && place().y >= swipe->y - 1) {
      press();
      pressed = true;
    }
    frames();
    run.seconds += engine::Time::frameTime();
    run.highest = std::max(run.highest, place().y);
    if (std::exchange(state, runner().MovementState()) != runner().MovementState())
      run.states += (run.states.empty() ? "" : " ") + engine::nameOf(state);
    if (stopsEarly && stopsEarly()) break;
  }
  if (pressed) lift(SWIPETYPE::None);
  return run;
}
