#pragma once
#include "engine/core/ordered_map.h"
#include "engine/engine.h"

#include <variant>

namespace game {

ENUM(DatapileOperation, INSERT, LOOKUP, ENSURE)

class DatapileTransaction;

// Rows for the publisher's statistics, kept in the preferences until they are sent.
//     auto t = datapile.transaction();
//     auto player = t.ensure("game", "players", {{"name", Json("Amelia")}});
//     t.insert("game", "flights", {{"player", player}, {"miles", Json(420)}});
//     t.commit();
class Datapile : public Object {
public:
    explicit Datapile(std::string homeUrl);
    DatapileTransaction transaction();
    void add(const std::string& rows);                // a batch, as JSON
    int generateId() { return m_nextId++; }           // of the next batch, from 1
    void resetId() { m_nextId = 1; }
    Task<> send();                                    // all batches in one post; those that could not be sent stay

private:
    static std::string Key(int id) { return "stats.datapile." + std::to_string(id); }
    int m_nextId = 1;
    bool m_sending = false;                           // a second post at the same time would send everything twice
    std::string m_homeUrl;
};

struct DatapileIdRef { int idx; };                    // an earlier row of the same transaction, from 0
using DatapileColumns = OrderedMap<std::string, std::variant<Json, DatapileIdRef>>;

class DatapileTransaction {
public:
    explicit DatapileTransaction(Datapile& datapile) : m_datapile(datapile) {}
    DatapileIdRef insert(const std::string& schema, const std::string& table, const DatapileColumns& columns) {
        return Add(DatapileOperation::INSERT, schema, table, columns);
    }
    DatapileIdRef lookup(const std::string& schema, const std::string& table, const DatapileColumns& columns) {
        return Add(DatapileOperation::LOOKUP, schema, table, columns);
    }
    DatapileIdRef ensure(const std::string& schema, const std::string& table, const DatapileColumns& columns) {
        return Add(DatapileOperation::ENSURE, schema, table, columns);
    }
    void commit() { m_datapile.add(ToJson(m_rows)); }

private:
    DatapileIdRef Add(DatapileOperation operation, const std::string& schema, const std::string& table, const DatapileColumns& columns);
    struct Row {
        int64_t ts = 0;                               // seconds since 1970
        std::string sch, tbl, op;
        std::vector<Json> col;
        FIELDS(ts, sch, tbl, op, col)
    };
    Datapile& m_datapile;
    std::vector<Row> m_rows;
};

// Counts the game's players and their starts.
class Stats {
public:
    static constexpr const char* REGISTRATION_TS = "registrationTs";     // the preference with the time of the first run

    Stats(std::string app, std::string homeURL, std::string playerId)
        : m_app(std::move(app)), m_homeURL(std::move(homeURL)), m_playerId(std::move(playerId)) {}
    Task<> OnInit();
    Task<> TrackRegistration() const;
    Task<> TrackLogin() const;

private:
    std::string m_app, m_homeURL, m_playerId;
};

}  // namespace game
