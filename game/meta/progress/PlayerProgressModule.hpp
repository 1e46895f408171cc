#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/progress/PlayerCustomization.hpp"
#include "game/meta/progress/ResourcesPlayerProgress.hpp"
#include "game/meta/progress/SkinsPlayerProgress.hpp"

// What the player owns beside the save data, on an object of its own. Whoever changes a record saves it.
class PlayerProgressModule : public engine::Behaviour {
public:
  // Made, and its records loaded, when it is first asked for.
  static engine::Ref<PlayerProgressModule> instance();

  engine::Asset<PlayerProgress::ResourcesPlayerProgress> resources;
  engine::Asset<PlayerProgress::SkinsPlayerProgress> skinsProgress;
  engine::Asset<PlayerProgress::PlayerCustomization> customization;

  void onCreate() override;
};
