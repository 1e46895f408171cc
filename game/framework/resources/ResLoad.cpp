/*
 * Loads the game's shared data at the start and afterwards serves sprites, sounds, items and scene
 * templates. FirstLoad runs as a routine: items and site templates come first, then the values
 * from GeneralConfigs are passed on to them, and FirstLoadDone is set at the end. ApplyAbTests may
 * replace GeneralConfigs by a changed copy, and then passes the values on again. Templates that
 * were loaded for a site can be kept in tables, which stay filled until they are cleared. The
 * static functions work through `instance`, so most of them need onCreate to have run.
 */
#include "game/framework/resources/ResLoad.hpp"

#include "engine/app/Application.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/ui/EventSystem.hpp"
#include "game/devtools/debug/AbTestOverrider.hpp"
#include "game/devtools/skills/ItemAsset.hpp"
#include "game/framework/config/CurrenciesAsset.hpp"
#include "game/framework/config/DebugAsset.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/BlockGroupsAsset.hpp"
#include "game/level/objects/GlobalTypeInfoAsset.hpp"
#include "game/level/objects/LaneObjectInfoAsset.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/track/Site.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"
#include "game/meta/tables/DifficultyConfigAsset.hpp"
#include "game/meta/tables/RepairableType.hpp"
#include "game/opponents/bots/BotConfigAsset.hpp"
#include "game/opponents/bots/BotGroupsAsset.hpp"
#include "game/opponents/bots/NamingGenerationAsset.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/presentation/audio/AudioBaseAsset.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/presentation/characters/AccessoriesAsset.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/widgets/SpritesLinkerAsset.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/IntPacker.hpp"
#include "game/util/collections/Array.hpp"
#include "game/util/collections/SmallDictionary.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/TransformExtensions.hpp"
#include "game/util/text/Joined.hpp"

#include <algorithm>
#include <cstdio>

using engine::Asset;
using engine::nameOf;
using engine::nextFrame;
using engine::toInt;
using engine::Transform;

COMPONENT(ResLoad, ResLoadBase);

template <class Key> using Templates = std::unordered_map<Key, ResLoad::TemplateRef>;
// A few sites at a time, each with its own table.
template <class Table> using BySite = Int16SmallDictionary<std::shared_ptr<Table>>;
// Lane objects are found by a packed key, terrain and lane parts by their index, and props by the
// number of their type. Effects belong to no site, so they have a single table.
struct ResLoad::TemplateCaches {
  BySite<Templates<std::uint32_t>> DictSiteToDictLaneObjectTemplate{5};
  BySite<Array<TemplateRef>> DictToTerrainPieceTemplate{3};
  BySite<Array<TemplateRef>> DictToLanePartTemplate{3};
  BySite<Templates<std::int16_t>> DictToDictPropTemplate{2};
  Int16SmallDictionary<TemplateRef> DictEffectTemplates{45};
};

ResLoad::ResLoad() : caches(std::make_unique<TemplateCaches>()) {}
// The destructor is defined here because a unique_ptr needs the complete type to delete it, and
// TemplateCaches is complete only below its definition above.
ResLoad::~ResLoad() = default;

namespace {

constexpr std::int32_t spritesIndex = 1;  // index of the prefix in the resource paths

std::string effectClipPath(AudioEffectClips clip) { return "Audio/Effect/" + nameOf(clip); }
std::string imagePath(ResLoad::Images image) { return "Sprites/" + nameOf(image); }

// Packs the type, as two bytes, the shared flag and the index into one number. The index must stay
// below 256: it is cut to one byte, so 256 would give the same key as 0. The site is not part of
// the key, because each site has its own table.
std::uint32_t laneObjectKey(LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex) {
  std::uint8_t high;
  const std::uint8_t low = IntPacker::ShortToBytes(toInt(type), high);
  return static_cast<std::uint32_t>(
      IntPacker::BytesToInt(usesSharedAsset, low, high, static_cast<std::uint8_t>(assetIndex)));
}

// Code that only reads checks the result for null, which stands for a site without a table.
// makeTableOf adds the table first and can dereference the result at once.
template <class Table> Table* tableOf(const Int16SmallDictionary<std::shared_ptr<Table>>& sites, Site site) {
  return sites.Get(toInt(site)).get();
}

// The arguments reach the constructor only when the site gets its table; later calls ignore them.
// For the hash maps the number is a minimum of buckets to start with, not a limit on entries.
template <class Table, class... Arguments>
Table& makeTableOf(Int16SmallDictionary<std::shared_ptr<Table>>& sites, Site site, Arguments... arguments) {
  if (!sites.Contains(toInt(site))) sites.Add(toInt(site), std::make_shared<Table>(arguments...));
  return *tableOf(sites, site);
}

// A missing table and a missing key give the same empty reference, so callers need just one check.
template <class Key> ResLoad::TemplateRef findIn(const std::unordered_map<Key, ResLoad::TemplateRef>* table, Key key) {
  if (!table) return {};
  const auto found = table->find(key);
  return found == table->end() ? ResLoad::TemplateRef() : found->second;
}

}  // namespace

void ResLoad::onCreate() {
  ResLoadBase::onCreate();
  // A second instance is reported but still takes the place of the first.
  if (instance) Log::WriteError("multiple instances of ResLoad");
  instance = this;
}

void ResLoad::onStart() {
  // The two routines do not wait for each other, so FirstLoadDone says nothing about whether the
  // sound effects are ready.
  startRoutine(LoadSoundEffects());
  startRoutine(FirstLoad());
}

// --- what is loaded at the start

engine::Routine ResLoad::LoadSoundEffects() {
  soundEffectClips.clear();
  soundEffectsKnown = true;
  // All clips are requested before the first wait, so that the queue can work on several at a
  // time. Waiting for them in the order of the requests costs no time, because the queue finishes
  // its loads in that order too.
  std::vector<std::pair<AudioEffectClips, AsyncLoadPtr>> loads;
  for (const AudioEffectClips clip : audioBase->effectClips)
    if (clip != AudioEffectClips::None)
      loads.emplace_back(clip, LoadBundleAssetAsync<engine::AudioClip>(effectClipPath(clip), SoundExtension));
  for (const auto& [clip, load] : loads) {
    co_await loaded(load);
    if (const auto sound = load->get<engine::AudioClip>())
      soundEffectClips[clip] = sound;
    else
      Log::WriteError("Audio clip not found " + load->path);
  }
}

engine::Routine ResLoad::FirstLoad() {
  using Quennet::Database::KeyValueDevice;
  SettingsBase& settings = *SettingsBase::_instance;
  // Stays empty if there is no database for settings or if the stored version matches the present
  // one. Otherwise the jobs can proceed while the assets below are loading.
  Quennet::Database::JobArray seeding;
  if (Database::instance && Database::instance->settingsDevice &&
      settings.GetSettingDevice(KeyValueDevice::GhostDataSeedVersion) !=
          std::to_string(multiplayer->seedGhostDataVersion))
    seeding = multiplayer->SeedDataToDatabaseGhosts();

  co_await loadItems();
  co_await loadSiteTemplates();
  co_await nextFrame;
  // This needs the site templates, since it hands them their weights and skips those that are
  // still null.
  LinkValuesFromGeneralConfigs();
  for (const auto& site : SiteTemplates) {
    if (!site) continue;
    site->CategorizeBlocks();
    site->ResetRunValues();
  }

  if (!seeding.empty()) {
    // The last job stands for the result of the whole seeding. If it did not succeed, the stored
    // version is emptied, and an empty text differs from any number in the comparison above.
    const Quennet::Database::Job& commit = *seeding.back();
    while (!commit.isDone()) co_await nextFrame;
    // If seeding has failed, the next start tries again.
    if (commit.done != Quennet::Database::JobDoneBase::Done)
      settings.SetSettingDevice(KeyValueDevice::GhostDataSeedVersion, "", true);
  }

  BlockGroups = LoadBundleAsset<BlockGroupsAsset>("XFiles/Races/BlockGroups", AssetExtension);
  BotGroups = LoadBundleAsset<BotGroupsAsset>("XFiles/Races/BotGroups", AssetExtension);
  BotBehaviors = LoadBundleAsset<BotBehaviorAsset>("XFiles/Races/BotBehaviors", AssetExtension);
  // Set last, so that code which sees it finds all assignments above made. An asset that could not
  // be loaded does not prevent it.
  FirstLoadDone = true;
}

engine::Routine ResLoad::loadItems() {
  ItemAssetsList.clear();
  ItemAssetsDict.clear();
  std::vector<AsyncLoadPtr> loads;
  // The index is the number of the type. It starts at 1, so row 0 gets no item.
  for (std::size_t i = 1; i < globalTypeInfoAsset->infos.size(); ++i)
    if (const auto type = static_cast<GLOBALTYPE>(i); globalTypeInfoAsset->checkFlag(type, GLOBALTYPE_FLAG::Skill))
      loads.push_back(LoadBundleAssetAsync<ItemAsset>("XFiles/Items/" + nameOf(type), AssetExtension));
  for (const AsyncLoadPtr& load : loads) {
    co_await loaded(load);
    const auto item = load->get<ItemAsset>();
    if (!item) {
      Log::WriteError("ItemAsset not found " + load->path);
      // A missing item leaves no gap in the list, so a position in ItemAssetsList does not tell
      // the type.
      continue;
    }
    // The key is the type stored in the asset, not the one whose name formed the path.
    ItemAssetsDict[item->globalType] = item;
    ItemAssetsList.push_back(item);
  }
}

engine::Routine ResLoad::loadSiteTemplates() {
  std::vector<AsyncLoadPtr> loads;
  // Entry 0 stays unused, because the index is the number of the site. With a cost of 0 these
  // loads add nothing to the sums that end a pass of EndOfFrameStep, so the limit per frame does
  // not stop them.
  for (std::size_t site = 1; site < SiteTemplates.size(); ++site)
    loads.push_back(LoadBundleAssetAsync<SiteTemplate>(
        GetSiteTemplatePath(static_cast<Site>(site)), AssetExtension, 0, /*cost*/ 0));
  asyncLoadQueue->EndOfFrameStep();  // starts all of them at once
  for (std::size_t i = 0; i < loads.size(); ++i) {
    co_await loaded(loads[i]);
    // The first load belongs to site 1, hence the shift by one. If the asset is missing, the entry
    // becomes null, and the loops over SiteTemplates skip it.
    SiteTemplates[i + 1] = loads[i]->get<SiteTemplate>();
  }
}

// --- A/B tests

std::int32_t ResLoad::chooseAbTestGroup() const {
  const auto& groups = GeneralConfigs->GetAbTestGroups();
  const auto count = static_cast<std::int32_t>(groups.size());
  // An override of -1 means that there is none. An index beyond the last group, such as 5 with
  // three groups, selects no group at all, which counts as the control group.
  if (const std::int32_t forced = AbTestOverrider::Value(); forced != -1) return forced < count ? forced : -1;

  const auto userId = static_cast<std::uint64_t>(MainBase::UserDataInstance()->getLong(LongValues::PluginUserId2));
  // A number from 0 to 99 that depends only on the user, so the same user stays in the same group
  // while the percentages are unchanged. The unsigned type keeps the remainder from being
  // negative.
  const auto share = static_cast<std::int32_t>(userId % 100);
  std::int32_t sum = 0;
  for (std::int32_t i = 0; i < count; ++i) {
    sum += groups[i].percentageOfUsers;
    // With groups of 20 and 30 percent the sums are 20 and 50. User 1234 has share 34, which is
    // not below 20 but is below 50, and gets group 1. Shares from 50 to 99 get no group.
    if (sum > share) return i;
  }
  return -1;
}

void ResLoad::restoreBlocks() {
  for (const auto& site : SiteTemplates) {
    // A site without kept originals still has its own blocks and needs no new sorting.
    if (!site || (!site->LevelBlockInfoOriginal && !site->TransitionBlocksOriginal)) continue;
    const auto restore = [](Asset<BlockInfo>& present, Asset<BlockInfo>& original) {
      // The exchange also empties the original, so a second call without a new replacement changes
      // nothing.
      if (original) present = std::exchange(original, nullptr);
    };
    restore(site->LevelBlockInfo, site->LevelBlockInfoOriginal);
    restore(site->TransitionBlocks, site->TransitionBlocksOriginal);
    site->CategorizeBlocks();
  }
}

void ResLoad::ApplyAbTests() {
  AbTestGroupIndex = chooseAbTestGroup();
  // Builds the name under which analytics knows this setup. Version 2.0 with the config name
  // "spring" and a nameless second group gives "2.0.spring group1". The suffix "control" is added
  // only if groups exist.
  std::string configuration = engine::Application::instance().settings().version;
  if (!GeneralConfigs->ConfigVersionName.empty()) configuration += "." + GeneralConfigs->ConfigVersionName;
  // Kept at the first call only. Later GeneralConfigs may already be a changed copy, which must
  // not be taken for the original.
  if (!GeneralConfigsOriginal) GeneralConfigsOriginal = GeneralConfigs;

  // Must come before a group is applied, so that the group starts from the original blocks and not
  // from those of an earlier group.
  restoreBlocks();
  const auto groups = GeneralConfigs->GetAbTestGroups();  // a copy, because applying a group may replace the asset
  if (AbTestGroupIndex < 0) {
    if (!groups.empty()) configuration += " control";
    GeneralConfigs = GeneralConfigsOriginal;
  } else {
    // The loaded asset itself is not to be changed, and a copy that already has a group applied
    // would mix the values of two groups. In both cases a new copy of the original is made. A copy
    // without a group is used as it is.
    if (!GeneralConfigs->RuntimeVersion || GeneralConfigs->AbTestApplied) {
      GeneralConfigs = engine::clone(GeneralConfigsOriginal);
      GeneralConfigs->RuntimeVersion = true;
    }
    const auto& group = groups[AbTestGroupIndex];
    GeneralConfigs->ApplyAbTestGroup(group, *this);
    configuration += " " + (group.groupName.empty() ? "group" + std::to_string(AbTestGroupIndex) : group.groupName);
  }

  if (Analytics::Instance) {
    Analytics& analytics = *Analytics::Instance;
    analytics.ConfigNumberString = configuration;
    analytics.SetUserPropertyStringBypassCache(Analytics::USER_PROPERTY::config, configuration);
    analytics.SetUserPropertyString(Analytics::USER_PROPERTY::config, configuration);
    // Sending resumes only after the configuration has been set, so that events sent from here on
    // can be assigned to it.
    analytics.ResumeEventSending();
  }
  // GeneralConfigs may be another object now, so the values taken from the former one must be
  // replaced.
  LinkValuesFromGeneralConfigs();
  // There may be no runner at this moment; in that case there is nothing to reload.
  if (const auto hero = NullSafeHelper::NullSafeGetComponent<MainCharacterController>(Gval::playerTransform))
    hero->GeneralConfigsReload();
  IsAbTestApplied = true;
}

void ResLoad::LinkValuesFromGeneralConfigs() {
  // These are copies. A change to GeneralConfigs has no effect on them until this method runs
  // again.
  LevelController::LaneWidth = GeneralConfigs->LaneWidth;
  LevelController::LayerHeight = GeneralConfigs->LayerHeight;
  const auto& sites = GeneralConfigs->siteValues.sites;
  for (std::size_t i = 1; i < std::min(sites.size(), SiteTemplates.size()); ++i) {
    SiteTemplate* const site = SiteTemplates[i].get();
    if (!site) continue;
    // The rows of the config begin with site 1 while the templates keep entry 0 free, so row 0
    // belongs to template 1.
    const auto& values = sites[i - 1];
    // A mismatch is only reported. The weights are still assigned by position, so both lists must
    // have the same order.
    if (site->site != values.site)
      Log::WriteError(
          "site arrays mismatch at index " + std::to_string(i) + " " + nameOf(site->site) + " " + nameOf(values.site));
    site->ShareWeights(GeneralConfigs, i - 1);
  }
  if (MainBase::DummyEventSystemInstance)
    MainBase::DummyEventSystemInstance->setDragThreshold(GeneralConfigs->swipeSettings.UiPixelDragThreshold);
  if (asyncLoadQueue) {
    const std::int32_t limit = GeneralConfigs->performanceSettings.maxSimultaneousResourceLoads;
    // Zero or a negative number in the config selects the default of 15.
    asyncLoadQueue->maxSimultaneous = limit > 0 ? limit : AsyncLoadQueue::MaxSimultaneousDefault;
  }
}

// --- sprites

Asset<engine::Sprite> ResLoad::GetImage(Images imageName) {
  // Also covers calls made before onCreate, which get null and an error in the log.
  if (imageName == Images::None || !instance) {
    Log::WriteError("Sprite not found. ImageName: " + nameOf(imageName));
    return nullptr;
  }
  return LoadBundleAsset<engine::Sprite>(imagePath(imageName), ImageExtension, spritesIndex);
}

AsyncLoadPtr ResLoad::GetImageAsync(Images image) {
  return GetSpriteAsync(imagePath(image), ImageExtension, spritesIndex);
}

// Returns the row of the type, or null, with an error in the log, if it has none.
static const GlobalTypeInfoAsset::GlobalTypeInfo* infoWithImage(GLOBALTYPE globalType) {
  // The number of the type is its row, and row 0 counts as no type. The instance is checked first
  // because the table is reached through it.
  if (ResLoad::instance && toInt(globalType) > 0) {
    const auto& infos = ResLoad::instance->globalTypeInfoAsset->infos;
    if (static_cast<std::size_t>(toInt(globalType)) < infos.size()) return &infos[toInt(globalType)];
  }
  Log::WriteError("Sprite not found with globalType: " + Tools::numberAndName(globalType) + " instance " +
                  (ResLoad::instance ? "True" : "False"));
  return nullptr;
}

Asset<engine::Sprite> ResLoad::GetImageWithGlobalType(GLOBALTYPE globalType) {
  const auto* const info = infoWithImage(globalType);
  if (!info) return nullptr;
  const auto sprite = GetImage(info->image);
  // GetImage knows only the image, so this second entry adds the type that led to it.
  if (!sprite) Log::WriteError("Sprite not found with globalType: " + Tools::numberAndName(globalType));
  return sprite;
}

AsyncLoadPtr ResLoad::GetImageWithGlobalTypeAsync(GLOBALTYPE globalType) {
  const auto* const info = infoWithImage(globalType);
  // A null result can be passed to loaded(), which then does not wait, but it must be checked
  // before its asset is read.
  return info ? GetImageAsync(info->image) : nullptr;
}

Asset<engine::Sprite> ResLoad::GetLoadedImage(LoadedImages imageName) {
  // As an unsigned number a negative value becomes very large, so the single comparison with the
  // size below rejects it too.
  const auto index = static_cast<std::size_t>(toInt(imageName));
  if (imageName == LoadedImages::None || !instance || index >= instance->spritesLinkerAsset->LoadedImages.size()) {
    Log::WriteError("Image wass null with type " + nameOf(imageName));
    return nullptr;
  }
  return instance->spritesLinkerAsset->LoadedImages[index];
}

Asset<engine::Sprite> ResLoad::GetLoadedImage(std::string_view imageName) {
  const auto image = engine::parse<LoadedImages>(imageName);
  if (!image) Log::WriteError(joined("Enum to string failed ", imageName, " there is no such value"));
  // An unknown name continues as None, so the other overload logs a second error and returns null.
  return GetLoadedImage(image.value_or(LoadedImages::None));
}

// --- sounds

Asset<engine::AudioClip> ResLoad::getAudioEffectClip(AudioEffectClips clip) const {
  // Until LoadSoundEffects has set this flag, a missing clip is expected and not logged.
  if (!soundEffectsKnown) return nullptr;
  const auto found = soundEffectClips.find(clip);
  if (found != soundEffectClips.end()) return found->second;
  Log::WriteError("Audio clip was null: " + nameOf(clip));
  return nullptr;
}

Asset<engine::AudioClip> ResLoad::getAudioMusicClip(BackgroundMusic type) const {
  return LoadBundleAsset<engine::AudioClip>("Audio/Music/" + nameOf(type), SoundExtension);
}

// --- lane objects

std::string ResLoad::GetLaneObjectPath(
    Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, std::string_view assetName) {
  // The kind decides which parameters matter. Obstacles use the theme, the site or "Shared", the
  // type and the asset name, but not the index. Collectables use just the type and the index.
  const LaneObjectAssetType kind = GetLaneObjectAssetType(type);
  if (kind == LaneObjectAssetType::Obstacle)
    return joined(TemplatesFolder,
        "LaneObjects/Obstacles/",
        nameOf(GetThemeFromSite(site)),
        "/",
        usesSharedAsset ? "Shared" : nameOf(site),
        "/",
        nameOf(type),
        "/",
        assetName);
  if (kind == LaneObjectAssetType::Collectable) {
    char number[16];
    // Files are numbered from 01 while indices start at 0: index 0 gives "01" and index 9 gives
    // "10".
    std::snprintf(number, sizeof number, "%02d", assetIndex + 1);
    return joined(TemplatesFolder, "LaneObjects/Collectables/", nameOf(type), "/", number);
  }
  Log::WriteError("Unhandled LaneObjectAssetType " + Tools::numberAndName(kind));
  // The empty path tells the two callers below to return null without asking for a load.
  return {};
}

ResLoad::TemplateRef ResLoad::GetLaneObject(
    Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, std::string_view assetName) {
  const std::string path = GetLaneObjectPath(site, type, usesSharedAsset, assetIndex, assetName);
  return path.empty() ? TemplateRef() : LoadBundleAsset<Transform>(path, TemplateExtension);
}

AsyncLoadPtr ResLoad::GetLaneObjectAsync(
    Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, std::string_view assetName) {
  const std::string path = GetLaneObjectPath(site, type, usesSharedAsset, assetIndex, assetName);
  return path.empty() ? nullptr : LoadBundleAssetAsync<Transform>(path, TemplateExtension);
}

LaneObjectAssetType ResLoad::GetLaneObjectAssetType(LaneObjectType type) {
  return instance->laneObjectInfoAsset->GetLaneObjectAssetType(type);
}
bool ResLoad::IsLaneObjectPowerUp(LaneObjectType laneObjectType) {
  return instance->laneObjectInfoAsset->IsLaneObjectPowerUp(laneObjectType);
}
Theme ResLoad::GetThemeFromSite(Site site) { return instance->themeInfoAsset->GetSiteTheme(site); }

// --- cached templates

ResLoad::TemplateRef ResLoad::GetLaneObjectCached(
    Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex) {
  // Only looks the template up. An empty result means that none was added for this key, and
  // loading it is left to the caller.
  return findIn(tableOf(instance->caches->DictSiteToDictLaneObjectTemplate, site),
      laneObjectKey(type, usesSharedAsset, assetIndex));
}
void ResLoad::AddLaneObjectCached(
    Site site, LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, TemplateRef loaded) {
  // Creates the table of the site on first use. Adding the same key again replaces the former
  // template.
  makeTableOf(
      instance->caches->DictSiteToDictLaneObjectTemplate, site, 30)[laneObjectKey(type, usesSharedAsset, assetIndex)] =
      loaded;
}

ResLoad::TemplateRef ResLoad::GetSiteTerrainCached(Site site, std::int32_t assetIndex) const {
  const auto* const table = tableOf(caches->DictToTerrainPieceTemplate, site);
  // A site to which nothing was added has no table yet, so this check comes before the access by
  // index.
  return table ? table->Get(assetIndex) : TemplateRef();
}
void ResLoad::AddSiteTerrainCached(Site site, std::int32_t assetIndex, TemplateRef loaded) {
  makeTableOf(caches->DictToTerrainPieceTemplate, site, 20).Set(assetIndex, loaded);
}

ResLoad::TemplateRef ResLoad::GetLanePartCached(Site site, std::int32_t assetIndex) const {
  const auto* const table = tableOf(caches->DictToLanePartTemplate, site);
  return table ? table->Get(assetIndex) : TemplateRef();
}
void ResLoad::AddLanePartCached(Site site, std::int32_t assetIndex, TemplateRef loaded) {
  makeTableOf(caches->DictToLanePartTemplate, site, 20).Set(assetIndex, loaded);
}

ResLoad::TemplateRef ResLoad::GetPropCached(Site site, LaneObjectType laneObjectType) const {
  return findIn(tableOf(caches->DictToDictPropTemplate, site), toInt(laneObjectType));
}
void ResLoad::AddPropCached(Site site, LaneObjectType laneObjectType, TemplateRef loaded) {
  // The table belongs to one site, so the number of the type is enough as a key.
  makeTableOf(caches->DictToDictPropTemplate, site, 50)[toInt(laneObjectType)] = loaded;
}

// Replaces all tables by new ones, so effects, terrain, lane parts and props are dropped along
// with the lane objects.
void ResLoad::ClearLaneObjectCache() { *caches = {}; }

void ResLoad::ForgetTemplates() {
  // The tables are emptied first, so that they hold no references by the time the base class
  // forgets its templates.
  ClearLaneObjectCache();
  ResLoadBase::ForgetTemplates();
}

// --- other templates

std::string ResLoad::GetEffectTemplatePath(EffectTemplates t) { return joined(TemplatesFolder, "Effects/", nameOf(t)); }

ResLoad::TemplateRef ResLoad::LoadEffect(EffectTemplates t) {
  if (const TemplateRef known = caches->DictEffectTemplates.Get(toInt(t))) return known;
  const TemplateRef loaded = LoadBundleAsset<Transform>(GetEffectTemplatePath(t), TemplateExtension);
  // Only a successful load is kept. After a failure the next call tries to load the effect again.
  if (loaded) caches->DictEffectTemplates.AddOverride(toInt(t), loaded);
  return loaded;
}

ResLoad::TemplateRef ResLoad::GetRepairableObject(RepairableType repairableType) {
  return LoadBundleAsset<Transform>(joined(TemplatesFolder, "Repairables/", nameOf(repairableType)), TemplateExtension);
}

// --- look-ups

std::string ResLoad::GetSiteTemplatePath(Site site) { return "XFiles/Sites/" + nameOf(site); }

Asset<ItemAsset> ResLoad::FindItemAsset(GLOBALTYPE globalType) const {
  const auto found = ItemAssetsDict.find(globalType);
  if (found != ItemAssetsDict.end()) return found->second;
  // This is also reached for an item that loadItems has not added yet, so look items up after
  // FirstLoadDone.
  Log::WriteError("FindItemAsset item not found " + Tools::numberAndName(globalType));
  return nullptr;
}

const BlockInfo::BlockTemplate* ResLoad::FindBlockTemplate(BlockIdentifier blockIdentifier) const {
  // Searches site by site, level blocks before transition blocks, and returns the first match. The
  // pointer leads into a list owned by the site, so do not keep it across ApplyAbTests, which can
  // replace these lists.
  for (const auto& site : SiteTemplates)
    if (site)
      for (const auto& list : {site->LevelBlockInfo, site->TransitionBlocks})
        if (list)
          for (const BlockInfo::BlockTemplate& block : list->Blocks)
            if (block.BlockIdentifier == blockIdentifier) return &block;
  Log::WriteError("Block not found " + std::to_string(toInt(blockIdentifier)));
  return nullptr;
}

Character ResLoad::GetCharacterOriginalType(Character character) const {
  const Character original = GetCharacterInfo(character).CopyValuesFrom;
  // Follows one step only: if the original itself copies from another character, that one is not
  // looked up.
  return original == Character::None ? character : original;
}

std::string ResLoad::GetBotGroupID(std::int32_t race, std::int32_t roundsPassed) const {
  const auto& configs = difficultyConfig->configs;
  const auto last = static_cast<std::int32_t>(configs.size()) - 1;
  if (race < 0) Log::WriteWarning("Using Zero");
  if (race > last) Log::WriteWarning("Using Max");
  // With five configs the last index is 4, so race 7 uses config 4 and race -1 uses config 0. The
  // inner max keeps the upper bound at 0 for an empty list, since std::clamp requires that it is
  // not below the lower one. roundsPassed is not clamped and must be a valid index for that
  // config.
  return configs.at(std::clamp(race, 0, std::max(last, 0))).roundBotGroups.at(roundsPassed);
}

const CharacterInfo& ResLoad::GetCharacterInfo(Character character) const {
  return characterInfoAsset->GetCharacterInfo(character);
}
