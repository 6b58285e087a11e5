/*
 * Batches of rows wait in the preferences under numbered keys until one form post delivers them
 * together. A transaction gathers rows in memory and hands them over as one JSON batch; send()
 * posts the batches stored when it starts, deletes them after success and renumbers those added
 * meanwhile from 1. The keys must run without gaps, since the constructor and the renumbering both
 * stop at the first missing one. Stats uses the same form helper to post a registration on the
 * first run and a login on each OnInit.
 */
#include "foundation/net/datapile.h"

#include "foundation/date_time_extensions.h"

namespace game {

static Task<bool> SendForm(std::string url, std::vector<WebRequest::Part> form) {
    WebRequest request("POST", url);
    request.form = std::move(form);
    request.timeout = 30;                             // the next post waits for this one
    co_await request.Send();
    if (request.Result() == WebResult::Success) co_return true;
    LogWarning(url + ": " + request.Error());
    co_return false;
}

// ---- Datapile -----------------------------------------------------------------------------------------------------
Datapile::Datapile(std::string homeUrl) : m_homeUrl(std::move(homeUrl)) {
    while (Preferences::Has(Key(m_nextId))) ++m_nextId;
}
DatapileTransaction Datapile::transaction() { return DatapileTransaction(*this); }
void Datapile::add(const std::string& rows) {
    Preferences::SetString(Key(generateId()), rows);
    Preferences::Save();
}
Task<> Datapile::send() {
    if (std::exchange(m_sending, true)) co_return;
    // The object may be gone once the post returns, so its members are touched only after checking
    // this; the preferences are tidied either way.
    Ref<Datapile> alive = this;
    // Batches from this number on are added during the post and are not part of it.
    int end = m_nextId;
    std::vector<std::string> batches;
    for (int id = 1; id < end; ++id) batches.push_back(Preferences::GetString(Key(id)));
    std::string data = ToJson(batches);
    LogInfo("Event Data sending: " + data);
    bool sent = co_await SendForm(m_homeUrl + "/event/track", {{.name = "data", .value = data}});
    if (alive) m_sending = false;
    if (!sent) co_return;
    LogInfo("Event Data Sent");

    for (int id = 1; id < end; ++id) Preferences::Delete(Key(id));
    int next = 1;
    // With 1 to 3 sent and 4 and 5 added meanwhile, end is 4: batch 4 becomes 1, 5 becomes 2, and
    // the next id is 3.
    for (int id = end; Preferences::Has(Key(id)); ++id) {                // what came meanwhile moves up
        std::string rows = Preferences::GetString(Key(id));
        // Deleted before the new key is written, because both are the same key when nothing was
        // sent.
        Preferences::Delete(Key(id));
        Preferences::SetString(Key(next++), rows);
    }
    if (alive) m_nextId = next;
    Preferences::Save();
}

DatapileIdRef DatapileTransaction::Add(DatapileOperation operation, const std::string& schema, const std::string& table,
                                       const DatapileColumns& columns) {
    Row row{ToTimeStamp(DateTime::UtcNow()), schema, table, Lower(Name(operation)), {}};
    for (auto& [name, value] : columns) {
        OrderedMap<std::string, Json> column{{"n", Json(name)}};
        if (auto* earlier = std::get_if<DatapileIdRef>(&value)) column["ref"] = Json(earlier->idx);
        else column["v"] = std::get<Json>(value);
        row.col.push_back(Json(column));
    }
    m_rows.push_back(std::move(row));
    return {int(m_rows.size()) - 1};
}

// ---- Stats ----------------------------------------------------------------------------------------------------------
Task<> Stats::OnInit() {
    Stats me = *this;                                 // whoever made it need not keep it
    if (!Preferences::Has(REGISTRATION_TS)) {
        // Stored before the posts, so TrackLogin finds it and a failed registration is not tried
        // again at the next start.
        StoreTimeStamp(REGISTRATION_TS, ToTimeStamp(DateTime::UtcNow()));
        co_await me.TrackRegistration();
    }
    co_await me.TrackLogin();
}
Task<> Stats::TrackRegistration() const {
    std::string url = m_homeURL + "stats/registration";
    if (co_await SendForm(url, {{.name = "app", .value = m_app}})) LogInfo("REGISTRATION: " + url);
}
Task<> Stats::TrackLogin() const {
    co_await SendForm(m_homeURL + "stats/login", {{.name = "app", .value = m_app},
                                                {.name = REGISTRATION_TS, .value = std::to_string(StoredTimeStamp(REGISTRATION_TS))},
                                                {.name = "playerId", .value = m_playerId}});
}

}  // namespace game
