/*
 * Works through a list of jobs in slices of a frame's time. Update either advances the newest
 * routine by one step or, if there is none, calls jobs until the time is used up or a job wants to
 * pause. Jobs and routines may add more of both while they run, which is why new ones wait in a
 * list of their own or are appended. An exception ends only the job or routine that threw it.
 */
#include "game/framework/core/JobQueue.hpp"

#include "engine/time/Clocks.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"

#include <cxxabi.h>
#include <algorithm>
#include <exception>
#include <typeinfo>

namespace {

using Status = JobQueue::JobBase::UPDATE_STATUS;

std::string className(const JobQueue::JobBase& job) {
  const char* const mangled = typeid(job).name();
  // The function allocates the name with malloc, so free must release it. On failure it returns
  // null and the raw name is used.
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), std::free);
  return name ? name.get() : mangled;
}

std::string describeFailure(const JobQueue::JobBase& job, std::string_view message) {
  return "JobQueue " + className(job) + " " + std::string(message) + "\nState " + std::to_string(job.State) +
         " index " + std::to_string(job.Index) + "\nstackTrace: " + engine::currentExceptionStack();
}

}  // namespace

// If A of the list A, B adds C and D with insertAfterCurrent, the order becomes A, C, D, B once A
// is done.
void JobQueue::AddToQueue(Job job, bool insertAfterCurrent) {
  (insertAfterCurrent ? ListJobsInsertAfterCurrent : ListJobs).push_back(std::move(job));
}

std::shared_ptr<JobQueueJobs::MethodCall> JobQueue::AddToQueue(Callback callback, bool insertAfterCurrent) {
  auto job = std::make_shared<JobQueueJobs::MethodCall>(std::move(callback));
  AddToQueue(job, insertAfterCurrent);
  return job;
}

void JobQueue::WaitUntilDone(engine::Routine routine) { MyRoutineStack.push_back(std::move(routine)); }

void JobQueue::Update(float maxTime) {
  MaxTimeCurrentFrame = maxTime;
  // Otherwise waiting jobs are taken over only when a job is done, which cannot happen in an empty
  // list.
  if (ListJobs.empty()) takeWaitingJobs(0);
  TimeLimitCurrentFrame = now() + std::min(maxTime, MaxSecondsPerFrame);
  if (MyRoutineStack.empty())
    processJobs();
  else
    stepRoutine();
}

void JobQueue::stepRoutine() {
  // The routine is moved out of the list meanwhile, because it may add another one.
  const std::size_t position = MyRoutineStack.size() - 1;
  // The position stays valid when the step adds a routine, since that goes to the end; a reference
  // might not survive the growth of the list.
  engine::Routine routine = std::move(MyRoutineStack[position]);
  bool goesOn = false;
  try {
    goesOn = routine.step();
  } catch (const std::exception& exception) {
    // goesOn is still false here, so the failed routine is removed and does not block the jobs.
    Log::WriteException(exception);
  }
  if (goesOn)
    MyRoutineStack[position] = std::move(routine);
  else
    MyRoutineStack.erase(MyRoutineStack.begin() + static_cast<std::ptrdiff_t>(position));
}

void JobQueue::processJobs() {
  while (ListJobsIndex < ListJobs.size()) {
    const Status status = runJob(*ListJobs[ListJobsIndex]);
    if (status == Status::Done) {
      // The index moves on first, so the waiting jobs land directly behind the finished one.
      // Finished jobs stay in the list until the last one is done.
      takeWaitingJobs(++ListJobsIndex);
      if (ListJobsIndex == ListJobs.size()) {
        ListJobsIndex = 0;
        ListJobs.clear();
      }
    }
    const bool wantsMore = status == Status::Done || status == Status::CallAgain;
    // Tested after the call, so at least one job runs per frame even without any time left. A job
    // that has just added a routine also ends the loop, as the routine goes first.
    if (!wantsMore || !MyRoutineStack.empty() || now() >= TimeLimitCurrentFrame) break;
  }
}

JobQueue::JobBase::UPDATE_STATUS JobQueue::runJob(JobBase& job) {
  RecursiveCount = 0;
  RecursiveIntData = 0;
  ProcessAllOngoing = true;
  ++jobCalls;
  try {
    job.LastStatus = job.Update(this);
  } catch (const std::exception& exception) {
    Log::WriteError(describeFailure(job, exception.what()));
    // A failed job counts as done; otherwise it would be called again in each frame and hold up
    // those behind it.
    job.LastStatus = Status::Done;
  }
  ProcessAllOngoing = false;
  return job.LastStatus;
}

void JobQueue::takeWaitingJobs(std::size_t position) {
  ListJobs.insert(ListJobs.begin() + static_cast<std::ptrdiff_t>(position),
      std::make_move_iterator(ListJobsInsertAfterCurrent.begin()),
      std::make_move_iterator(ListJobsInsertAfterCurrent.end()));
  ListJobsInsertAfterCurrent.clear();
}

// With frames of a fixed length, each job call counts as a quarter of a millisecond. So the same frames always do the
// same work.
double JobQueue::now() const {
  // A limit of 0.01 seconds thus allows about 40 calls.
  constexpr double secondsPerCall = 0.00025;
  return engine::Clocks::isFixed() ? static_cast<double>(jobCalls) * secondsPerCall : engine::Time::now();
}
