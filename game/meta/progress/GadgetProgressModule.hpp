#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/saves/GadgetPlayerProgression.hpp"
#include "game/meta/tables/GadgetConfigAsset.hpp"
#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"

// The player's gadgets, and the tables with their rules. This component has an object of its own.
class GadgetProgressModule : public engine::Behaviour {
public:
  // Creates the module on the first call.
  static engine::Ref<GadgetProgressModule> instance();

  engine::Asset<PlayerProgress::GadgetPlayerProgression> gadgetProgressions;
  engine::Asset<GadgetConfigAsset> gadgetConfigAsset;
  engine::Asset<GadgetLevelUpCostConfigAsset> gadgetLevelUpCostConfigAsset;

  // The equipped gadget, otherwise the first owned one. An empty id and level 0 if the player has no gadget.
  std::string EquippedOrFirstOwn() const { return gadgetProgressions->value.EquippedOrFirstOwn(); }
  std::int32_t EquippedGadgetLevel() const { return gadgetProgressions->value.Get(EquippedOrFirstOwn()).level; }

  // These functions do not save: call `Save` afterwards.
  void SetEquipped(std::string_view id) { gadgetProgressions->value.SetEquipped(id); }
  void AddLevel(std::string_view id, std::int32_t levels) { gadgetProgressions->value.AddLevel(id, levels); }
  void AddPoints(std::string_view id, std::int32_t points) { gadgetProgressions->value.AddPoints(id, points); }
  void SetIsNew(std::string_view id, bool isNew) { gadgetProgressions->value.SetIsNew(id, isNew); }
  void Save() { gadgetProgressions->Save(); }

  // --- for developers; these functions save

  void GadgetAllLvMax();
  void GadgetAllLvMin();
  void GadgetLockAll();

  void onCreate() override;
};

// Tells the menu about the gadget that is equipped, or else the first owned one.
class PlayerGadgetHelper {
public:
  // True if the gadget is below the last level and the player has enough shards and gold for the next one.
  static bool IsCanUpgradeEquipped();
  // True if the gadget is recommended for the last race reached on the victory road and cannot be upgraded now.
  static bool IsUsingOptimal();
};
