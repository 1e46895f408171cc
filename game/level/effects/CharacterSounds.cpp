// Sounds of the player's character.

#include "game/level/LevelController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"

#include <algorithm>

namespace SoundFamilies {

using enum AudioEffectClips;
// clang-format off
constexpr AudioEffectClips boost[] = {SFX_Mb_Boost_Activated_04, SFX_Mb_Boost_Activated_05};
// The light collisions and the knockdowns below are separate families, each with its own field for
// the previous clip, so a draw from one does not affect the other.
constexpr AudioEffectClips collision[] = {
    SFX_Mb_Collision_01, SFX_Mb_Collision_02, SFX_Mb_Collision_03, SFX_Mb_Collision_04, SFX_Mb_Collision_05,
    SFX_Mb_Collision_06, SFX_Mb_Collision_07, SFX_Mb_Collision_08, SFX_Mb_Collision_09, SFX_Mb_Collision_10};
constexpr AudioEffectClips knockdown[] = {
    SFX_Mb_Collision_Big_01, SFX_Mb_Collision_Big_02, SFX_Mb_Collision_Big_03, SFX_Mb_Collision_Big_04,
    SFX_Mb_Collision_Big_05};
constexpr AudioEffectClips jump[] = {
    SFX_Mb_DJump_And_Trampoline_01, SFX_Mb_DJump_And_Trampoline_02, SFX_Mb_DJump_And_Trampoline_03,
    SFX_Mb_DJump_And_Trampoline_04, SFX_Mb_DJump_And_Trampoline_05, SFX_Mb_DJump_And_Trampoline_06,
    SFX_Mb_DJump_And_Trampoline_07, SFX_Mb_DJump_And_Trampoline_08, SFX_Mb_DJump_And_Trampoline_09,
    SFX_Mb_DJump_And_Trampoline_10};
constexpr AudioEffectClips window[] = {SFX_Window_01, SFX_Window_02, SFX_Window_03, SFX_Window_04, SFX_Window_05};
constexpr AudioEffectClips goal[] = {SFX_Mb_Goal_01, SFX_Mb_Goal_02, SFX_Mb_Goal_03, SFX_Mb_Goal_04, SFX_Mb_Goal_05};
constexpr AudioEffectClips roto[] = {
    SFX_Mb_Roto_Lift_Reaction, SFX_Mb_Roto_Lift_Reaction_02, SFX_Mb_Roto_Lift_Reaction_03,
    SFX_Mb_Roto_Lift_Reaction_04, SFX_Mb_Roto_Lift_Reaction_05};
constexpr AudioEffectClips rotoRelease[] = {
    SFX_Mb_Roto_Release_01, SFX_Mb_Roto_Release_02, SFX_Mb_Roto_Release_03, SFX_Mb_Roto_Release_04,
    SFX_Mb_Roto_Release_05};
constexpr AudioEffectClips zipline[] = {
    SFX_Mb_Zipline_Activated_01, SFX_Mb_Zipline_Activated_02, SFX_Mb_Zipline_Activated_03,
    SFX_Mb_Zipline_Activated_04, SFX_Mb_Zipline_Activated_05};
// The order matters here, because `PlayFidgetSound` can pick a clip by its position.
constexpr AudioEffectClips fidget[] = {SFX_Mb_Fidget_01, SFX_Mb_Fidget_02, SFX_Mb_Fidget_03};
// This family and the three after it are drawn by `PlayRandomizedClip`, which remembers nothing,
// so a clip can play twice in a row.
constexpr AudioEffectClips skin[] = {
    SFX_Mb_Equip_Skin_01, SFX_Mb_Equip_Skin_02, SFX_Mb_Equip_Skin_03, SFX_Mb_Equip_Skin_04, SFX_Mb_Equip_Skin_05};
constexpr AudioEffectClips shoe[] = {SFX_Mb_Equip_Shoe_01, SFX_Mb_Equip_Shoe_02, SFX_Mb_Equip_Shoe_03};
constexpr AudioEffectClips glove[] = {SFX_Mb_Equip_Glove_01, SFX_Mb_Equip_Glove_02, SFX_Mb_Equip_Glove_03};
constexpr AudioEffectClips back[] = {SFX_Mb_Equip_Back_01, SFX_Mb_Equip_Back_02, SFX_Mb_Equip_Back_03};
// clang-format on

static void playNext(std::span<const AudioEffectClips> family, AudioEffectClips& previous, bool isPlayer) {
  // `previous` refers to the field of the level controller that belongs to this family. For other
  // characters nothing is drawn, so that field keeps its value.
  if (isPlayer) AudioSystem::instance->playEffectClip(LevelController::NextClipRandomize(family, previous), false);
}

}  // namespace SoundFamilies

// Only the player's own character is heard. A `customVolume` of 0 or less selects the call without
// a volume, and `randomPitch` then has no effect.
void LevelController::PlayCharacterSound(
    SoundClip clip, bool isPlayerCharacter, bool force, float customVolume, bool randomPitch) {
  if (!isPlayerCharacter) return;
  if (customVolume > 0)
    AudioSystem::instance->playEffectClip(clip, force, customVolume, randomPitch);
  else
    AudioSystem::instance->playEffectClip(clip, force);
}

// For other characters `currClip` stays as it is too, so it names the last loop that was started
// for the player.
void LevelController::PlayCharacterSoundLooping(LoopingClip clip, bool isPlayerCharacter) {
  if (!isPlayerCharacter) return;
  currClip = clip;
  AudioSystem::instance->CreateLoopingEffectSound(clip, 1, 1, false, 0);
}

// Ends the looping sound without regard to the clip, which is why that parameter has no name. The
// variant with a fade does pass its clip on.
void LevelController::StopCharacterSoundLooping(LoopingClip, bool isPlayerCharacter) {
  if (isPlayerCharacter) AudioSystem::instance->ClearLoopingEffectSound();
}

void LevelController::StopCharacterSoundLoopingWithFade(LoopingClip clip, bool isPlayerCharacter) {
  if (isPlayerCharacter) AudioSystem::instance->ClearLoopingEffectSoundWithFade(clip);
}

// Draws a clip other than the previous one, with equal chances, and stores it in `prevClip`. It
// draws from one number fewer and skips over the previous position: with 5 clips and position 2
// played last, the draw is 0 to 3, where 0 and 1 stay and 2 and 3 become 3 and 4. The family must
// not be empty.
AudioEffectClips LevelController::NextClipRandomize(std::span<const SoundClip> clips, SoundClip& prevClip) {
  const int count = static_cast<int>(clips.size());
  // If the previous clip is not in the family, this equals `count`. All positions can then be
  // drawn, and each draw is below `previous`, so none is shifted.
  const int previous = static_cast<int>(std::ranges::find(clips, prevClip) - clips.begin());
  // A single clip has to repeat. Without this case the shift below would turn position 0 into 1,
  // past the end.
  if (count == 1) return prevClip = clips.front();
  const int drawn = engine::Random::range(0, previous < count ? count - 1 : count);
  return prevClip = clips[drawn < previous ? drawn : drawn + 1];
}

// Every clip has the same chance on each call. The family must not be empty, since the drawn
// number is used as an index unchecked.
void LevelController::PlayRandomizedClip(std::span<const SoundClip> clips) {
  AudioSystem::instance->playEffectClip(clips[engine::Random::range(0, static_cast<int>(clips.size()))], false);
}

// With two clips in the family, excluding the previous one leaves a single choice, so after the
// first play they alternate.
void LevelController::PlayBoostSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::boost, prevBoostClip, isPlayer);
}

void LevelController::PlayCollisionSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::collision, prevCollisionClip, isPlayer);
}

void LevelController::PlayCollisionKonckdownSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::knockdown, prevCollisionKonckdownClip, isPlayer);
}

void LevelController::PlayDoubleJumpAndTrampolineSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::jump, prevJumpAndTrampolineClip, isPlayer);
}

// There is just one clip, so no draw and no field for a previous clip are needed.
void LevelController::PlayFallMistSound(bool isPlayer) { PlayCharacterSound(SoundClip::SFX_Mb_Fall_Mist, isPlayer); }

void LevelController::PlayWindowBreakSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::window, prevWindowBreakClip, isPlayer);
}

void LevelController::PlayGoalSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::goal, prevGoalClip, isPlayer);
}

void LevelController::PlayRotoSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::roto, prevRotoClip, isPlayer);
}

void LevelController::PlayRotoReleaseSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::rotoRelease, prevRotoReleaseClip, isPlayer);
}

void LevelController::PlayZiplineActivateSound(bool isPlayer) {
  SoundFamilies::playNext(SoundFamilies::zipline, prevZiplineActivateClip, isPlayer);
}

// A `type` from 0 to 2 names a clip of the family; any other value, such as -1, plays the drawn
// one. The draw takes place in both cases and updates `prevFidgetClip`. While `IsMuteFidget` is
// set, nothing is drawn or played.
void LevelController::PlayFidgetSound(bool isPlayer, std::int32_t type) {
  if (!isPlayer || IsMuteFidget) return;
  const SoundClip drawn = NextClipRandomize(SoundFamilies::fidget, prevFidgetClip);
  // `true` is enough here, because the first line has already turned other characters away.
  PlayCharacterSound(type >= 0 && type < std::ssize(SoundFamilies::fidget) ? SoundFamilies::fidget[type] : drawn, true);
}

// The equip sounds check for the player themselves, because `PlayRandomizedClip` has no such
// parameter.
void LevelController::PlayEquipSkinSound(bool isPlayer) {
  if (isPlayer) PlayRandomizedClip(SoundFamilies::skin);
}

void LevelController::PlayEquipShoeSound(bool isPlayer) {
  if (isPlayer) PlayRandomizedClip(SoundFamilies::shoe);
}

void LevelController::PlayEquipGloveSound(bool isPlayer) {
  if (isPlayer) PlayRandomizedClip(SoundFamilies::glove);
}

void LevelController::PlayEquipBackSound(bool isPlayer) {
  if (isPlayer) PlayRandomizedClip(SoundFamilies::back);
}
