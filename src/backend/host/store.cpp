#include "backend/host/store.h"

#include <filesystem>
#include <sqlite3.h>

namespace game {

namespace fs = std::filesystem;

// Committed work reaches the disk with the next checkpoint at the latest; until then the log beside the file holds it. A killed game
// loses nothing; a power cut may take the last moments, but never half of one.
static constexpr const char* setUp = R"(
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = NORMAL;
    CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, player TEXT UNIQUE, created INTEGER, name TEXT DEFAULT '', avatar TEXT DEFAULT '');
    CREATE TABLE IF NOT EXISTS identities (kind INTEGER, token TEXT, player TEXT, PRIMARY KEY (kind, token)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS documents (player TEXT, kind TEXT, key TEXT, json TEXT, PRIMARY KEY (player, kind, key)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS host (key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID;)";

Store::Store(std::string file) : m_file(std::move(file)) {
    if (Open()) return;
    Close();
    // Out of the way, but never lost: somebody may still save it by hand.
    std::string aside;
    for (int number = 1; fs::exists(aside = m_file + ".damaged" + std::to_string(number)); ++number) {}
    std::error_code error;
    for (const char* part : {"", "-wal", "-shm"}) if (fs::exists(m_file + part)) fs::rename(m_file + part, aside + part, error);
    const bool copy = fs::exists(m_file + ".copy");
    if (copy) fs::copy_file(m_file + ".copy", m_file, error);
    LogWarning(m_file + " is damaged and lies beside it as " + aside + (copy ? "; the last good copy takes its place." : "; there is no copy, so all begins anew."));
    if (Open()) return;
    Close();
    fs::rename(m_file, aside + "-copy", error);       // the copy, too
    if (!Open()) Fail("open");
}
Store::~Store() { Close(); }

bool Store::Open() {
    if (sqlite3_open(m_file.c_str(), &m_database) != SQLITE_OK) Fail("open");
    sqlite3_busy_timeout(m_database, 3000);           // another game of this player is writing
    const int result = sqlite3_exec(m_database, setUp, nullptr, nullptr, nullptr);
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT) return false;
    if (result != SQLITE_OK) Fail("open");
    bool good = false;
    sqlite3_exec(m_database, "PRAGMA quick_check(1)", [](void* good, int, char** values, char**) {
        *static_cast<bool*>(good) = values[0] && std::string_view(values[0]) == "ok";
        return 0;
    }, &good, nullptr);
    return good;
}
void Store::Close() {
    for (auto& [sql, statement] : m_statements) sqlite3_finalize(statement);
    m_statements.clear();
    sqlite3_close(std::exchange(m_database, nullptr));
}
void Store::Fail(const char* sql) const {
    const int code = sqlite3_errcode(m_database);
    throw Failure(code == SQLITE_FULL ? "the disk is full: nothing more can be saved" : m_file + ": " + sqlite3_errmsg(m_database) + " (" + sql + ")");
}
void Store::RollBack() { if (!sqlite3_get_autocommit(m_database)) sqlite3_exec(m_database, "ROLLBACK", nullptr, nullptr, nullptr); }
int64_t Store::LastId() const { return sqlite3_last_insert_rowid(m_database); }

std::vector<Store::Row> Store::Run(const char* sql, std::initializer_list<std::string_view> values) {
    auto& statement = m_statements[sql];
    if (!statement && sqlite3_prepare_v2(m_database, sql, -1, &statement, nullptr) != SQLITE_OK) Fail(sql);
    int place = 0;
    for (auto value : values) sqlite3_bind_text(statement, ++place, value.data(), int(value.size()), SQLITE_TRANSIENT);
    std::vector<Row> rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        Row row;
        for (int i = 0; i < sqlite3_column_count(statement); ++i) {
            auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, i));
            row.emplace_back(text ? text : "", size_t(sqlite3_column_bytes(statement, i)));
        }
        rows.push_back(std::move(row));
    }
    if (result != SQLITE_DONE) {
        const Failure failure = [&] { try { Fail(sql); } catch (const Failure& f) { return f; } }();
        sqlite3_reset(statement);
        throw failure;
    }
    sqlite3_reset(statement);
    return rows;
}

// Without it the player flies all the same: the disk may be full, or another game of his may keep one now.
void Store::KeepCopy() {
    const std::string copy = m_file + ".copy", fresh = copy + ".new";
    std::error_code error;
    fs::remove(fresh, error);
    try {
        Run("VACUUM INTO ?", {fresh});
        fs::rename(fresh, copy, error);
    } catch (const Failure& failure) {
        LogWarning(std::string("No copy of the players was kept: ") + failure.what());
    }
}

}  // namespace game
