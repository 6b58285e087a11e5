#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/reader.h"
#include "engine/files/files.h"

namespace engine {

namespace {
// One JSON object in the player's folder. Another folder is another player: tests and --home get their own.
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
        for (int i = 1; Files::Exists(aside); ++i) aside = home + "/preferences-damaged-" + std::to_string(i) + ".json";
        if (Files::Rename(file_, aside)) LogError(file_ + ':' + json.Error() + "; kept as " + aside + ", and the preferences begin anew");
    }
    ~Store() { Save(); }                              // also at a normal exit

    template<class T> T Get(std::string_view key, T otherwise) const {
        auto it = values_.find(key);
        const bool isText = it != values_.end() && it->second.Text().starts_with('"');
        return it == values_.end() || isText != std::is_same_v<T, std::string> ? otherwise : it->second.As<T>();
    }
    bool Has(std::string_view key) const { return values_.contains(key); }
    void Set(std::string_view key, Json value) {
        if (auto it = values_.find(key); it != values_.end() && it->second == value) return;
        values_[key] = std::move(value);
        changed_ = true;
    }
    void Delete(std::string_view key) { changed_ |= values_.erase(key) > 0; }
    void DeleteAll() { changed_ |= !values_.empty(); values_.clear(); }
    void Save() { if (changed_) changed_ = !Files::Write(file_, ToJson(values_)); }

    const std::string home;

private:
    std::string file_;
    OrderedMap<std::string, Json> values_;
    bool changed_ = false;
};
Store& Now() {
    static std::unique_ptr<Store> store;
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
