#include "services/local_notifications.h"
#include "engine/platform/window.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace game {

static void RunBeside(const std::vector<std::string>& command) {
    static std::vector<pid_t> running;
    std::erase_if(running, [](pid_t pid) { return waitpid(pid, nullptr, WNOHANG) != 0; });
    if (!Window::Seen()) return;
    std::vector<char*> arguments;
    for (auto& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    pid_t pid;
    if (posix_spawnp(&pid, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0) running.push_back(pid);
}
void (*LocalNotifications::run)(const std::vector<std::string>&) = RunBeside;

namespace {
// While the game runs it shows them itself. When it ends, it leaves what is still to come to the desktop's own timers, and
// takes it back at the next start. A list among the preferences outlives a game that is killed.
class DesktopNotifications : public LocalNotifications, public Object {
    static constexpr double Grace = 2;                // seconds: the game takes back what its player needs no more, but not to the second
    static constexpr auto Saved = "local_notifications";
    static constexpr auto Unit = "flight-notification-";
    struct Entry {
        std::string title, text;
        double time = 0;                              // Unix seconds
        FIELDS(title, text, time)
    };

public:
    DesktopNotifications() {
        if (Preferences::Has(Saved)) FromJson(Preferences::GetString(Saved), m_pending);
        // What was due meanwhile, the desktop has shown.
        std::erase_if(m_pending, [](auto& entry) { return entry.second.time <= DateTime::UtcNow().Unix(); });
        if (!m_pending.empty()) run({"systemctl", "--user", "stop", std::string(Unit) + "*"});
        World::Get().Every(1, 1, this, &DesktopNotifications::Check, Clock::Real);
        App::quitting.Add(this, &DesktopNotifications::Leave);
    }

private:
    void RegisterChannel(const Channel&) override {}  // a desktop knows whole programs only
    void Send(int id, const Notification& n, const std::string&) override {
        m_pending[id] = {n.title, n.text, n.time.Unix()};
        Keep();
    }
    void Cancel(int id) override { if (m_pending.erase(id)) Keep(); }
    void CancelAll() override { m_pending.clear(); Keep(); }
    void Keep() { Preferences::SetString(Saved, ToJson(m_pending)); }

    void Check() {
        const size_t shown = std::erase_if(m_pending, [now = DateTime::UtcNow().Unix()](auto& entry) {
            if (entry.second.time + Grace > now) return false;
            run(Show(entry.second));
            return true;
        });
        if (shown) Keep();
    }
    void Leave() {
        for (auto& [id, entry] : m_pending) {
            int seconds = std::max(1, RoundToInt(entry.time - DateTime::UtcNow().Unix()));
            std::vector<std::string> command{"systemd-run", "--user", "--quiet", "--collect", "--unit=" + (Unit + std::to_string(id)),
                                             "--timer-property=AccuracySec=1s", "--on-active=" + std::to_string(seconds), "--"};
            for (auto& word : Show(entry)) command.push_back(word);
            run(command);
        }
    }
    static std::vector<std::string> Show(const Entry& entry) {
        std::string text;
        for (char c : entry.text) text += c == '<' ? "&lt;" : c == '&' ? "&amp;" : std::string(1, c);    // desktops read it as markup
        return {"busctl", "--user", "--", "call",
                "org.freedesktop.Notifications", "/org/freedesktop/Notifications", "org.freedesktop.Notifications", "Notify",
                "susssasa{sv}i", "Flight", "0", "", entry.title, text, "0", "0", "-1"};
    }
    std::map<int, Entry> m_pending;
};
}  // namespace

std::unique_ptr<LocalNotifications> LocalNotifications::Make() { return std::make_unique<DesktopNotifications>(); }

}  // namespace game
