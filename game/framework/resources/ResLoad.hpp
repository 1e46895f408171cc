#pragma once

#include "game/framework/resources/ResLoadBase.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/track/Site.hpp"
#include "game/meta/tables/RepairableType.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/presentation/characters/Character.hpp"

#include <array>
#include <unordered_map>

class AccessoriesAsset;
class AudioBaseAsset;
class BlockGroupsAsset;
class BotBehaviorAsset;
class BotConfigAsset;
class BotGroupsAsset;
class CharacterInfoAsset;
class CurrenciesAsset;
class DebugAsset;
class LaneObjectInfoAsset;
class Multiplayer;
class NamingGenerationAsset;
class RacesAsset;
class RuntimeTextureAtlaser;
class SiteTemplate;
class SpritesLinkerAsset;
class ThemeInfoAsset;
struct BlockTemplate;
struct CharacterInfo;
enum class BlockIdentifier : std::int32_t;
namespace Quennet::Skills {
class ItemAsset;
}
using Quennet::Skills::ItemAsset;
namespace GameSettings {
class DifficultyConfigAsset;
}
namespace engine {
class AudioClip;
class Sprite;
}  // namespace engine

// Access to all configuration of the game, and to its sprites, sounds and templates by name. If something is missing,
// an error is logged and the result is null. A TemplateRef is the root of a template.
class ResLoad : public ResLoadBase {
public:
  using Images = ResourceNames::Images;
  using DataTextures = ResourceNames::DataTextures;
  using EffectTemplates = ResourceNames::EffectTemplates;
  using LoadedImages = ResourceNames::LoadedImages;
  using TemplateRef = engine::Ref<engine::Transform>;

  static inline engine::Ref<ResLoad> instance;

  ResLoad();
  ~ResLoad() override;

  // --- configuration, set in the scene

  engine::Asset<SpritesLinkerAsset> spritesLinkerAsset;
  engine::Asset<CharacterInfoAsset> characterInfoAsset;
  engine::Asset<LaneObjectInfoAsset> laneObjectInfoAsset;
  engine::Asset<ThemeInfoAsset> themeInfoAsset;
  engine::Asset<Multiplayer> multiplayer;
  engine::Asset<RacesAsset> races;
  engine::Asset<GameSettings::DifficultyConfigAsset> difficultyConfig;
  engine::Asset<CurrenciesAsset> currenciesAsset;
  engine::Asset<AccessoriesAsset> accessoriesAsset;
  engine::Ref<RuntimeTextureAtlaser> runtimeTextureAtlaser;
  engine::Asset<DebugAsset> debugAsset;
  engine::Asset<NamingGenerationAsset> namingAsset;
  engine::Asset<BotConfigAsset> BotConfigs;
  engine::Asset<AudioBaseAsset> audioBase;

  // --- set by the first load

  bool FirstLoadDone = false;
  std::array<engine::Asset<SiteTemplate>, static_cast<std::size_t>(Site::COUNT)> SiteTemplates;  // by site
  engine::Asset<BlockGroupsAsset> BlockGroups;
  engine::Asset<BotGroupsAsset> BotGroups;
  engine::Asset<BotBehaviorAsset> BotBehaviors;
  std::unordered_map<GLOBALTYPE, engine::Asset<ItemAsset>> ItemAssetsDict;
  std::vector<engine::Asset<ItemAsset>> ItemAssetsList;

  // --- sprites

  static engine::Asset<engine::Sprite> GetImage(Images imageName);
  static AsyncLoadPtr GetImageAsync(Images image);
  static engine::Asset<engine::Sprite> GetImageWithGlobalType(GLOBALTYPE globalType);
  static AsyncLoadPtr GetImageWithGlobalTypeAsync(GLOBALTYPE globalType);  // null if the type has no row
  static engine::Asset<engine::Sprite> GetLoadedImage(LoadedImages imageName);
  static engine::Asset<engine::Sprite> GetLoadedImage(std::string_view imageName);

  // --- sounds

  // Returns null, without an error, until the sounds are loaded.
  engine::Asset<engine::AudioClip> getAudioEffectClip(AudioEffectClips clip) const;
  engine::Asset<engine::AudioClip> getAudioMusicClip(BackgroundMusic type) const;

  // --- lane objects

  // Returns an empty text for a type without a template.
  static std::string GetLaneObjectPath(
      Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, std::string_view assetName);
  static TemplateRef GetLaneObject(
      Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, std::string_view assetName);
  static AsyncLoadPtr GetLaneObjectAsync(
      Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, std::string_view assetName);
  static LaneObjectAssetType GetLaneObjectAssetType(LaneObjectType type);
  static bool IsLaneObjectPowerUp(LaneObjectType laneObjectType);
  static Theme GetThemeFromSite(Site site);

  // --- cache of templates that races have loaded, by site; the getters return null for an unknown template

  static TemplateRef GetLaneObjectCached(Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex);
  static void AddLaneObjectCached(
      Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, TemplateRef loaded);
  TemplateRef GetSiteTerrainCached(Site site, std::int32_t assetIndex) const;
  void AddSiteTerrainCached(Site site, std::int32_t assetIndex, TemplateRef loaded);
  TemplateRef GetLanePartCached(Site site, std::int32_t assetIndex) const;
  void AddLanePartCached(Site site, std::int32_t assetIndex, TemplateRef loaded);
  TemplateRef GetPropCached(Site site, LaneObjectType laneObjectType) const;
  void AddPropCached(Site site, LaneObjectType laneObjectType, TemplateRef loaded);
  // Clears the cache, including the effects.
  void ClearLaneObjectCache();
  void ForgetTemplates() override;

  // --- other templates

  static std::string GetEffectTemplatePath(EffectTemplates t);  // without extension
  TemplateRef LoadEffect(EffectTemplates t);                    // caches the template
  static TemplateRef GetRepairableObject(RepairableType repairableType);

  // --- look-ups in the configuration

  static std::string GetSiteTemplatePath(Site site);  // without extension
  engine::Asset<ItemAsset> FindItemAsset(GLOBALTYPE globalType) const;
  const BlockTemplate* FindBlockTemplate(BlockIdentifier blockIdentifier) const;
  const CharacterInfo& GetCharacterInfo(Character character) const;
  // Returns the character whose values this one copies, or the character itself.
  Character GetCharacterOriginalType(Character character) const;
  // Returns the bots for the round after `roundsPassed` rounds, which must exist.
  std::string GetBotGroupID(std::int32_t race, std::int32_t roundsPassed) const;

  // --- A/B tests

  bool IsAbTestApplied = false;
  std::int32_t AbTestGroupIndex = -1;  // -1: the control group
  // Call this when save data or configurations from the server have been loaded.
  void ApplyAbTests() override;
  // Copies values of the tuning asset to where they are used: weights of sites, the drag threshold, the limit of loads.
  void LinkValuesFromGeneralConfigs();

  void onCreate() override;
  void onStart() override;

  FIELDS(spritesLinkerAsset,
      characterInfoAsset,
      laneObjectInfoAsset,
      themeInfoAsset,
      multiplayer,
      races,
      difficultyConfig,
      currenciesAsset,
      accessoriesAsset,
      runtimeTextureAtlaser,
      debugAsset,
      namingAsset,
      BotConfigs,
      audioBase)

private:
  struct TemplateCaches;

  engine::Routine LoadSoundEffects();
  engine::Routine FirstLoad();
  engine::Routine loadItems();
  engine::Routine loadSiteTemplates();
  std::int32_t chooseAbTestGroup() const;
  void restoreBlocks();

  std::unique_ptr<TemplateCaches> caches;
  std::unordered_map<AudioEffectClips, engine::Asset<engine::AudioClip>> soundEffectClips;
  bool soundEffectsKnown = false;
};
