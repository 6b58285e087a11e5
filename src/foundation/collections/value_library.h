#pragma once
#include "foundation/collections/serializable_dictionary.h"

namespace game {

class ValueLibrary;

// The values of one kind of a library; `getRepository` leads to the same kind of its base library.
template<class T> struct ValueRepository {
    const ValueLibrary& library;
    const SerializableDictionary<std::string, T>& dict;
    ValueRepository (ValueLibrary::*getRepository)() const;
};

// Authored numbers, texts, colours and curves by name, on top of those of another library.
class ValueLibrary : public DataAsset {
public:
    const std::shared_ptr<ValueLibrary>& BaseLibrary() const { return baseLibrary; }
    ValueRepository<bool> Bools() const { return {*this, bools, &ValueLibrary::Bools}; }
    ValueRepository<int> Ints() const { return {*this, ints, &ValueLibrary::Ints}; }
    ValueRepository<float> Floats() const { return {*this, floats, &ValueLibrary::Floats}; }
    ValueRepository<std::string> Strings() const { return {*this, strings, &ValueLibrary::Strings}; }
    ValueRepository<Vec2> Vectors2() const { return {*this, vectors2, &ValueLibrary::Vectors2}; }
    ValueRepository<Vec3> Vectors3() const { return {*this, vectors3, &ValueLibrary::Vectors3}; }
    ValueRepository<Color> Colors() const { return {*this, colors, &ValueLibrary::Colors}; }
    ValueRepository<Curve> Curves() const { return {*this, curves, &ValueLibrary::Curves}; }

private:
    std::shared_ptr<ValueLibrary> baseLibrary;
    SerializableDictionary<std::string, bool> bools;
    SerializableDictionary<std::string, int> ints;
    SerializableDictionary<std::string, float> floats;
    SerializableDictionary<std::string, std::string> strings;
    SerializableDictionary<std::string, Vec2> vectors2;
    SerializableDictionary<std::string, Vec3> vectors3;
    SerializableDictionary<std::string, Color> colors;
    SerializableDictionary<std::string, Curve> curves;
    FIELDS(baseLibrary, bools, ints, floats, strings, vectors2, vectors3, colors, curves)
};

}  // namespace game
