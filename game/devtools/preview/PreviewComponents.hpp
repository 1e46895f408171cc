#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/presentation/characters/Character.hpp"

#include <string>

class Block;
namespace engine {
class Animator;
}

// On the model of a character, which has no mesh by itself: puts it together in this skin.
class PreviewCharacter : public engine::Behaviour {
public:
  void onStart() override;

  FIELDS(character)

private:
  Character character = Character::Mabbet;
};

// Builds a block of the track below itself, with its middle here and without pick-ups; nothing of it acts.
class PreviewBlock : public engine::Behaviour {
public:
  void onStart() override;
  void onFrame() override;

  FIELDS(site, identifier)

private:
  Site site{};
  std::string identifier;  // "DOWNTOWN_STEPS"
  BlockTemplate layout;
  JobQueue jobs;
  engine::Ref<Block> block;
};

class ModelPreviewSceneAnimatorUpdater : public engine::Behaviour {
public:
  engine::Ref<engine::Animator> animator;

  void onCreate() override;
};

// On a label: shows a text for some seconds, with all of its parent.
class ProtoDev_Info : public engine::Behaviour {
public:
  static inline engine::Ref<ProtoDev_Info> instance;

  // For 1 to 6 s, by its length and `incTime`; nothing without an instance.
  static void showProtoDev_Info(std::string_view text, float incTime = 0);

  void onCreate() override { instance = this; }
  void onFrame() override;

private:
  float infoDisplayTime = 4;
};
