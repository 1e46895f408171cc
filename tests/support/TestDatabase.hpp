#pragma once

#include "engine/time/Scheduler.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "tests/support/TestWorld.hpp"

#include <algorithm>
#include <mutex>
#include <string>
#include <vector>

// The game's database in a new folder. A frame waits for all queued jobs and calls their callbacks.
class TestDatabase {
public:
  explicit TestDatabase(engine::ApplicationSettings settings = {}) : world(std::move(settings)) {
    Log::ExceptionsToLog = 0;  // the tests cause errors on purpose
    engine::setLogHook([this](std::string_view text, std::string_view, engine::LogType type) {
      const std::scoped_lock lock(mutex);
      if (type == engine::LogType::Error || type == engine::LogType::Exception) errors.emplace_back(text);
    });
  }
  virtual ~TestDatabase() {
    TestDatabase::stop();
    engine::setLogHook({});
  }

  // Starts the database as the game does. Returns false if that takes more than 100 frames.
  virtual bool start() {
    database = engine::SceneObject::create("db")->addComponent<Database>();
    for (engine::Routine (Database::*const phase)() : {&Database::load1, &Database::load2}) {
      const engine::RoutineHandle loading = engine::Scheduler::shared().start((*database.*phase)());
      for (int frame = 0; loading.isRunning(); ++frame) {
        if (frame > 100) return false;
        world.frames();
      }
    }
    return true;
  }
  virtual void stop() {
    if (!database) return;
    database->OnApplicationQuitExternal();
    engine::destroyNow(engine::Ref(&database->object()));
    MainBase::account = nullptr;
  }
  bool restart() {
    stop();
    return start();
  }

  // Stores a player with an account at the server, a configuration, two settings and a recorded run.
  void play() {
    using namespace Quennet::Database;
    MainBase::account->name = "runner";
    MainBase::account->password = "secret password";
    MainBase::account->accountId = 77;
    run(database->updateAccount(MainBase::account, false));
    database->settingsDevice->set(KeyValueDevice::SelectedAccount, "77");
    database->settingsDevice->set(KeyValueDevice::Lang, "fi");
    database->executeAsync(database->settingsDevice->saveChanged());
    database->createClientconfig(std::make_shared<ClientConfig>(-1, 2, 5, "Events", "{\"on\":1}"), true);
    run(makeJob<CreateGhostData>(std::make_shared<GhostData>(GhostData{.runId = 9, .rawData = makeBytes({1, 0, 2})})));
  }

  // Queues the job and waits until it has ended.
  template <class T> std::shared_ptr<T> run(std::shared_ptr<T> job) {
    database->executeAsync(job);
    world.frames();
    return job;
  }

  std::string file() const { return world.folder / "db.sqlite"; }
  // Reads the file with a connection of its own. Returns the selected rows, with "|" between their values.
  std::vector<std::string> look(std::string_view select) const {
    SQLite reader;
    std::vector<SQLite::Row> rows;
    std::vector<std::string> texts;
    if (!reader.open(file()) || !reader.executeSelect(select, nullptr, rows)) texts = {"unreadable"};
    for (const SQLite::Row& row : rows) {
      std::string& text = texts.emplace_back();
      for (const SQLite::Value& value : row) {
        if (&value != row.data()) text += "|";
        if (const auto* number = std::get_if<std::int64_t>(&value)) text += std::to_string(*number);
        if (const auto* characters = std::get_if<std::string>(&value)) text += *characters;
        if (const auto* bytes = std::get_if<Bytes>(&value)) text.append((*bytes)->begin(), (*bytes)->end());
      }
    }
    reader.close();
    return texts;
  }
  // Executes the statements on the file, as another program would. The database must be stopped.
  bool change(const std::vector<std::string>& statements) const {
    SQLite writer;
    const bool changed = writer.open(file()) && std::all_of(statements.begin(),
                                                    statements.end(),
                                                    [&](const auto& text) { return writer.executeNonSelect(text); });
    writer.close();
    return changed;
  }
  bool logged(std::string_view part) {
    const std::scoped_lock lock(mutex);
    return std::any_of(
        errors.begin(), errors.end(), [part](const std::string& text) { return text.find(part) != std::string::npos; });
  }

  TestWorld world;
  engine::Ref<Database> database;
  std::vector<std::string> errors;

private:
  std::mutex mutex;
};
