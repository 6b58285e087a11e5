#pragma once
namespace game { struct BootTimer { static void Checkpoint(const char*) {} }; }
