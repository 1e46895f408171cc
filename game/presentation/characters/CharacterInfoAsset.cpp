/*
 * Looks up what the game shows and plays for a character, and how it is unlocked. Names, icons and
 * clips come from the lists in this asset, but unlock types, prices and pool values come from the
 * general configuration, which must be available through ResLoad::instance. Both sources are
 * indexed by the character's number through catalogueRow, so their order must follow the enum.
 */
#include "game/presentation/characters/CharacterInfoAsset.hpp"

#include "engine/animation/AnimationClip.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/characters/CatalogueRow.hpp"
#include "game/presentation/characters/CharacterModelAsset.hpp"
#include "game/ui/text/Loc.hpp"

ASSET(CharacterInfoAssetBase, engine::ConfigAsset);
ASSET(CharacterInfoAsset, CharacterInfoAssetBase);

namespace {

constexpr std::int32_t unlockedAtRuntimePrice = 3;

const auto& characterUnlocks() { return ResLoad::instance->GeneralConfigs->characterUnlocks; }
const auto& unlockValuesOf(Character c) { return catalogueRow(characterUnlocks().unlockValues, c, "Character"); }

}  // namespace

const CharacterInfo& CharacterInfoAsset::GetCharacterInfo(::Character c) const {
  return catalogueRow(Characters, c, "Character");
}

std::string CharacterInfoAsset::GetCharacterName(::Character c) const {
  const Loc::ID name = GetCharacterInfo(c).CharacterName;
  return name == Loc::ID{} ? DataHandler::instance->UserNickname() : std::string(Loc::getString(name));
}

engine::Asset<engine::Sprite> CharacterInfoAsset::GetCharacterIcon(::Character c) const {
  return ResLoad::GetImage(GetCharacterImage(c));
}
AsyncLoadPtr CharacterInfoAsset::GetCharacterIconAsync(::Character c) const {
  return ResLoad::GetImageAsync(GetCharacterImage(c));
}
engine::Asset<engine::Sprite> CharacterInfoAsset::GetCharacterLockedIcon(::Character c) const {
  return ResLoad::GetImage(GetCharacterInfo(c).characterIconHidden);
}

// The clip is found by position: Run_Loop has the value 1 and reads entry 0. The type stored in
// the entry is not compared. Without any table, the empty one is searched, which logs an error and
// gives a null clip.
engine::Asset<engine::AnimationClip> CharacterInfoAsset::GetAnimationClip(AnimationClipType type) const {
  static const AnimationClipInfos noTable;
  const AnimationClipInfos& table = animationClipInfos.empty() ? noTable : animationClipInfos.front();
  return catalogueRow(table.animClipInfos, type, "AnimationClipType").animationClip;
}

std::int32_t CharacterInfoAsset::GetCharacterUnlockType(::Character c) const { return unlockValuesOf(c).UnlockType; }

// A runtime price takes precedence over the common price. Otherwise a common price of 0 or more
// replaces the character's own: with an own price of 500, a common price of -1 gives 500 and a
// common price of 0 gives 0.
std::int32_t CharacterInfoAsset::GetCharacterUnlockPrice(::Character c) const {
  const auto& values = unlockValuesOf(c);
  if (values.UnlockType == unlockedAtRuntimePrice) return values.UnlockPriceRuntime;
  const std::int32_t priceOfAll = characterUnlocks().allCharacterOverridePrice;
  return priceOfAll >= 0 ? priceOfAll : values.UnlockPrice;
}

IntValues CharacterInfoAsset::GetCharacterIntoPoolTimerSaveValue(::Character c) const {
  return unlockValuesOf(c).GetIntoPoolTimerSaveValue;
}
std::int32_t CharacterInfoAsset::GetCharacterIntoPoolAfterHours(::Character c) const {
  return unlockValuesOf(c).GetIntoPoolAfterHours;
}
