#pragma once
#include "foundation/singleton.h"

namespace game {

class RoutineJobRunner;

// A routine with a name, that can be paused, killed and listened to. It runs on a runner, by default on one that outlives
// every scene, and takes its first step one frame after its start. See common_jobs.h for the usual kinds.
//     m_fade = RoutineJob::Start(Fade(0.3f));  ...  if (m_fade) m_fade->Kill();
class RoutineJob : public std::enable_shared_from_this<RoutineJob> {
public:
    static std::shared_ptr<RoutineJob> Create(Routine routine, std::string id = {});
    static std::shared_ptr<RoutineJob> Start(Routine routine, bool keepAcrossScenes = true);
    static std::shared_ptr<RoutineJob> Start(Routine routine, RoutineJobRunner& runner);
    static void ExecSyncRoutine(Routine routine);     // all of it at once, without waiting

    void Start(RoutineJobRunner& runner);             // again after an end: the routine goes on where it stopped
    void Start(const std::string& runnerId);          // made when missing, for as long as the scene lasts
    void Pause() { m_paused = true; OnJobPaused(); }
    void Unpause() { m_paused = false; OnJobUnpaused(); }
    void Kill();                                      // "completed" follows when its last wait is over

    bool Running() const { return m_running; }
    bool Paused() const { return m_paused; }
    bool Killed() const { return m_killed; }
    const std::string& RunnerID() const { return m_runnerId; }
    const std::string& JobID() const { return m_jobId; }
    uint64_t JobUID() const { return m_jobUid; }      // from 1

    Event<> OnJobStarted, OnJobCompleted, OnJobKilled, OnJobPaused, OnJobUnpaused, OnJobStartError;
    // The same of every job.
    static inline Event<RoutineJob&> OnBroadcastJobStarted, OnBroadcastJobCompleted, OnBroadcastJobKilled, OnBroadcastJobStartError;

private:
    RoutineJob(Routine routine, std::string id) : m_job(std::move(routine)), m_jobId(std::move(id)) {}
    static Routine Run(std::shared_ptr<RoutineJob> self);

    bool m_running = false, m_paused = false, m_killed = false;
    Routine m_job, m_run;
    std::string m_runnerId, m_jobId;
    uint64_t m_jobUid = ++jobUIDMasterCounter;
    static inline uint64_t jobUIDMasterCounter = 0;
};

// A component that jobs run on. Its jobs end with it, without "completed".
class RoutineJobRunner : public Component {
public:
    void Init(std::string id);
    void Flush();                                     // kills all that run
    const std::string& ID() const { return m_runnerId; }
    bool Initialized() const { return !m_runnerId.empty(); }
    Event<const std::string&> OnDestroyed;

protected:
    void OnDestroy() override { OnDestroyed(m_runnerId); }
private:
    void Started(RoutineJob& job);
    void Completed(RoutineJob& job);
    std::string m_runnerId;
    std::map<uint64_t, std::shared_ptr<RoutineJob>> m_jobs;              // until they have completed
};

class RoutineJobManager : public Singleton<RoutineJobManager> {
public:
    static constexpr const char* DEFAULT_VOLATILE_RUNNER_ID = "default_volatile";
    static constexpr const char* DEFAULT_PERSISTENT_RUNNER_ID = "default_persistent";

    RoutineJobRunner& CreateRunner(const std::string& id, bool keepAcrossScenes);        // or the one that has this id
    Ref<RoutineJobRunner> GetRunner(const std::string& id) const;        // none when there is none, or no more
    Ref<RoutineJobRunner> GetRunner(const std::string& id, bool create, bool keepAcrossScenes = false) {
        return create ? &CreateRunner(id, keepAcrossScenes) : GetRunner(id);
    }
    RoutineJobRunner& GetDefaultPersistentRunner() { return CreateRunner(DEFAULT_PERSISTENT_RUNNER_ID, true); }
    RoutineJobRunner& GetDefaultVolatileRunner() { return CreateRunner(DEFAULT_VOLATILE_RUNNER_ID, false); }
    RoutineJobRunner& GetDefaultRunner(bool keepAcrossScenes) {
        return keepAcrossScenes ? GetDefaultPersistentRunner() : GetDefaultVolatileRunner();
    }
    void DestroyRunner(const std::string& id);
    void FlushRunner(const std::string& id);
    bool RunnerExists(const std::string& id) const { return bool(GetRunner(id)); }

private:
    std::map<std::string, Ref<RoutineJobRunner>> m_runners;
};

// Counts the jobs of one runner.
class RoutineJobRunnerTracker : public Object {
public:
    explicit RoutineJobRunnerTracker(RoutineJobRunner& runner);
    const std::string& runnerId() const { return m_runnerId; }
    int jobsCount() const { return m_jobsCount; }
    Event<int> OnJobsCountChange;

private:
    void Started(RoutineJob& job) { if (job.RunnerID() == m_runnerId) SetCount(m_jobsCount + 1); }
    void Killed(RoutineJob& job) { if (job.RunnerID() == m_runnerId) SetCount(m_jobsCount - 1); }
    void Completed(RoutineJob& job) { if (!job.Killed()) Killed(job); }  // a kill was counted already
    void RunnerDestroyed() { SetCount(0); }
    void SetCount(int count) { OnJobsCountChange(m_jobsCount = count); }
    std::string m_runnerId;
    int m_jobsCount = 0;
};

}  // namespace game
