#pragma once

#include "engine/base/Enum.hpp"
#include "engine/time/Routine.hpp"

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace JobQueueJobs {
class MethodCall;
}

// Runs long work in small jobs, strictly in their order. In each frame it runs jobs only for the time that its owner
// allows. Main thread only.
class JobQueue {
public:
  class JobBase {
  public:
    ENUM_IN_CLASS(UPDATE_STATUS,
        std::uint8_t,
        InQueue,    // call the job again in the next frame
        Done,       // continue with the next job
        CallAgain,  // call the job again at once, if there is time left
        AsyncLoad,  // waits for a load: call the job again in the next frame
        YieldFrame)

    std::int16_t Index = 0;        // progress of the job
    std::uint8_t State = 0;        // step of the job; each class defines its own
    std::uint8_t RandomIndex = 0;  // index of the owner's random stream that the job uses
    UPDATE_STATUS LastStatus = UPDATE_STATUS::InQueue;

    virtual ~JobBase() = default;
    // `queue` is null if the job is not called by a queue.
    virtual UPDATE_STATUS Update(JobQueue* queue) = 0;
    bool IsDone() const { return LastStatus == UPDATE_STATUS::Done; }
    JobBase& SetRandomIndex(std::uint8_t randomIndex) {
      RandomIndex = randomIndex;
      return *this;
    }
  };
  using Job = std::shared_ptr<JobBase>;
  using Callback = std::function<JobBase::UPDATE_STATUS(JobQueue*)>;

  static constexpr float MaxSecondsPerFrame = 1;

  // Call this once per frame. `maxTime` is in seconds; one job is called even if it is 0. A job that throws is logged,
  // and counts as done.
  void Update(float maxTime);
  // Adds the job at the end, or with `insertAfterCurrent` directly after the job that is running or finishes next.
  void AddToQueue(Job job, bool insertAfterCurrent = false);
  std::shared_ptr<JobQueueJobs::MethodCall> AddToQueue(Callback callback, bool insertAfterCurrent = false);
  // For a job that has to wait: no job runs until `routine` has ended, which advances by one step per frame. If there
  // are several routines, the last one added runs first.
  void WaitUntilDone(engine::Routine routine);
  // True if no job is left. Routines do not count.
  bool AllDone() const { return ListJobs.empty() && ListJobsInsertAfterCurrent.empty(); }

  // Set to 0 before each job call, for jobs that call themselves recursively.
  std::int32_t RecursiveCount = 0;
  std::int32_t RecursiveIntData = 0;

  // The time for jobs in this frame, in seconds.
  float MaxTimeCurrentFrame = 0;
  // True while the `Update` of a job is running.
  bool ProcessAllOngoing = false;

private:
  void stepRoutine();
  void processJobs();
  JobBase::UPDATE_STATUS runJob(JobBase& job);
  void takeWaitingJobs(std::size_t position);
  double now() const;

  std::vector<engine::Routine> MyRoutineStack;
  std::size_t ListJobsIndex = 0;
  std::vector<Job> ListJobs;
  std::vector<Job> ListJobsInsertAfterCurrent;
  double TimeLimitCurrentFrame = 0;
  std::int64_t jobCalls = 0;
};

namespace JobQueueJobs {

class MethodCall : public JobQueue::JobBase {
public:
  explicit MethodCall(JobQueue::Callback callback_) : callback(std::move(callback_)) {}
  UPDATE_STATUS Update(JobQueue* queue) override { return callback(queue); }

private:
  JobQueue::Callback callback;
};

// A number shared between jobs and routines.
struct IntReference {
  std::int32_t Value = 0;
};

// Sets the number when all jobs before it have run, so that a waiting routine notices it.
class SetIntReference : public JobQueue::JobBase {
public:
  SetIntReference(std::shared_ptr<IntReference> intReference_, std::int32_t value_)
      : intReference(std::move(intReference_)),
        value(value_) {}
  UPDATE_STATUS Update(JobQueue*) override {
    intReference->Value = value;
    return UPDATE_STATUS::Done;
  }

private:
  std::shared_ptr<IntReference> intReference;
  std::int32_t value;
};

}  // namespace JobQueueJobs
