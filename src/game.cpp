// Lets the game be linked before its first class is there.
namespace game {}
