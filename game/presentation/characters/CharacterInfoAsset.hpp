#pragma once

#include "game/framework/config/CharacterInfoAssetBase.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/ui/text/LocId.hpp"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class AsyncLoad;
class CharacterModelAsset;
namespace engine {
class AnimationClip;
class Sprite;
}  // namespace engine

struct CharacterInfo {
  ::Character Character{};
  IntValueFlag UnlockSaveValue{};  // set in the save data when the character is unlocked
  engine::Asset<CharacterModelAsset> characterModelAsset;
  LocId CharacterName{};  // loc_none: the player's nickname
  ResourceNames::Images characterIcon{};
  ResourceNames::Images characterIconHidden{};  // shown while the character is locked
  AudioEffectClips CharacterSelectAudio{};
  AudioEffectClips CharacterSpecialJumpAudio{};
  AudioEffectClips CharacterFallAudio{};
  ::Character CopyValuesFrom{};  // None: this character is not a copy
  AccessoryType defaultAccessory{};
  FIELDS(Character,
      UnlockSaveValue,
      characterModelAsset,
      CharacterName,
      characterIcon,
      characterIconHidden,
      CharacterSelectAudio,
      CharacterSpecialJumpAudio,
      CharacterFallAudio,
      CopyValuesFrom,
      defaultAccessory)
};

// The catalogue of characters. For a character without an entry, an error is logged and an empty row is used.
class CharacterInfoAsset : public CharacterInfoAssetBase {
public:
  using CharacterInfo = ::CharacterInfo;
  struct AnimClipInfo {
    AnimationClipType animationClipType{};
    engine::Asset<engine::AnimationClip> animationClip;
    FIELDS(animationClipType, animationClip)
  };
  struct AnimationClipInfos {
    std::vector<AnimClipInfo> animClipInfos;
    FIELDS(animClipInfos)
  };

  // Both lists begin with the value 1, because `None` has no entry.
  std::vector<CharacterInfo> Characters;
  std::vector<AnimationClipInfos> animationClipInfos;  // the first table is used for all characters
  FIELDS(Characters, animationClipInfos)

  const CharacterInfo& GetCharacterInfo(::Character c) const;
  bool IsCopy(::Character c) const { return GetCharacterInfo(c).CopyValuesFrom != ::Character::None; }
  // The translated name; the player's nickname if the character has no name.
  std::string GetCharacterName(::Character c) const;

  ResourceNames::Images GetCharacterImage(::Character c) const { return GetCharacterInfo(c).characterIcon; }
  engine::Asset<engine::Sprite> GetCharacterIcon(::Character c) const;
  std::shared_ptr<AsyncLoad> GetCharacterIconAsync(::Character c) const;
  engine::Asset<engine::Sprite> GetCharacterLockedIcon(::Character c) const;

  AudioEffectClips GetCharacterSelectAudio(::Character c) const { return GetCharacterInfo(c).CharacterSelectAudio; }
  AudioEffectClips GetCharacterSpecialJumpAudio(::Character c) const {
    return GetCharacterInfo(c).CharacterSpecialJumpAudio;
  }
  AudioEffectClips GetCharacterFallAudio(::Character c) const { return GetCharacterInfo(c).CharacterFallAudio; }

  // Returns null if the table has no clip of this type.
  engine::Asset<engine::AnimationClip> GetAnimationClip(AnimationClipType type) const;
  engine::Asset<engine::AnimationClip> GetAnimationClip(::Character, AnimationClipType type) const {
    return GetAnimationClip(type);
  }

  IntValueFlag GetCharacterUnlockSaveValue(::Character c) const { return GetCharacterInfo(c).UnlockSaveValue; }
  // The next four values come from the GeneralConfigsAsset.
  std::int32_t GetCharacterUnlockType(::Character c) const;
  std::int32_t GetCharacterUnlockPrice(::Character c) const;
  IntValues GetCharacterIntoPoolTimerSaveValue(::Character c) const;
  std::int32_t GetCharacterIntoPoolAfterHours(::Character c) const;
};
