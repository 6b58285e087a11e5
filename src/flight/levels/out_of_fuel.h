#pragma once

namespace game {

class Aircraft;

// Tells who has no fuel left that he can still glide, and once he stands, that he gets no further.
class OutOfFuel {
public:
    void Watch(const Aircraft& plane, bool hasArrived);                  // each frame. There he needs none any more
    bool IsStranded() const;                           // and has read so

private:
    static void Tell(const char* key);

    bool m_glides = false;
    float m_strandedFor = 0;                           // seconds
};

}  // namespace game
