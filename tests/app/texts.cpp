#include "app/settings.h"
#include "app/texts/localization.h"
#include "../engine/world_test.h"
#include <regex>
#include <set>
using namespace game;
namespace fs = std::filesystem;

namespace {
struct Row {
    std::string place, key;                                              // "content/Texts/start.json:12"
    OrderedMap<std::string, std::string> texts;                          // by language
};

// Every file below a folder, as its lines with their places.
void ForEachLine(const std::string& folder, const std::function<void(const std::string& place, const std::string& line)>& look) {
    for (auto& file : fs::recursive_directory_iterator(folder)) {
        auto extension = file.path().extension();
        if (extension != ".json" && extension != ".h" && extension != ".cpp") continue;
        std::istringstream lines(Files::ReadText(fs::absolute(file.path()).string()).value_or(""));
        int number = 0;
        for (std::string line; std::getline(lines, line);) look(file.path().string() + ":" + std::to_string(++number), line);
    }
}

const std::vector<Row>& Rows() {
    static const std::vector<Row> rows = [] {
        std::vector<Row> all;
        ForEachLine("content/Texts", [&](const std::string& place, const std::string& line) {
            if (!line.starts_with('"')) return;
            OrderedMap<std::string, OrderedMap<std::string, std::string>> row;
            if (FromJson("{" + line + "}", row)) for (auto& [key, texts] : row) all.push_back({place, key, texts});
        });
        return all;
    }();
    return rows;
}

// The text between the quotes that follow `before`, from `at` on; `at` then is behind it.
std::optional<std::string> Quoted(const std::string& line, std::string_view before, size_t& at) {
    size_t start = line.find(before, at);
    if (start == line.npos) return {};
    size_t end = line.find('"', start += before.size());
    if (end == line.npos) return {};
    at = end + 1;
    return line.substr(start, end - start);
}

void ExpectRow(const std::string& place, const std::string& key) {
    static const std::set<std::string> known = [] {
        std::set<std::string> keys;
        for (auto& row : Rows()) keys.insert(Lower(row.key));
        return keys;
    }();
    if (!key.empty() && !known.contains(Lower(key)))
        ADD_FAILURE() << place << ": \"" << key << "\" has no text. Give it a row in a file of content/Texts/.";
}

bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }
}  // namespace

struct TextRows : WorldTest {};

TEST_F(TextRows, EachRowHasEveryLanguage) {
    auto placeholders = [](const std::string& text) {
        std::multiset<std::string> all;
        for (size_t open = 0; (open = text.find('{', open)) != text.npos; ++open)
            all.insert(text.substr(open, text.find('}', open) + 1 - open));
        return all;
    };
    EXPECT_GT(Rows().size(), 50u);
    for (auto& [place, key, texts] : Rows())
        for (auto language : LocalizationConfig::SupportedLanguages) {
            auto text = texts.find(Name(language));
            if (text == texts.end()) ADD_FAILURE() << place << ": " << key << " has no text in " << Name(language);
            else
                EXPECT_EQ(placeholders(text->second), placeholders(texts.at("English")))
                    << place << ": " << key << " in " << Name(language);
        }
}

TEST_F(TextRows, TheHostServesWhatTheRowsSay) {
    std::string folder = AppSettings::Get().contentHost.substr(strlen("file://")) + "/file/Torvane/localizations/phrase/";
    folder += Files::ReadText(folder + "current-version.txt").value();
    for (auto language : LocalizationConfig::SupportedLanguages) {
        auto served = Localization::Parse(Files::ReadText(folder + "/" + Name(language) + ".txt").value_or(""));
        ASSERT_EQ(served.size(), Rows().size()) << "build the content: the host serves other texts than content/Texts/ has";
        for (auto& [place, key, texts] : Rows())
            if (texts.contains(Name(language))) EXPECT_EQ(served[Lower(key)], texts.at(Name(language))) << place;
    }
}

// docs/words.md has a word for each thing, in each language.
TEST_F(TextRows, OneThingHasOneWord) {
    auto parts = [](const std::string& text, const char* between) {
        const std::regex border(between);
        return std::vector<std::string>(std::sregex_token_iterator(text.begin(), text.end(), border, -1), {});
    };
    std::vector<std::vector<std::string>> table;                         // a line begins with '|', so the first cell is empty
    for (auto& line : parts(Files::ReadText(fs::absolute("docs/words.md").string()).value(), "\n"))
        if (line.starts_with("| ")) table.push_back(parts(line, " *\\| *"));
    ASSERT_GT(table.size(), 10u);
    const auto languages = table[0];

    for (auto& words : std::span(table).subspan(1)) {
        const std::regex named("\\b" + words[1] + "s?\\b", std::regex::icase);
        for (auto& [place, key, texts] : Rows()) {
            if (!std::regex_search(texts.at("English"), named)) continue;
            for (size_t i = 2; i < words.size(); ++i) {
                const std::string text = Lower(std::regex_replace(texts.at(languages[i]), std::regex("\u00ad"), ""));
                auto holds = [&](const std::string& word) { return text.find(Lower(word)) != text.npos; };
                if (!std::ranges::any_of(parts(words[i], ", "), holds))
                    ADD_FAILURE() << place << ": " << key << " has another word for " << words[1] << " in " << languages[i] << " than "
                                  << words[i];
            }
        }
    }
}

// Keys that templates and the code name in full. Those that are put together ("rank_" + id) nobody can find here.
TEST_F(TextRows, WhatPagesAndCodeAskForHasARow) {
    ForEachLine("content/UI", [&](const std::string& place, const std::string& line) {
        for (auto field : {"\"editorKey\": \"", "\"dictionaryKey\": \""})
            for (size_t at = 0; auto key = Quoted(line, field, at);) ExpectRow(place, *key);
    });

    std::vector<std::pair<std::string, std::string>> code;               // place, line
    std::unordered_map<std::string, std::string> constants;              // "Home::Welcome": what LocalizationKeys declares
    std::string group;                                                   // empty outside
    ForEachLine("src", [&](const std::string& place, const std::string& line) {
        if (line.find("namespace") != line.npos && line.ends_with("LocalizationKeys {")) group = "LocalizationKeys";
        else if (line.starts_with('}')) group.clear();
        if (group.empty()) {
            if (!place.starts_with("src/app/texts/")) code.emplace_back(place, line);
            return;
        }
        if (size_t name = line.find("struct "); name != line.npos) group = line.substr(name + 7, line.find(' ', name + 7) - name - 7);
        for (size_t at = 0, from = 0; auto key = Quoted(line, " = \"", at); from = at) {
            std::string name = line.substr(from, line.find(" = \"", from) - from);
            bool whole = key->find('{') == key->npos && !key->starts_with('_') && !key->ends_with('_');
            if (whole) constants[group + "::" + name.substr(name.rfind(' ') + 1)] = *key;
        }
    });
    EXPECT_GT(constants.size(), 400u);

    for (auto& [place, line] : code) {
        if (line.find_first_not_of(' ') == line.find("//")) continue;
        for (size_t at = 0; (at = line.find("::", at)) != line.npos; at += 2) {
            size_t from = at, to = at + 2;
            while (from && IsLetter(line[from - 1])) --from;
            while (to < line.size() && IsLetter(line[to])) ++to;
            const auto constant = constants.find(line.substr(from, to - from));
            if (constant != constants.end()) ExpectRow(place, constant->second);
        }
        for (auto call : {"Localization::Get(\"", "SetKey(\""})
            for (size_t at = 0; auto key = Quoted(line, call, at);) if (line[at] == ')') ExpectRow(place, *key);
        if (line.find("ShowPopupContentKey({") != line.npos)
            for (auto field : {".title = \"", ".message = \"", ".positive = \"", ".negative = \""})
                for (size_t at = 0; auto key = Quoted(line, field, at);) ExpectRow(place, *key);
    }
}

// These are put together: without its row the key itself is what the pilot reads.
TEST_F(TextRows, EachEmergencyAndAlarmHasItsWords) {
    ForEachLine("content/backend/title", [](const std::string& place, const std::string& line) {
        size_t at = 0;
        if (!line.starts_with("{\"SkillID\": \"")) return;
        const std::string skill = *Quoted(line, "\"SkillID\": \"", at);
        for (auto part : {"_title", "_desc"}) ExpectRow(place, skill + part);
        if (line.find("\"Class\": \"Failure\"") != line.npos) ExpectRow(place, "com_" + skill);
    });
    ForEachLine("src/flight/controls", [](const std::string& place, const std::string& line) {
        if (place.find("gui_alarm_manager.h:") == place.npos || line.find("ALR_") == line.npos) return;
        for (size_t at = 0; auto alarm = Quoted(line, "\"", at);) ExpectRow(place, "alarm_" + *alarm);
    });
}

// Keys may be put together: "rank_" + id, airplane + "_description", "settings_level" + number. Then their parts stand in quotes.
TEST_F(TextRows, SomebodyAsksForEach) {
    std::set<std::string> quoted, beginnings, ends, names;               // names: of what is used with its group, "Home::Welcome"
    std::vector<std::pair<std::string, std::string>> constants;          // name and key of what LocalizationKeys declares
    std::string builders;                                                // the code that puts keys together from them
    auto add = [&](const std::string& key, bool follows = false) {       // something else, in the code
        quoted.insert(key);
        if (key.ends_with('_')) beginnings.insert(key);
        if (follows && (key.starts_with('_') || key.starts_with(' '))) ends.insert(key);
        const std::string beginning = key.substr(0, key.find('{'));      // "R{0}" is no text's
        if (beginning != key && beginning.find('_') != key.npos) beginnings.insert(beginning);
    };
    auto look = [&](const std::string& place, const std::string& line) {
        if (place.starts_with("content/Texts/") || line.find_first_not_of(' ') == line.find("//")) return;
        const bool declares = place.starts_with("src/app/texts/localization_keys.h");
        for (size_t at = 0, from = 0; auto word = Quoted(line, "\"", at); from = at) {
            const std::string before = line.substr(from, line.find('"', from) - from);
            if (!declares || !before.ends_with(" = ")) add(Lower(*word), before.ends_with("+ "));
            else constants.emplace_back(before.substr(before.rfind(' ', before.size() - 4) + 1), *word);
        }
        if (place.starts_with("src/app/texts/localization_keys.cpp")) builders += line;
        for (size_t at = 0; (at = line.find("::", at)) != line.npos;) {
            const size_t from = at += 2;
            while (at < line.size() && IsLetter(line[at])) ++at;
            names.insert(line.substr(from, at - from));
        }
    };
    // the last: what offers may say
    for (auto folder : {"src", "content", "tests/pages"}) ForEachLine(folder, look);
    for (auto& [declared, key] : constants) {
        const std::string name = declared.substr(0, declared.find(' '));
        if (names.contains(name) || builders.find(name) != builders.npos) add(Lower(key));
    }

    for (auto& row : Rows()) {
        const std::string key = Lower(row.key);
        auto isQuoted = [&](const std::string& part) {
            return quoted.contains(part) || quoted.contains(part.substr(0, part.find_last_not_of("0123456789") + 1));
        };
        auto isAsked = [&] {
            if (isQuoted(key)) return true;
            for (size_t i = 1; i < key.size(); ++i)
                if (beginnings.contains(key.substr(0, i)) || (ends.contains(key.substr(i)) && isQuoted(key.substr(0, i)))) return true;
            return false;
        };
        if (!isAsked()) ADD_FAILURE() << row.place << ": nobody asks for \"" << row.key << "\". Show it, or take the row out.";
    }
}
