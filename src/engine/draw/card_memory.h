#pragma once
#include <string>
#include <vector>

// What the graphics card holds, for those who want it to hold less. Drivers before OpenGL 4.5 don't tell: then nothing is listed.
namespace engine::gl {

struct Held {
    std::string name;                                 // of the file, if it came from one
    int width = 0, height = 0, layers = 1, samples = 1, levels = 1, parts = 0;           // parts: a pixel's bits
    size_t bytes = 0;
};
std::vector<Held> HeldByCard();                       // the largest first; all meshes are one
double CardMegabytes();                               // all of it
std::string CardMemory(size_t most = 30);             // the same as a table, with the sum
void Name(unsigned texture, const std::string& name);

}  // namespace engine::gl
