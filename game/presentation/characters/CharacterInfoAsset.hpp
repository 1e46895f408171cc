#pragma once

#include "game/framework/config/CharacterInfoAssetBase.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/ui/text/Loc.hpp"

#include <cstdint>
#include <vector>

struct CharacterInfo {
  ::Character Character{};
  IntValueFlag UnlockSaveValue{};  // set in the save data once it is unlocked
  Loc::ID CharacterName{};         // loc_none: the player's nickname
  ResourceNames::Images characterIcon{};
  ResourceNames::Images characterIconHidden{};  // while it is locked
  AudioEffectClips CharacterSelectAudio{};
  AudioEffectClips CharacterSpecialJumpAudio{};
  AudioEffectClips CharacterFallAudio{};
  ::Character CopyValuesFrom{};  // None: it copies nobody
  AccessoryType defaultAccessory{};
  FIELDS(Character,
      UnlockSaveValue,
      CharacterName,
      characterIcon,
      characterIconHidden,
      CharacterSelectAudio,
      CharacterSpecialJumpAudio,
      CharacterFallAudio,
      CopyValuesFrom,
      defaultAccessory)
};

// The catalogue of characters. The look-ups throw for a character without an entry.
class CharacterInfoAsset : public CharacterInfoAssetBase {
public:
  using CharacterInfo = ::CharacterInfo;

  // The first one is character 1: None has no entry.
  std::vector<CharacterInfo> Characters;
  FIELDS(Characters)

  const CharacterInfo& GetCharacterInfo(::Character character) const {
    return Characters.at(static_cast<std::size_t>(engine::toInt(character)) - 1);
  }
  IntValueFlag GetCharacterUnlockSaveValue(::Character character) const {
    return GetCharacterInfo(character).UnlockSaveValue;
  }
};
