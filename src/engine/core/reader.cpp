#include "engine/core/reader.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/math.h"

#include <algorithm>
#include <cfloat>
#include <charconv>
#include <set>

namespace engine {

void Reader::Problem(JsonValue at, const std::string& what) { Report(std::to_string(at.Line()) + ": " + what); }
void Reader::Report(const std::string& what) {
    if (!quiet) LogError((file.empty() ? "JSON" : file) + ':' + what);
    good = false;
}
JsonValue Reader::Open(const JsonText& json) {
    if (!json.Error().empty()) Report(json.Error());
    return json.Root();
}

void Reader::ReadFields(JsonValue object, void* to, const Type& type) {
    std::string room;
    size_t next = 0;                                  // members mostly come in the order of the fields
    for (JsonValue item : object) {
        std::string_view name = item.Name().AsText(room);
        const bool expected = next < type.fields.size() && type.fields[next].name == name;
        const Field* field = expected ? &type.fields[next] : type.FindField(name, file.empty());
        if (field) {
            next = size_t(field - type.fields.data()) + 1;
            Read(item, static_cast<char*>(to) + field->offset, *field->type);
        } else if (!file.empty() && name != "type" && name != "enabled") {
            Problem(item.Name(), (type.name.empty() ? "there is" : type.name + " has") + " no field \"" + std::string(name) + '"');
        }
    }
}

void Reader::Read(JsonValue value, void* to, const ValueType& type) {
    const bool null = value.Is() == JsonValue::Null;
    const char* expected = nullptr;
    std::string room;
    switch (type.kind) {
    case Kind::Bool:
        if (value.Is() == JsonValue::True || value.Is() == JsonValue::False) *static_cast<bool*>(to) = value.Is() == JsonValue::True;
        else if (value.Is() == JsonValue::Number) *static_cast<bool*>(to) = value.Raw() != "0";
        else expected = "true or false";
        break;
    case Kind::Int: case Kind::Real: case Kind::Enum: ReadNumber(value, to, type); break;
    case Kind::Text:
        if (value.Is() <= JsonValue::Text) *static_cast<std::string*>(to) = null ? std::string_view() : value.AsText(room);
        else expected = "a text";
        break;
    case Kind::Json: static_cast<Json*>(to)->Set(value); break;
    case Kind::Vector: case Kind::Color: ReadParts(value, static_cast<float*>(to), type); break;
    case Kind::Asset:
        type.clear(to);
        if (value.Is() != JsonValue::Text) expected = "a path";
        else if (auto path = value.AsText(room); !path.empty() && !type.add(to, path))
            Problem(value, "no such asset: " + std::string(path));
        break;
    case Kind::Record:
        if (value.Is() == JsonValue::Object) ReadFields(value, to, type.record());
        else if (!ReadLink(value, to, type)) expected = "an object";
        break;
    case Kind::Ref:
        if (!ReadLink(value, to, type)) expected = "a path or a template's name";
        break;
    case Kind::List:
        if (value.Is() != JsonValue::List && !null) { expected = "a list"; break; }
        type.resize(to, 0);                           // no old values may shine through
        if (!null) {
            auto* element = static_cast<char*>(type.resize(to, value.Count()));
            for (JsonValue item : value) { Read(item, element, *type.element()); element += type.size; }
        }
        break;
    case Kind::Map:
        if (value.Is() != JsonValue::Object && !null) { expected = "an object"; break; }
        type.clear(to);
        if (!null) for (std::set<std::string_view> names; JsonValue item : value) {
            const std::string_view name = item.Name().AsText(room);
            if (file.empty() || names.insert(item.Name().Raw()).second) Read(item, type.add(to, name), *type.element());
            else Problem(item.Name(), "An item with the same key (" + std::string(name) + ") has already been added.");
        }
        break;
    case Kind::Optional:
        type.clear(to);
        if (!null) Read(value, type.add(to, {}), *type.element());
        break;
    case Kind::Shared: ReadShared(value, to, type); break;
    }
    if (expected && !null) Problem(value, std::string("expected ") + expected);
}

namespace {
template<class I> void Store(void* to, int64_t n) {
    *static_cast<I*>(to) = I(std::clamp(n, int64_t(std::numeric_limits<I>::min()), int64_t(std::numeric_limits<I>::max())));
}
void StoreWhole(void* to, const ValueType& type, int64_t n) {
    switch (type.size * 2 + type.isSigned) {
    case 2: return Store<uint8_t>(to, n);
    case 3: return Store<int8_t>(to, n);
    case 4: return Store<uint16_t>(to, n);
    case 5: return Store<int16_t>(to, n);
    case 8: return Store<uint32_t>(to, n);
    case 9: return Store<int32_t>(to, n);
    default: *static_cast<int64_t*>(to) = n;          // the same bits for both
    }
}
template<class N> bool Parse(std::string_view digits, N& n) {
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), n);
    return error == std::errc() && end == digits.data() + digits.size();
}
}  // namespace

// Some senders put their numbers in quotes.
void Reader::ReadNumber(JsonValue value, void* to, const ValueType& type) {
    std::string room;
    std::string_view digits = value.AsText(room);
    int64_t whole = 0;
    double real = 0;
    if (type.kind == Kind::Enum && value.Is() == JsonValue::Text && type.names) {
        if (auto named = type.names().Value(digits, true)) return StoreWhole(to, type, *named);
    }
    if (value.Is() == JsonValue::Null) return;
    if (value.Is() == JsonValue::True || value.Is() == JsonValue::False) digits = value.Is() == JsonValue::True ? "1" : "0";
    if (type.kind != Kind::Real && Parse(digits, whole)) return StoreWhole(to, type, whole);
    if (type.size == 8 && !type.isSigned && Parse(digits, *static_cast<uint64_t*>(to))) return;
    if (value.Is() > JsonValue::Text || !Parse(digits, real))
        return Problem(value, type.kind == Kind::Enum ? "unknown name " + std::string(digits) : "expected a number");
    if (type.kind != Kind::Real) StoreWhole(to, type, ToInt<int64_t>(real));
    else if (type.size == 4) *static_cast<float*>(to) = float(std::clamp<double>(real, -FLT_MAX, FLT_MAX));
    else *static_cast<double*>(to) = real;
}

// Vectors and colours: [0.5, 1], {"x": 0.5, "y": 1}, one number for all parts; "#FFBE45" or a shared colour's name.
void Reader::ReadParts(JsonValue value, float* parts, const ValueType& type) {
    const size_t count = type.size / sizeof(float);
    const std::string_view names = type.kind == Kind::Color ? "rgba" : "xyzw";
    constexpr const ValueType& part = ValueTypeOf<float>::type;
    if (value.Is() == JsonValue::List || value.Is() == JsonValue::Object) {
        size_t i = 0;
        for (JsonValue item : value) {
            // Its length, its angles: some writers add them.
            if (value.Is() == JsonValue::Object && (i = names.find(item.Name().AsText())) >= count) continue;
            if (i >= count) return Problem(item, "one part too many");
            Read(item, parts + i++, part);
        }
    } else if (value.Is() == JsonValue::Text && type.kind == Kind::Color) {
        if (auto color = Color::Parse(value.AsText())) *reinterpret_cast<Color*>(parts) = *color;
        else Problem(value, "unknown colour " + value.AsText());
    } else if (value.Is() == JsonValue::Number && type.kind == Kind::Vector) {
        Read(value, parts, part);
        std::fill(parts + 1, parts + count, *parts);
    } else if (value.Is() != JsonValue::Null) Problem(value, type.kind == Kind::Color ? "expected a colour" : "expected a vector");
}

void Reader::ReadShared(JsonValue value, void* to, const ValueType& type) {
    type.clear(to);
    if (value.Is() == JsonValue::Null) return;
    std::string name;
    if (type.family) name = value["$type"].AsText();
    void* made = type.add(to, name);
    if (!made) made = type.add(to, name = name.substr(0, name.find(',')));           // some writers add the program's name
    if (!made) return Problem(value, "unknown $type " + name);
    Record* record = type.family ? type.family(to) : nullptr;
    std::string_view ignored;
    const Type* real = record ? FamilyType(*record, &ignored) : nullptr;
    if (real && value.Is() == JsonValue::Object) ReadFields(value, dynamic_cast<void*>(record), *real);
    else Read(value, made, *type.element());
}

}  // namespace engine
