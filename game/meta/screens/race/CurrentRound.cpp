/*
 * Derives the number, runner counts, texts, animation states and portraits of a round from
 * RaceModule, Main and the player's progress. Nothing is cached: as soon as roundsPassed changes,
 * number() and the functions built on it speak of the next round. Callers that still need the old
 * round must read it first.
 */
#include "game/meta/screens/race/CurrentRound.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/graphics/Sprite.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"

namespace CurrentRound {

std::int32_t number() { return RaceModule::Instance()->roundsPassed + 1; }

std::int32_t runners() { return RaceModule::Instance()->Race().PlayerCounts().at(number() - 1); }

std::int32_t QualifyingCount() { return RaceModule::Instance()->Race().QualifyingPositions().at(number() - 1); }

std::string qualifyingRule() {
  return Tools::StringFormat(Loc::getString(Loc::ID::txt_reach_top_to_qualify), {std::to_string(QualifyingCount())});
}

void showOn(engine::Animator& rounds, std::string_view outcome) {
  // With roundsPassed at 1 and the outcome "Pass" this plays "QualifyingGroup_Race_2_Pass".
  rounds.play(Tools::StringFormat("QualifyingGroup_Race_{0}_{1}", {std::to_string(number()), outcome}));
}

engine::Asset<engine::Sprite> playerPortrait() {
  const PlayerProgressModule& progress = *PlayerProgressModule::instance();
  return progress.skinsAsset->GetSkinStyleBySkinID(progress.skinsProgress->value.equipped).sprite;
}

engine::Asset<engine::Sprite> opponentPortrait(std::int32_t index) {
  const std::vector<std::int32_t>& skins = Main::instance->skinIndexes;
  // The list holds indexes into the skins table: with {4, 7}, opponent 1 gets style 7, and
  // opponent 2 falls back to style 0.
  const bool known = index >= 0 && index < std::ssize(skins);
  if (!known) Log::WriteWarning("There is no skin for opponent " + std::to_string(index));
  return PlayerProgressModule::instance()->skinsAsset->GetSkinStyleByIndex(known ? skins[index] : 0).sprite;
}

}  // namespace CurrentRound
