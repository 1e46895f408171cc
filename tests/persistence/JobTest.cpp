/*
 * Checks what becomes of jobs, single or in arrays, when the database runs them: the values they
 * bind and read, the code they end with, and what stays in the file. The tests share a fixture
 * that starts a database with a table `t`. They queue jobs, wait with `run` or `world.frames`, and
 * then compare `done`, the log and the stored rows. Those that look into the file itself stop the
 * database first, apart from the one for settings.
 */
#include "tests/support/TestDatabase.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

namespace {

using namespace Quennet::Database;
using testing::ElementsAre;

class JobTest : public testing::Test, public TestDatabase {
protected:
  // UNIQUE gives the tests a statement that prepares well and fails when it runs. `errors` is
  // emptied so that a test begins without the messages of the start.
  JobTest() {
    start();
    database->executeNonSelect("CREATE TABLE t (number INT UNIQUE, value TEXT);");
    errors.clear();
  }

  // Null entries are left out, so the positions can differ from those in the array.
  static std::vector<JobDoneBase> codes(const JobArray& jobs) {
    std::vector<JobDoneBase> codes;
    for (const JobPtr& job : jobs)
      if (job) codes.push_back(job->done);
    return codes;
  }
  static JobPtr statement(std::string text) { return makeJob<JobWriteDummy>(std::move(text)); }
};

// Binds and reads one value of each type.
class RoundTrip : public Job {
public:
  explicit RoundTrip(std::string text) : Job(ID::None, READ), text(std::move(text)) {}
  const std::string text;
  std::int16_t small = 0;
  std::int64_t large = 0;
  double real = 0;
  std::string characters;
  Bytes bytes, empty;
  std::string getStatement() override { return text; }

protected:
  // Six values, in the order of the question marks. A statement with one or seven of them
  // therefore fails to bind.
  void _writeValues() override {
    writeInt32(70000);
    writeInt64(std::int64_t{1} << 40);
    writeDouble(0.1);
    writeString("häiriö");
    writeByteArray(makeBytes({0, 255}));
    writeByteArray(nullptr);
  }
  void _readValues() override {
    small = readInt16();
    large = readInt64();
    real = readDouble();
    characters = readString();
    bytes = readByteArray();
    empty = readByteArray();
  }
};

TEST_F(JobTest, ReadsWhatItBinds) {
  const auto job = run(makeJob<RoundTrip>("SELECT ?, ?, ?, ?, ?, ?;"));
  EXPECT_EQ(job->done, JobDoneBase::Done);
  // 70000 does not fit into 16 bits and is cut to the largest value, not wrapped to 4464.
  EXPECT_EQ(job->small, 32767);
  EXPECT_EQ(job->large, std::int64_t{1} << 40);
  EXPECT_EQ(job->real, 0.1);
  EXPECT_EQ(job->characters, "häiriö");
  EXPECT_THAT(*job->bytes, ElementsAre(0, 255));
  // The null array comes back as an empty one, not as null.
  EXPECT_TRUE(job->empty->empty());
}

TEST_F(JobTest, EndsWithTheCodeOfItsFailure) {
  struct Case {
    JobPtr job;
    JobDoneBase code;
    const char* message;
  };
  // The cases get further in turn: preparing, binding, running. `SELECT 1;` prepares and binds
  // well, and only then fails in a job of this kind.
  for (const Case& c :
      {
          Case{statement(""), JobDoneBase::PrepareFailed, "no statement 1"},
          Case{statement("SELEC"), JobDoneBase::PrepareFailed, "error in statement prepare SELEC: near"},
          Case{
              makeJob<RoundTrip>("SELECT ?;"), JobDoneBase::BindValuesFail, "error in statement bind values SELECT ?;"},
          Case{makeJob<RoundTrip>("SELECT ?, ?, ?, ?, ?, ?, ?;"),
              JobDoneBase::BindValuesFail,
              "statement bind parameter count mismatch 7 got 6 statement SELECT"},
          Case{statement("SELECT 1;"), JobDoneBase::ExecuteFail, "error in statement step SELECT 1;: "},
      }) {
    EXPECT_EQ(run(c.job)->done, c.code) << c.message;
    EXPECT_TRUE(logged(c.message)) << c.message;
  }
}

TEST_F(JobTest, RollsAnArrayBackAsAWhole) {
  std::vector<int> called;
  JobArray jobs = {DatabaseBase::begin(),
      statement("INSERT INTO t VALUES (1, 'a');"),
      nullptr,
      statement("INSERT INTO t VALUES (1, 'twice');"),
      statement("INSERT INTO t VALUES (2, 'b');"),
      DatabaseBase::commit()};
  for (const JobPtr& job : jobs)
    if (job) job->onDone = [&called](Job& job) { called.push_back(engine::toInt(job.done.load())); };
  database->executeAsync(jobs);
  // Queued behind it, it sees what the array has left.
  const auto count = makeJob<JobReadInt>("SELECT COUNT(*) FROM t;");
  // Another value than the expected 0, so that a read that never happened is noticed.
  count->value = -1;
  run(count);
  // The insert of 2 is valid but ends with 6 like the failed one before it, and so does the
  // commit. The null entry has no callback and does not count in the position 3/5 either.
  EXPECT_THAT(called, ElementsAre(1, 1, 6, 6, 6));
  EXPECT_EQ(count->value, 0);
  EXPECT_TRUE(logged("transaction failed. Doing rollback. Position 3/5"));
}

// A callback that throws costs its own job or array, not the others, and leaves no transaction open.
TEST_F(JobTest, GoesOnAfterACallbackHasThrown) {
  const auto throwing = [](std::string text) {
    const JobPtr job = statement(std::move(text));
    job->onDoneThreaded = true;
    job->onDone = [](Job&) { throw std::runtime_error("callback"); };
    return job;
  };
  const JobArray array = {DatabaseBase::begin(), throwing("INSERT INTO t VALUES (1, '');"), DatabaseBase::commit()};
  const JobPtr single = throwing("INSERT INTO t VALUES (2, '');");
  const JobPtr next = statement("INSERT INTO t VALUES (3, '');");
  database->executeAsync(array);
  database->executeAsync(single);
  run(next);
  EXPECT_THAT(codes(array), ElementsAre(JobDoneBase::Done, JobDoneBase::ExecuteFail, JobDoneBase::ExecuteFail));
  EXPECT_EQ(single->done, JobDoneBase::ExecuteFail);
  EXPECT_EQ(next->done, JobDoneBase::Done);
  EXPECT_TRUE(logged("DB exception callback"));
  EXPECT_TRUE(database->allJobsDone());
  stop();
  // Row 1 went with the rollback of its array. Row 2 was inserted outside a transaction and thus
  // already stored when its callback threw.
  EXPECT_THAT(look("SELECT number FROM t;"), ElementsAre("2", "3"));
}

TEST_F(JobTest, RunsWhenItWasForgotten) {
  // Dropping the last reference to a job that was never queued runs it after all; once the
  // database has stopped, only a message is left.
  statement("INSERT INTO t VALUES (1, '');").reset();
  EXPECT_TRUE(logged("someone forgot to execute job! 1 INSERT INTO t VALUES (1, '');"));
  const auto count = run(makeJob<JobReadInt>("SELECT COUNT(*) FROM t;"));
  EXPECT_EQ(count->value, 1);
  stop();
  statement("INSERT INTO t VALUES (2, '');").reset();
  EXPECT_TRUE(logged("db instance is null"));
}

TEST_F(JobTest, StopsReadingAtItsLimit) {
  const auto job =
      makeJob<JobReadInt>("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT i FROM n;");
  EXPECT_EQ(run(job)->done, JobDoneBase::Done);
  // The rows count up from 1 without end, so this value says that the 10001st row was the last one
  // read.
  EXPECT_EQ(job->value, 10001);
  EXPECT_TRUE(logged("sqlite broke out of endless loop WITH"));
}

TEST_F(JobTest, DropsEveryTableAndQuits) {
  database->CleanDatabase();
  world.frames();
  EXPECT_TRUE(world.application.isQuitting());
  EXPECT_FALSE(database->db.isOpen());
  stop();
  EXPECT_THAT(look("SELECT name FROM sqlite_master;"), testing::IsEmpty());
  // Static, so it would still be set for the tests that follow.
  MainBase::quitting = false;
}

TEST_F(JobTest, KeepsSettingsBySlot) {
  SettingSave& settings = *database->settingsDevice;
  settings.set(KeyValueDevice::Lang, "");
  EXPECT_EQ(settings.numChanged(), 0) << "it was empty";
  settings.set(KeyValueDevice::Lang, "en");
  settings.set(KeyValueDevice::Lang, "fi");
  settings.set(KeyValueDevice::GhostDataSeedVersion, "4");
  // Two changes of one slot count once, so `Lang` and the version make 2.
  EXPECT_EQ(settings.numChanged(), 2);
  JobArray changes;
  settings.saveChanged(changes);
  EXPECT_EQ(changes.size(), 2u);
  EXPECT_EQ(settings.numChanged(), 0);
  database->executeAsync(changes);
  for (const std::int32_t slot : {0, 5}) EXPECT_EQ(settings.get(slot), std::nullopt);
  settings.set(5, "x");
  EXPECT_TRUE(logged("SettingSave get oob 5 max 5"));
  EXPECT_TRUE(logged("SettingSave set oob 5 max 5"));
  database->executeAsync(settings.saveChanged());  // nothing but begin and commit
  world.frames();
  // `Lang` holds only its last value, fi. The first two values are not from this test.
  EXPECT_THAT(look("SELECT value FROM KeyValDevice;"), ElementsAre("3", "1", "fi", "4"));
}

}  // namespace
