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

// For the model of a character, which has no mesh of its own. Builds the mesh for the skin `character`.
class PreviewCharacter : public engine::Behaviour {
public:
  void onStart() override;

  FIELDS(character)

private:
  Character character = Character::Mabbet;
};

// Builds a block of the track below itself, centred here and without pick-ups. The objects of the block do nothing.
class PreviewBlock : public engine::Behaviour {
public:
  void onStart() override;
  void onFrame() override;

  FIELDS(site, identifier)

private:
  Site site{};
  std::string identifier;  // such as "DOWNTOWN_STEPS"
  BlockTemplate layout;
  JobQueue jobs;
  engine::Ref<Block> block;
};

class ModelPreviewSceneAnimatorUpdater : public engine::Behaviour {
public:
  engine::Ref<engine::Animator> animator;

  void onCreate() override;
};

// Sits on a label. Shows a text for some seconds, together with everything below the label's parent.
class ProtoDev_Info : public engine::Behaviour {
public:
  static inline engine::Ref<ProtoDev_Info> instance;

  // Shows the text for 1 to 6 s, depending on its length and `incTime`. Does nothing without an instance.
  static void showProtoDev_Info(std::string_view text, float incTime = 0);

  void onCreate() override { instance = this; }
  void onFrame() override;

private:
  float infoDisplayTime = 4;
};
