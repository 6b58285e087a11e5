#include "services/crash_reports.h"
#include "services/event_log.h"

#include <csignal>
#include <cstring>
#include <execinfo.h>
#include <fcntl.h>
#include <set>
#include <unistd.h>

namespace game {

namespace {
// A dying program can allocate nothing and trust little, so all that its report needs is laid out before.
struct LastWords {
    static inline char file[512], about[4096];
    static void Write(int signal) {
        int report = open(file, O_WRONLY | O_CREAT | O_TRUNC, 0600);
        if (report >= 0) {
            void* calls[64];
            const char* name = sigabbrev_np(signal);
            [[maybe_unused]] ssize_t done = write(report, about, std::strlen(about));
            if (name) done = write(report, name, std::strlen(name));
            done = write(report, "\n", 1);
            backtrace_symbols_fd(calls, backtrace(calls, 64), report);
            close(report);
        }
        raise(signal);                                // its usual end: the handler is gone by now
    }
};

class LocalReports : public CrashReports {
    void Start() override {
        std::string path = Files::Path("crashes/" + std::to_string(int64_t(DateTime::UtcNow().Unix())) + ".txt");
        bool folder = Files::Write("crashes/last-start.txt", App::Version());
        if (!folder || path.size() >= sizeof LastWords::file) return;
        std::strcpy(LastWords::file, path.c_str());
        void* first[1];
        backtrace(first, 1);                          // loads what it needs, which is too late in a crash
        struct sigaction action {};
        action.sa_handler = LastWords::Write;
        action.sa_flags = SA_RESETHAND;
        for (int signal : {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL}) sigaction(signal, &action, nullptr);
        Describe();
    }
    void ConfigureScope(const std::function<void(Scope&)>& change) override {
        change(m_scope);
        Describe();
    }
    void Report(const std::string& error) override {
        EventLog::Write("crash", "handled", {{"error", Json(error)}, {"scope", Json(m_scope)}});
    }
    void Describe() {
        std::string text = App::Version() + " " + App::Platform() + "\n" + ToJson(m_scope) + "\n";
        std::strncpy(LastWords::about, text.c_str(), sizeof LastWords::about - 1);
    }
    Scope m_scope;
};
}  // namespace

// An error that the game has survived is reported once a run, however often it comes.
static void ReportOnce(const std::string& error) {
    static auto* reported = [] {
        auto* all = new std::set<std::string>;
        World::ended.Add(nullptr, [all] { all->clear(); });
        return all;
    }();
    if (reported->insert(error).second) CrashReports::Get().Report(error);
}
ENGINE_AT_START((errorHeard = [](auto& text) { World::Post([text] { ReportOnce(text); }); }, true))

std::unique_ptr<CrashReports> CrashReports::Make() { return std::make_unique<LocalReports>(); }

}  // namespace game
