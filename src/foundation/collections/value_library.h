/*
 * Keeps one table of named values per type and hands each out as a ValueRepository. A repository
 * is a light view: the library, its table, and the accessor that made it. Looking in dict does not
 * reach the base library; whoever searches has to step there through BaseLibrary and
 * getRepository.
 */
#pragma once
#include "foundation/collections/serializable_dictionary.h"

namespace game {

class ValueLibrary;

// The values of one kind of a library; `getRepository` leads to the same kind of its base library.
template<class T> struct ValueRepository {
    // Both references point into the library, which must outlive the repository.
    const ValueLibrary& library;
    const SerializableDictionary<std::string, T>& dict;
    // Called on another library, as (base.*getRepository)(), it gives the table of the same type
    // there.
    ValueRepository (ValueLibrary::*getRepository)() const;
};

// Authored numbers, texts, colours and curves by name, on top of those of another library.
class ValueLibrary : public DataAsset {
public:
    // Null when no base is set, so test it before stepping on.
    const std::shared_ptr<ValueLibrary>& BaseLibrary() const { return m_baseLibrary; }
    ValueRepository<bool> Bools() const { return {*this, m_bools, &ValueLibrary::Bools}; }
    ValueRepository<int> Ints() const { return {*this, m_ints, &ValueLibrary::Ints}; }
    ValueRepository<float> Floats() const { return {*this, m_floats, &ValueLibrary::Floats}; }
    ValueRepository<std::string> Strings() const { return {*this, m_strings, &ValueLibrary::Strings}; }
    ValueRepository<Vec2> Vectors2() const { return {*this, m_vectors2, &ValueLibrary::Vectors2}; }
    ValueRepository<Vec3> Vectors3() const { return {*this, m_vectors3, &ValueLibrary::Vectors3}; }
    ValueRepository<Color> Colors() const { return {*this, m_colors, &ValueLibrary::Colors}; }
    ValueRepository<Curve> Curves() const { return {*this, m_curves, &ValueLibrary::Curves}; }

private:
    std::shared_ptr<ValueLibrary> m_baseLibrary;
    SerializableDictionary<std::string, bool> m_bools;
    SerializableDictionary<std::string, int> m_ints;
    SerializableDictionary<std::string, float> m_floats;
    SerializableDictionary<std::string, std::string> m_strings;
    SerializableDictionary<std::string, Vec2> m_vectors2;
    SerializableDictionary<std::string, Vec3> m_vectors3;
    SerializableDictionary<std::string, Color> m_colors;
    SerializableDictionary<std::string, Curve> m_curves;
    FIELDS(m_baseLibrary, m_bools, m_ints, m_floats, m_strings, m_vectors2, m_vectors3, m_colors, m_curves)
};

}  // namespace game
