// The part of `MultiplayerController` that fills the start grid with bots or recorded runs.

#include "engine/base/Random.hpp"
#include "engine/graphics/Material.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/session/CreateGhostController.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/meta/tables/DifficultyConfigAsset.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/bots/BotGroupsAsset.hpp"
#include "game/opponents/bots/MissionObject.hpp"
#include "game/opponents/ghosts/GhostDataFinder.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "game/ui/race/NameTag.hpp"
#include "game/ui/race/UiCanvas_MultiplayerLobby.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"
#include "game/util/collections/ListExtensions.hpp"
#include "game/util/text/Joined.hpp"

#include <algorithm>

// Puts the opponents on the start grid, either as bots driven by an autopilot or as playbacks of
// recorded runs; SpawnMultiplayerCharacters reads a setting and runs one of the two paths. Both
// paths find the player's own place in the metadata of the player's recording, so the player's
// character and its recorder must exist first. Places are counted through all cycles: an index is
// cycle * spotsPerCycle + spot. The work is spread over frames with coroutines. Recorded runs are
// also ranked by how far they got, once all of them have been created.
static constexpr std::int32_t spotsPerCycle = Multiplayer::MULTIPLAYER_SPOTS_PER_CYCLE;

// Needs the level, the main character and its recorder to exist, since none of them is checked
// here.
static const GhostDataRecorder& playersRecording() {
  return *LevelController::instance->MainCharacterController_->ghostDataRecorder;
}

// Returns the number of opponents that the lobby has shown.
static std::int32_t opponentsOfTheRound() {
  const RaceModule& race = *RaceModule::Instance();
  // The counts include the player, hence the subtraction: with counts of 6, 4, 2 and one round
  // passed, this gives 4 - 1 = 3. A round beyond the end of the list throws, because of at().
  return race.Race().PlayerCounts().at(race.roundsPassed) - 1;
}

engine::Routine MultiplayerController::SpawnMultiplayerCharacters() {
  usingBots = Settings::instance->features()->spawnOnlyBotsInMultiplayer;
  if (usingBots)
    co_await spawnBots();
  else
    co_await spawnGhosts();
}

// --- bots

static void giveSkill(AutopilotController& bot, std::int32_t baseSkill, std::int32_t bonusWhenStronger) {
  const auto level = BotBehaviorAsset::levelOf(baseSkill);
  // A skill that belongs to no level leaves the bot as spawnBot made it.
  if (!level) return;
  const auto powerOf = [](engine::Ref<MainCharacterController> character) {
    return character->StatSystem->TotalStat();
  };
  // Equal totals do not count as stronger, so such a bot gets no bonus.
  const bool isStronger =
      powerOf(bot.basicRunner->MainController) > powerOf(LevelController::instance->MainCharacterController_);
  bot.level = *level;
  bot.behavior = ResLoad::instance->BotBehaviors->GetBehaviorDefinition(*level);
  // The bonus raises only the skill number. With a base of 40 and a bonus of 5 a stronger bot gets
  // 45, but its level and behavior still follow from 40.
  bot.skill = baseSkill + (isStronger ? bonusWhenStronger : 0);
  bot.basicRunner->aiSpeedModifier =
      engine::Random::range(bot.behavior.MinSpeedModifier, bot.behavior.MaxSpeedModifier);
  Log::WriteDebugDetailed("AutopilotController",
      "Bot " + bot.name() + " skill " + std::to_string(bot.skill) + " level " + engine::nameOf(*level),
      Log::DAI);
}

// Places opponent `number` of the lobby on the spot with this index.
static engine::Ref<MainCharacterController> placeBot(std::int32_t number, std::int32_t index) {
  // If a cycle had 20 spots, index 45 would be spot 5 of cycle 2.
  const std::int32_t cycle = index / spotsPerCycle, spot = index % spotsPerCycle;
  const auto skin = static_cast<SkinID>(IndexSafeHelper::NullAndIndexSafeGet(Main::instance->skinIndexes, number));
  // A character is looked up under the name of the skin. If there is none with that name, the body
  // is that of Mabbet, while the name tag below still shows the sprite of the skin itself.
  const Character character = engine::parse<Character>(engine::nameOf(skin)).value_or(Character::Mabbet);
  const auto body = LevelController::InstantiatePlayer(character, AccessoryType::COUNT, false, CharacterType::Bot);
  body->object().setName(body->name() + "_cycle" + std::to_string(cycle) + "_spot" + std::to_string(spot));
  body->setPosition(GhostPlaybackController::GetStartPos(cycle, spot, RaceModule::Instance()->roundsPassed));

  const auto bot = body->getComponent<MainCharacterController>();
  // The lane is derived from the x position, so this has to come after setPosition.
  bot->BasicRunner->CurrentLane = LevelController::GetClosestLane(body->position().x);
  LevelController::instance->raceRanking->AddCharacter(bot);
  if (bot->nameTag) {
    bot->nameTag->SetName(IndexSafeHelper::NullAndIndexSafeGet(Main::instance->opponentNames, number));
    bot->nameTag->ShowName();
    bot->nameTag->SetCharacterSprite(PlayerProgressModule::instance()->skinsAsset->GetSkinStyleBySkinID(skin).sprite);
  }
  if (Settings::instance->features()->saveBotGhostDatas) {
    const Quennet::GhostData::MetaData header{.multiplayerRaceId = playersRecording().metaData.multiplayerRaceId,
        .locationId = playersRecording().metaData.locationId,
        .spot = static_cast<std::int16_t>(spot),
        .characterId = engine::toInt(character),
        .playerId = header.BotPlayerId};
    // The runner and the character get the same recorder, so both work on one recording.
    bot->BasicRunner->ghostDataRecorder = bot->ghostDataRecorder = std::make_shared<GhostDataRecorder>(header, cycle);
    bot->ghostDataRecorder->transform = body;
  }
  return bot;
}

// Leaves the spot `playersIndex` free by moving all bots from there on back by one. With a
// `playersIndex` of 2, the numbers 0, 1, 2, 3 stand on 0, 1, 3, 4. Names and skins still go by the
// number, so the gap skips none of them.
static engine::Ref<AutopilotController> spawnBot(
    std::int32_t number, std::int32_t playersIndex, bool dontMoveOnSpawn, bool disableControls) {
  const auto bot = placeBot(number, number >= playersIndex ? number + 1 : number);
  const auto driver = bot->getComponent<AutopilotController>();
  if (dontMoveOnSpawn) driver->StopAutopilot();
  if (disableControls) bot->BasicRunner->ControlState = CONTROLSTATE::NoControl;
  // This is separate from `level` and `behavior`, which giveSkill sets afterwards for bots of a
  // multiplayer race.
  driver->skillLevel = Settings::instance->features()->spawnOnlyBestBots
                           ? AutopilotSkillLevel::Max
                           : static_cast<AutopilotSkillLevel>(engine::Random::range(0, 5));
  return driver;
}

// Creates one bot in each frame, because that takes several milliseconds and the lobby is animated meanwhile.
engine::Routine MultiplayerController::spawnBots() {
  const ResLoad& resources = *ResLoad::instance;
  const RaceModule& race = *RaceModule::Instance();
  // Starts at 0: with three unlocked races the difficulty is 2. It selects both the bot group and
  // the bonus.
  const std::int32_t difficulty = RaceUnlocker::UnlockedRaceCount() - 1;
  const auto& skills = resources.BotGroups->GetGroup(resources.GetBotGroupID(difficulty, race.roundsPassed)).BotSkills;
  const std::int32_t bonus = resources.difficultyConfig->GetClamped(difficulty).botSkillLevelIncrease;
  // Determined once before the first frame passes, so the loop keeps its length while it is
  // suspended.
  const std::int32_t count = opponentsOfTheRound();

  for (std::int32_t number = 0; number < count; ++number) {
    const auto driver = spawnBot(number, playersRecording().metaData.spot, true, true);
    // The skills repeat if there are more bots than skills: starting from an empty list of
    // controllers, five bots with three skills get entries 0, 1, 2, 0, 1. The size is read before
    // this bot is added. The check for an empty list also prevents a division by zero.
    if (!skills.empty()) giveSkill(*driver, skills[autopilotControllers.size() % skills.size()], bonus);
    characterSceneObjects.push_back(driver->object());
    autopilotControllers.push_back(driver);
    ++opponentsAlive;
    co_await engine::nextFrame;
  }
}

static engine::Ref<engine::SceneObject> placeChaseObject(std::int32_t lane) {
  const auto source =
      ResLoad::LoadBundleAsset<engine::Transform>("Templates/MissionObject", ResLoad::TemplateExtension);
  // The caller still puts this empty reference into its list, so entries for chased objects have
  // to be checked before use.
  if (!source) return {};
  const auto chased = engine::instantiate(source->object())->getComponent<MissionObject>();
  chased->currentLane = lane;
  chased->useDistFromPlayer = false;
  return chased->object();
}

// Returns one entry for each requested object. Unlike spawnBots, it neither adds to
// `autopilotControllers` nor counts `opponentsAlive`, so the caller has to keep track of the
// result. `randomizeLane` matters only for chased objects; `dontMoveOnSpawn`, `spotIndexOffset`
// and `disableControls` only for characters, where the offset is the index that stays free.
std::vector<engine::Ref<engine::SceneObject>> MultiplayerController::SpawnAutopilotBots(std::int32_t amount,
    bool isCharacter,
    bool dontMoveOnSpawn,
    bool randomizeLane,
    std::int32_t spotIndexOffset,
    bool disableControls) {
  // Both end lanes count: lanes -1 to 1 make three, and without random lanes the objects take -1,
  // 0, 1, -1 and so on.
  const std::int32_t minLane = LevelController::MinLane(), laneCount = LevelController::MaxLane() - minLane + 1;
  std::vector<engine::Ref<engine::SceneObject>> spawned;
  for (std::int32_t i = 0; i < amount; ++i) {
    if (isCharacter)
      spawned.push_back(spawnBot(i, spotIndexOffset, dontMoveOnSpawn, disableControls)->object());
    else
      spawned.push_back(
          placeChaseObject(minLane + (randomizeLane ? engine::Random::range(0, laneCount) : i % laneCount)));
  }
  return spawned;
}

// --- recorded runs

static GhostDataFindMode knownFindMode(GhostDataFindMode mode) {
  // Any other mode is logged and replaced by Random, so the search below gets one of these two.
  if (mode == GhostDataFindMode::Linear || mode == GhostDataFindMode::Random) return mode;
  Log::WriteError("Unhandled findMode " + std::to_string(engine::toInt(mode)) + " " + engine::nameOf(mode));
  return GhostDataFindMode::Random;
}

// Works in stages that depend on each other: find runs for the spots, complete the grid, queue a
// creation job for each entry, wait for the jobs, then rank and show the ghosts. The settings and
// the player's metadata are held as local copies, which last while the coroutine is suspended.
engine::Routine MultiplayerController::spawnGhosts() {
  using namespace Quennet::Database;
  const auto tuning = ResLoad::instance->GeneralConfigs->multiplayerSettings;
  const AsyncLoadPtr ghostTemplate =
      ResLoad::LoadBundleAssetAsync<engine::Transform>("Templates/GhostPlaybackController", ResLoad::TemplateExtension);
  const Quennet::GhostData::MetaData own = playersRecording().metaData;
  const std::int32_t count = std::min(tuning.qualifierOpponentCount, opponentsOfTheRound());
  // Searches the spots directly before the player's spot.
  GhostDataFinderSettings finder{.amount = count,
      .raceId = own.multiplayerRaceId,
      .locationId = own.locationId,
      .spotIndexOffset = playersRecording().cycle * spotsPerCycle + own.spot - count,
      .FindMode = knownFindMode(tuning.ghostDataFindMode)};
  co_await FindGhostData(finder);

  std::vector<GhostOnGrid> grid;
  // Results take consecutive spots in the order found. The size is read before the entry is added,
  // so the first one stands exactly on the offset.
  for (const auto& found : finder.results)
    grid.push_back({found.rowid, finder.spotIndexOffset + static_cast<std::int32_t>(grid.size())});
  co_await FindMissingGhostData(grid, own.multiplayerRaceId, own.locationId, own.spot);

  JobArray reads;
  JobQueue::Job lastCreation;
  for (const GhostOnGrid& ghost : grid) {
    // A row id of 0 means that there is no run to read; the creation job then gets a null pointer
    // instead of a read job.
    const auto read = ghost.rowid != 0 ? makeJob<ReadGhostData>(ghost.rowid) : nullptr;
    if (read) reads.push_back(read);
    lastCreation = std::make_shared<CreateGhostController>(
        ghost.spot % spotsPerCycle, ghost.spot / spotsPerCycle, read, ghostTemplate);
    LevelController::instance->MyJobQueue.AddToQueue(lastCreation);
  }
  // The reads go to the database together as one array, after the creation jobs that hold them
  // have been queued.
  if (!reads.empty()) DatabaseBase::_instance.load()->executeAsync(reads);
  // Waits only for the job added last, which relies on the queue finishing its jobs in order. At
  // least one frame passes, even with an empty grid, where `lastCreation` is null and ends the
  // loop.
  do co_await engine::nextFrame;
  while (lastCreation && !lastCreation->IsDone());

  rankGhosts();
  co_await engine::nextFrame;
  ShowClosestMultiplayerCharacters(tuning.maxVisibleCharacters);
  if (const auto lobby = GUIPanelsBase::_instance->GetInstance<UiCanvas_MultiplayerLobby>())
    lobby->UpdateLoadingStatus(UiCanvas_MultiplayerLobby::LoadingStatus::PlayersLoaded);
}

// Keeps `placements` sorted from the farthest final position to the nearest, with empty entries
// behind. Each ghost goes before the first entry that it beats, and dropping the last entry keeps
// the length. For example, 80 turns [90, 70, empty] into [90, 80, 70].
void MultiplayerController::rankGhosts() {
  for (const auto& ghost : playbackControllers) {
    // Has to come before the search, which compares this position.
    ghost->ReadFinalPosZ();
    // On a tie the ghost inserted later goes in front.
    const auto isBeaten = [&](const auto& other) { return !other || other->finalPosZ() <= ghost->finalPosZ(); };
    placements.insert(std::ranges::find_if(placements, isBeaten), ghost);
    placements.pop_back();
  }
}

// --- texture beside the track

engine::Routine MultiplayerController::CheckTerrainTexture(engine::Asset<engine::Material> terrainMaterial) {
  const std::int32_t location = Main::instance->RuntimeStatisticsValues->multiplayerLocationIndex;
  // The first location keeps the texture that the material already has.
  if (location == 0) co_return;
  // Location 1 uses the texture of round 2; every other one that gets here uses that of round 3.
  const std::string path = joined("Textures/Terrain/texture_Side-multi_round", location == 1 ? "2" : "3", "_NoAtlas");
  const AsyncLoadPtr load = ResLoad::LoadBundleAssetAsync<engine::Texture>(path, ResLoad::ImageExtension);
  co_await loaded(load);
  // If the texture or the material is missing, the material stays as it is. The material handle is
  // a parameter by value, so the coroutine has its own during the load.
  if (const auto texture = load->get<engine::Texture>(); texture && terrainMaterial)
    terrainMaterial->setTexture(engine::Material::mainTexture, texture);
  else
    Log::WriteError("Failed to change terrain texture");
}
