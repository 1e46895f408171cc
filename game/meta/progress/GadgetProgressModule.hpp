#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/saves/GadgetPlayerProgression.hpp"
#include "game/meta/tables/GadgetConfigAsset.hpp"
#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"

// The player's gadgets and the tables that rule them; on an object of its own.
class GadgetProgressModule : public engine::Behaviour {
public:
  // Made when it is first asked for.
  static engine::Ref<GadgetProgressModule> instance();

  engine::Asset<PlayerProgress::GadgetPlayerProgression> gadgetProgressions;
  engine::Asset<GadgetConfigAsset> gadgetConfigAsset;
  engine::Asset<GadgetLevelUpCostConfigAsset> gadgetLevelUpCostConfigAsset;

  // The equipped one, else the first that is owned; an empty id and level 0 when the player has none.
  std::string EquippedOrFirstOwn() const { return gadgetProgressions->value.EquippedOrFirstOwn(); }
  std::int32_t EquippedGadgetLevel() const { return gadgetProgressions->value.Get(EquippedOrFirstOwn()).level; }

  // The caller saves.
  void SetEquipped(std::string_view id) { gadgetProgressions->value.SetEquipped(id); }
  void AddLevel(std::string_view id, std::int32_t levels) { gadgetProgressions->value.AddLevel(id, levels); }
  void AddPoints(std::string_view id, std::int32_t points) { gadgetProgressions->value.AddPoints(id, points); }
  void SetIsNew(std::string_view id, bool isNew) { gadgetProgressions->value.SetIsNew(id, isNew); }
  void Save() { gadgetProgressions->Save(); }

  // --- for developers; they save

  void GadgetAllLvMax();
  void GadgetAllLvMin();
  void GadgetLockAll();

  void onCreate() override;
};

// What the menu wants to know about the equipped gadget.
class PlayerGadgetHelper {
public:
  // It is below the last level, and shards and gold suffice for the next.
  static bool IsCanUpgradeEquipped();
  // It is recommended for the last race reached on the victory road, and cannot be upgraded now.
  static bool IsUsingOptimal();
};
