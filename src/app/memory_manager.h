#pragma once
#include "foundation/collections/fixed_sized_queue.h"

namespace game {

// Notes how much memory each scene takes when the server asks for it, and writes the last notes into the log once, when memory runs low
// or something goes wrong.
class MemoryManager : public Component {
public:
    struct MemoryFootprint {
        std::string memoryFootprintName;                                 // what it was taken at, "Scene: mainMenu"
        std::vector<std::pair<std::string, int64_t>> memoryData;         // counter, bytes
        int64_t GetFootprintForStatName(std::string_view statName) const;                // -1: no such counter
        std::string ToString() const;
        std::string GetHeaders() const;
        std::string GetValues() const;
    };
    static constexpr int MAX_STORED_LINES = 50;

    int64_t TotalMaxUsedMemory = 0, TotalMaxReservedMemory = 0;          // bytes, of this run
    std::string GetMemoryDump() const;                                   // CSV

protected:
    void OnStart() override;
    void OnFocus(bool focus) override;
    void OnDestroy() override { m_isInitialized = false; }

private:
    void Initialize();
    void LogMemory(const std::string& source);
    void OnSceneLoaded(const std::string& scene) { LogMemory("Scene: " + scene); }
    void OnLowMemory();
    void WatchErrors();
    bool m_verboseLogging = false, m_outOfMemoryLogSent = false, m_isInitialized = false;
    int m_errors = 0;
    std::optional<FixedSizedQueue<MemoryFootprint>> m_footprintsQueue;      // from Initialize on
};

}  // namespace game
