#pragma once
#include "engine/core/json_text.h"
#include "engine/core/type.h"

namespace engine {

// Fills described fields from JSON. What people author (a template, a settings file) has a file name: there every mistake is
// logged with its line. Other programs may send more than we know; only a value of the wrong shape is reported there.
class Reader {
public:
    explicit Reader(std::string file = {}) : file(std::move(file)) {}
    virtual ~Reader() = default;

    JsonValue Open(const JsonText& json);             // its root; None for a damaged text, which is logged
    void Read(JsonValue value, void* to, const ValueType& type);
    void ReadFields(JsonValue object, void* to, const Type& type);
    void Problem(JsonValue at, const std::string& what);

    const std::string file;
    bool good = true;                                 // no damage, and no value of the wrong shape
    bool quiet = false;                               // somebody else will tell what is wrong

protected:
    // What only templates know: references and bindings, both written as text. False when it is none of them.
    virtual bool ReadLink(JsonValue value, void* to, const ValueType& type) { return false; }
    virtual void Report(const std::string& what);     // "12: expected a number"

private:
    void ReadNumber(JsonValue value, void* to, const ValueType& type);
    void ReadParts(JsonValue value, float* parts, const ValueType& type);
    void ReadShared(JsonValue value, void* to, const ValueType& type);
};

}  // namespace engine
