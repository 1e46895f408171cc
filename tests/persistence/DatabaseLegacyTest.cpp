/*
 * Feeds SQL jobs to a DatabaseLegacy that works on its own thread, and checks enum names as
 * preference keys. Jobs are queued, the test spins until the writes are done, and only then reads
 * the results that the thread has put into the shared job objects.
 */
#include "game/persistence/database/DatabaseLegacy.hpp"

#include "engine/base/Registration.hpp"
#include "game/persistence/save/PreferencesEnum.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

class OldDatabase : public DatabaseLegacy {
public:
  std::vector<std::string> calls;
  // _instance is set before the thread starts, so the thread never runs without it; startupDone
  // then tells the test that the database is ready.
  void onCreate() override {
    _instance = this;
    startThread();
  }

protected:
  // An in-memory SQLite database is empty on opening and gone on closing, so no file is left
  // behind.
  bool openDatabase() override { return db.open(":memory:"); }
  void executeMultistage(Job& job) override { calls.push_back("multistage " + std::to_string(job.id)); }
  void namedJobFinished(Job& job) override { calls.push_back("named " + job.statement); }
  std::string idToString(std::int32_t id) override { return std::to_string(id); }
  void quitting() override {}
};
COMPONENT(OldDatabase, DatabaseLegacy);

TEST(ThreadsDatabaseLegacyTest, RunsStatementsAsData) {
  TestWorld world;
  const auto database = engine::SceneObject::create("db")->addComponent<OldDatabase>();
  while (!database->startupDone) std::this_thread::yield();

  const auto job = [](std::string statement) { return std::make_shared<DatabaseLegacy::Job>(std::move(statement)); };
  const auto insert = job("INSERT INTO t VALUES (?, ?);");
  insert->binds = SQLite::Row{std::int64_t{7}, std::string("seven")};
  insert->rowid = -1;
  const auto select = job("SELECT * FROM t;");
  select->results.emplace();
  const auto wrong = job("INSERT INTO missing VALUES (1);");
  database->executeAsync(std::vector{job("CREATE TABLE t (number INT, name TEXT);"), insert});
  database->executeAsync(select);
  database->executeAsync(wrong);
  while (!database->allWritesDone()) std::this_thread::yield();
  std::vector<DatabaseLegacy::JobPtr> finished;
  database->getFinishedJobs(finished);
  // The failed job counts as finished too: create, insert, select and wrong make 4.
  EXPECT_EQ(finished.size(), 4u);
  EXPECT_EQ(insert->rowid, 1);
  EXPECT_TRUE(wrong->errors);
  ASSERT_THAT(*select->results, testing::SizeIs(1));
  EXPECT_EQ(select->results->front(), (SQLite::Row{std::int64_t{7}, std::string("seven")}));

  // Jobs made from a number go by it to different hooks: 5 to executeMultistage, 15000 to
  // namedJobFinished.
  DatabaseLegacy::Job multistage(5);
  DatabaseLegacy::Job named(15000);
  named.statement = "DELETE FROM t;";
  database->execute(multistage);
  database->execute(named);
  EXPECT_THAT(database->calls, testing::ElementsAre("multistage 5", "named DELETE FROM t;"));

  const auto last = job("DROP TABLE t;");
  database->executeAsync(last);
  database->onQuit();
  // Nothing polls here: onQuit() must not return before the queue has been worked off.
  EXPECT_TRUE(last->done && !last->errors);
}

ENUM(Choice, std::int32_t, Volume, Name)

TEST(PreferencesEnumTest, UsesTheNamesAsKeys) {
  TestWorld world;
  const Quennet::Database::PreferencesEnum<Choice> choices;
  choices.SetBool(Choice::Volume, true);
  choices.SetString(Choice::Name, "runner");
  EXPECT_EQ(engine::Preferences::getInt("Volume"), 1);
  EXPECT_EQ(choices.GetString(Choice::Name), "runner");
  choices.DeleteAll();
  EXPECT_FALSE(choices.GetBool(Choice::Volume));
  EXPECT_FALSE(engine::Preferences::has("Name"));
}

}  // namespace
