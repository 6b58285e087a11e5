#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// One value of a JSON text: a view of the text, so it knows its line and loses no digit.
class JsonValue {
public:
    enum Kind : uint8_t { None, Null, False, True, Number, Text, List, Object };
    struct Place { uint32_t begin, end; uint32_t size; Kind kind; bool escaped; };       // size: places taken, with all that is inside

    JsonValue() = default;
    JsonValue(const Place* place, const char* text) : place_(place), text_(text) {}

    Kind Is() const { return place_->kind; }
    explicit operator bool() const { return Is() != None; }              // is there such a value at all?
    std::string_view Raw() const { return {text_ + place_->begin, place_->end - place_->begin}; }
    std::string_view AsText(std::string& room) const;                    // without quotes; escapes are resolved in `room`
    std::string AsText() const { std::string room; return std::string(AsText(room)); }
    int Line() const;                                                    // from 1

    // The items of a list or of an object, in their order.
    class Iterator {
    public:
        Iterator(const Place* at, const char* text, bool named) : at_(at), text_(text), named_(named) {}
        JsonValue operator*() const { return {at_, text_}; }
        Iterator& operator++() { at_ += at_->size + named_; return *this; }
        bool operator!=(const Iterator& o) const { return at_ != o.at_; }
    private:
        const Place* at_;
        const char* text_;
        bool named_;                                                     // each item follows its name
    };
    Iterator begin() const { bool named = Is() == Object; return {place_ + 1 + named, text_, named}; }
    Iterator end() const { bool named = Is() == Object; return {place_ + place_->size + named, text_, named}; }
    size_t Count() const { size_t n = 0; for (auto i = begin(); i != end(); ++i) ++n; return n; }
    JsonValue Name() const { return {place_ - 1, text_}; }               // of an object's item
    JsonValue operator[](std::string_view name) const;                   // None when this is no object or has no such item

private:
    static constexpr Place nowhere{0, 0, 1, None, false};
    const Place* place_ = &nowhere;
    const char* text_ = nullptr;
};

// Parses a text that outlives it. Comments and trailing commas are fine, since people write such files.
class JsonText {
public:
    explicit JsonText(std::string_view text);
    JsonValue Root() const { return error_.empty() ? JsonValue(places_.data(), text_.data()) : JsonValue(); }
    const std::string& Error() const { return error_; }                  // "12: a quote is missing": its line and what is wrong

private:
    struct Parser;
    std::string_view text_;
    std::vector<JsonValue::Place> places_;
    std::string error_;
};

}  // namespace engine
