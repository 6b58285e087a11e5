#include "foundation/jobs/routine_job.h"

namespace game {

COMPONENT(RoutineJobRunner)

// ---- RoutineJob ---------------------------------------------------------------------------------------------------
std::shared_ptr<RoutineJob> RoutineJob::Create(Routine routine, std::string id) {
    return std::shared_ptr<RoutineJob>(new RoutineJob(std::move(routine), std::move(id)));
}
std::shared_ptr<RoutineJob> RoutineJob::Start(Routine routine, bool keepAcrossScenes) {
    return Start(std::move(routine), RoutineJobManager::Instance().GetDefaultRunner(keepAcrossScenes));
}
std::shared_ptr<RoutineJob> RoutineJob::Start(Routine routine, RoutineJobRunner& runner) {
    auto job = Create(std::move(routine));
    job->Start(runner);
    return job;
}
void RoutineJob::ExecSyncRoutine(Routine routine) { while (routine.Step()) {} }

void RoutineJob::Start(const std::string& id) { Start(RoutineJobManager::Instance().CreateRunner(id, false)); }
void RoutineJob::Start(RoutineJobRunner& runner) {
    if (m_running) return;
    if (!runner.Initialized()) {
        OnJobStartError();
        OnBroadcastJobStartError(*this);
        return;
    }
    m_running = true;
    m_killed = false;
    m_runnerId = runner.ID();
    m_run.Stop();                                      // what a killed run still waited for
    m_run = runner.StartRoutine(Run(shared_from_this()));
}
void RoutineJob::Kill() {
    if (!m_running) return;
    m_killed = true;
    m_running = m_paused = false;
    OnJobKilled();
    OnBroadcastJobKilled(*this);
}
Routine RoutineJob::Run(std::shared_ptr<RoutineJob> self) {
    self->OnJobStarted();
    OnBroadcastJobStarted(*self);
    co_await NextFrame();
    while (self->m_running) {
        if (self->m_paused) co_await NextFrame();
        else if (self->m_job.Step()) co_await Wait(self->m_job.Current());
        else self->m_running = false;
    }
    self->OnJobCompleted();
    OnBroadcastJobCompleted(*self);
}

// ---- Runners ------------------------------------------------------------------------------------------------------
void RoutineJobRunner::Init(std::string id) {
    if (Initialized() || id.empty()) return;
    m_runnerId = std::move(id);
    RoutineJob::OnBroadcastJobStarted.Add(this, &RoutineJobRunner::Started);
    RoutineJob::OnBroadcastJobCompleted.Add(this, &RoutineJobRunner::Completed);
}
void RoutineJobRunner::Flush() { for (auto& [uid, job] : std::map(m_jobs)) job->Kill(); }
void RoutineJobRunner::Started(RoutineJob& job) { if (job.RunnerID() == m_runnerId) m_jobs.emplace(job.JobUID(), job.shared_from_this()); }
void RoutineJobRunner::Completed(RoutineJob& job) { if (job.RunnerID() == m_runnerId) m_jobs.erase(job.JobUID()); }

RoutineJobRunner& RoutineJobManager::CreateRunner(const std::string& id, bool keepAcrossScenes) {
    auto& runner = m_runners[id];
    if (!runner) {
        Node& node = Node::Make("cjr_" + id);
        if (keepAcrossScenes) node.KeepAcrossLoads();
        runner = &node.Add<RoutineJobRunner>();
        runner->Init(id);
    }
    return *runner;
}
Ref<RoutineJobRunner> RoutineJobManager::GetRunner(const std::string& id) const {
    auto it = m_runners.find(id);
    return it == m_runners.end() ? nullptr : it->second;
}
void RoutineJobManager::DestroyRunner(const std::string& id) {
    if (auto runner = GetRunner(id)) runner->node->Destroy();
    m_runners.erase(id);
}
void RoutineJobManager::FlushRunner(const std::string& id) { if (auto runner = GetRunner(id)) runner->Flush(); }

RoutineJobRunnerTracker::RoutineJobRunnerTracker(RoutineJobRunner& runner) : m_runnerId(runner.ID()) {
    runner.OnDestroyed.Add(this, [this](const std::string&) { RunnerDestroyed(); });
    RoutineJob::OnBroadcastJobStarted.Add(this, &RoutineJobRunnerTracker::Started);
    RoutineJob::OnBroadcastJobCompleted.Add(this, &RoutineJobRunnerTracker::Completed);
    RoutineJob::OnBroadcastJobKilled.Add(this, &RoutineJobRunnerTracker::Killed);
}

}  // namespace game
