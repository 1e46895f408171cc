#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/meta/saves/TimedChestPlayerProgress.hpp"
#include "game/ui/events/InputListener.hpp"

#include <array>
#include <optional>
#include <string>
#include <vector>

class GachaSpriteAsset;
class TimedChestConfigAsset;
namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

// The slot of one training bag.
class UiContent_TimedChestSlot : public engine::Behaviour {
public:
  // The names are those of the animator's states.
  ENUM_IN_CLASS(State, std::uint8_t, empty, waiting, training, collecting)

  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Label> timeText;
  engine::Ref<InputListener> inputListener;
  FIELDS(animator, image, timeText, inputListener)

  // `seconds` is the whole training time for a waiting bag, and the remaining time for a bag in training. Does nothing
  // if neither argument has changed.
  void Show(State state, std::int32_t seconds = 0);
  // Shows a state with a sample text, for work on the template.
  void Preview(State state);

  static std::string WaitText(std::int32_t seconds);       // "120s", "3h"
  static std::string RemainingText(std::int32_t seconds);  // "1h 05m", "01m 01s", "59s"

private:
  std::optional<State> shownState;
  std::int32_t shownSeconds = -1;
};

// The four training bags on the home screen, and their tutorial. Only one bag trains at a time.
class UiContent_TimedChest : public engine::Behaviour {
public:
  static inline engine::Ref<UiContent_TimedChest> instance;

  // Handles a tap on a slot: starts the training, opens a trained bag, or tells the player that the bag must wait.
  void InteractWithChest(std::int32_t slot);

  void onCreate() override;
  void onFrame() override;

  FIELDS(timedChestConfigAsset, gachaSpriteAsset, slots)

private:
  // A saved slot, and the values parsed from its texts.
  struct Bag {
    PlayerProgress::TimedChestEntry saved;
    Rarity rarity{};
    std::int32_t waitInSeconds = 0;
    DateTime started;
  };

  // Parses the saved slot and changes its picture, but only if the slot has changed.
  const Bag& bagIn(std::int32_t slot);
  // The time left for a started bag, in ticks of 100 ns; 0 or less if it is ready.
  std::int64_t ticksLeft(std::int32_t slot);
  void showSlot(std::int32_t slot);
  void teach(std::int32_t slot, UiContent_TimedChestSlot::State state);
  void open(std::int32_t slot);

  engine::Asset<TimedChestConfigAsset> timedChestConfigAsset;
  engine::Asset<GachaSpriteAsset> gachaSpriteAsset;
  std::vector<engine::Ref<UiContent_TimedChestSlot>> slots;

  std::array<Bag, PlayerProgress::TimedChestValue::MAX> known;
};
