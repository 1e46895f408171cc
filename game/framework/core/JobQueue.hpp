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

// Runs long work in small jobs, strictly in their order, a few a frame within the time its owner gives it. Main thread
// only.
class JobQueue {
public:
  class JobBase {
  public:
    ENUM_IN_CLASS(UPDATE_STATUS,
        std::uint8_t,
        InQueue,    // again in the next frame
        Done,       // the next job follows
        CallAgain,  // again at once while there is time
        AsyncLoad,  // waits for a load: again in the next frame
        YieldFrame)

    std::int16_t Index = 0;        // how far the job has come
    std::uint8_t State = 0;        // its own step
    std::uint8_t RandomIndex = 0;  // the owner's random stream that it draws from
    UPDATE_STATUS LastStatus = UPDATE_STATUS::InQueue;

    virtual ~JobBase() = default;
    // `queue` is none when the job is stepped outside of one.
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

  // Once a frame, with its budget in seconds. The first job call always happens. A job that throws is logged and counts
  // as done.
  void Update(float maxTime);
  // At the end, or right after the job that now runs or finishes next.
  void AddToQueue(Job job, bool insertAfterCurrent = false);
  std::shared_ptr<JobQueueJobs::MethodCall> AddToQueue(Callback callback, bool insertAfterCurrent = false);
  // For a job that waits: no job runs before this routine has ended, one step a frame. The last one given goes first.
  void WaitUntilDone(engine::Routine routine);
  // No job is left; routines are not counted.
  bool AllDone() const { return ListJobs.empty() && ListJobsInsertAfterCurrent.empty(); }

  // Set to 0 before each job call, for jobs that call themselves again within one call.
  std::int32_t RecursiveCount = 0;
  std::int32_t RecursiveIntData = 0;

  // The budget of this frame.
  float MaxTimeCurrentFrame = 0;
  // A job's Update runs.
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

// Queued behind other jobs it tells a waiting routine that they have run.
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
