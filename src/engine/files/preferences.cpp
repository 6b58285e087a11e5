/*
 * Keeps named values as one JSON object in the player's folder, read whole at the start and held
 * in memory. Each call of Preferences goes through Now to the Store of the current home; a change
 * is made at once in values_ and wakes a thread that writes the file a little later. The main
 * thread and the saver share values_ and the flags through lock_, while writing_ keeps the writes
 * to the file in order.
 */
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/reader.h"
#include "engine/files/files.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {

namespace {
// One JSON object in the player's folder. Another folder is another player: tests and --home get their own.
// A thread of its own writes it soon after a change: a game that is killed, or hangs, has lost next to nothing.
class Store {
public:
    explicit Store(const std::string& folder) : home(folder), file_(folder + "/preferences.json") {
        if (!Files::Exists(file_)) return;
        const std::string text = Files::ReadText(file_).value_or("");
        JsonText json(text);
        if (json.Root().Is() == JsonValue::Object) {
            Reader().Read(json.Root(), &values_, ValueTypeOf<decltype(values_)>::type);
            return;
        }
        std::string aside = file_;
        // file_ exists, so the loop runs at least once, and it stops at the first free number.
        for (int i = 1; Files::Exists(aside); ++i) aside = home + "/preferences-damaged-" + std::to_string(i) + ".json";
        if (Files::Rename(file_, aside)) LogError(file_ + ':' + json.Error() + "; kept as " + aside + ", and the preferences begin anew");
    }
    // The saver is joined before the last Save, and before the lock and the condition it uses are
    // destroyed.
    ~Store() {
        { std::lock_guard hold(lock_); over_ = true; }
        wake_.notify_one();
        if (saver_.joinable()) saver_.join();
        Save();
    }

    template<class T> T Get(std::string_view key, T otherwise) const {
        // No lock is needed, as the saver only reads the map too. Text and numbers don't convert:
        // a stored "7" asked for with GetInt gives otherwise.
        auto it = values_.find(key);
        const bool isText = it != values_.end() && it->second.Text().starts_with('"');
        return it == values_.end() || isText != std::is_same_v<T, std::string> ? otherwise : it->second.As<T>();
    }
    bool Has(std::string_view key) const { return values_.contains(key); }
    void Set(std::string_view key, Json value) {
        if (auto it = values_.find(key); it != values_.end() && it->second == value) return;
        Change([&] { values_[key] = std::move(value); });
    }
    void Delete(std::string_view key) { if (Has(key)) Change([&] { values_.erase(key); }); }
    void DeleteAll() { if (!values_.empty()) Change([&] { values_.clear(); }); }

    void Save() {
        std::lock_guard writing(writing_);            // the later text is written later
        std::string text;
        {
            std::lock_guard hold(lock_);
            // Cleared before the write, so a change that comes while the disk is busy sets it
            // again and isn't lost.
            if (!std::exchange(changed_, false)) return;
            text = ToJson(values_);
        }
        if (Files::Write(file_, text)) return;
        std::lock_guard hold(lock_);
        changed_ = true;                              // the next change, or the end of the game, tries again
    }

    const std::string home;

private:
    template<class F> void Change(F change) {
        std::lock_guard hold(lock_);
        change();
        // changed_ says that the file is behind, due_ that the saver has to wake. A failed write
        // sets only changed_ again, so the saver doesn't keep trying on a full disk.
        changed_ = due_ = true;
        if (!saver_.joinable()) saver_ = std::thread([this] { SaveSoon(); });
        wake_.notify_one();
    }
    void SaveSoon() {
        for (std::unique_lock hold(lock_);;) {
            wake_.wait(hold, [this] { return due_ || over_; });
            // Changes at 0, 100 and 250 ms go out in one write at about 300 ms.
            wake_.wait_for(hold, std::chrono::milliseconds(300), [this] { return over_; });  // changes come together
            if (over_) return;
            due_ = false;
            // Save takes lock_ itself, and a change must not wait for the disk.
            hold.unlock();
            Save();
            hold.lock();
        }
    }

    std::string file_;
    OrderedMap<std::string, Json> values_;            // only the main thread changes them
    bool changed_ = false, due_ = false, over_ = false;
    std::mutex lock_, writing_;
    std::condition_variable wake_;
    std::thread saver_;
};
Store& Now() {
    static std::unique_ptr<Store> store;
    // The old store goes first, so its last write is done before the new one reads.
    if (!store || store->home != Files::Home()) { store = nullptr; store = std::make_unique<Store>(Files::Home()); }
    return *store;
}
}  // namespace

int Preferences::GetInt(std::string_view key, int otherwise) { return Now().Get(key, otherwise); }
float Preferences::GetFloat(std::string_view key, float otherwise) { return Now().Get(key, otherwise); }
std::string Preferences::GetString(std::string_view key, std::string otherwise) { return Now().Get(key, std::move(otherwise)); }
void Preferences::SetInt(std::string_view key, int value) { Now().Set(key, Json(value)); }
void Preferences::SetFloat(std::string_view key, float value) { Now().Set(key, Json(value)); }
void Preferences::SetString(std::string_view key, std::string_view value) { Now().Set(key, Json(std::string(value))); }
bool Preferences::Has(std::string_view key) { return Now().Has(key); }
void Preferences::Delete(std::string_view key) { Now().Delete(key); }
void Preferences::DeleteAll() { Now().DeleteAll(); }
void Preferences::Save() { Now().Save(); }

}  // namespace engine
