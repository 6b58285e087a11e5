#pragma once
#include "engine/engine.h"

struct sqlite3;
struct sqlite3_stmt;

namespace game {

// Where the embedded host keeps its players: one SQLite file in the player's folder, with a document of JSON for each thing it knows
// of a player. What was committed is still there after a crash, and nothing is ever there by half.
class Store {
public:
    struct Failure : std::runtime_error { using runtime_error::runtime_error; };     // the disk is full, the file can't be read

    explicit Store(std::string file);                 // a damaged one is put aside, and the last good copy takes its place
    ~Store();
    Store(const Store&) = delete;

    // All or nothing. Ends with Commit; without it all is as before.
    class Transaction {
    public:
        explicit Transaction(Store& store) : m_store(store) { m_store.Run("BEGIN IMMEDIATE"); }
        ~Transaction();
        void Commit();
    private:
        Store& m_store;
        bool m_open = true;
    };

    using Row = std::vector<std::string>;
    std::vector<Row> Run(const char* sql, std::initializer_list<std::string_view> values = {});          // for each "?", in their order
    void KeepCopy();                                  // of the whole file, for bad times

private:
    bool Open();
    std::string m_file;
    sqlite3* m_database = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> m_statements;
};

}  // namespace game
