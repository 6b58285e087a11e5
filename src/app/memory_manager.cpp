#include "app/memory_manager.h"

#include "engine/draw/card_memory.h"
#include "foundation/feature_manager.h"
#include "foundation/string_ext.h"

#include <fstream>
#include <malloc.h>
#include <unistd.h>

namespace game {

COMPONENT(MemoryManager)

// What this platform can tell, in bytes. Others stay away, as on a phone whose system hides them.
static std::optional<int64_t> ReadCounter(std::string_view name) {
    if (name == "System Used Memory") {
        int64_t all = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> all >> resident;
        if (resident) return resident * sysconf(_SC_PAGESIZE);
    } else if (name == "Texture Memory") {
        int64_t all = 0;
        for (auto& held : engine::gl::HeldByCard()) if (held.width) all += int64_t(held.bytes);
        if (all) return all;
    } else {
        auto heap = mallinfo2();
        if (name == "Total Used Memory") return heap.uordblks + heap.hblkhd;
        if (name == "Total Reserved Memory") return heap.arena + heap.hblkhd;
    }
    return {};
}

int64_t MemoryManager::MemoryFootprint::GetFootprintForStatName(std::string_view statName) const {
    for (auto& [name, bytes] : memoryData) if (name == statName) return bytes;
    return -1;
}
std::string MemoryManager::MemoryFootprint::ToString() const {
    std::string text = memoryFootprintName;
    for (auto& [name, bytes] : memoryData) text += "," + name + "," + std::to_string(int64_t(std::ceil(bytes * 1e-6)));
    return text;
}
std::string MemoryManager::MemoryFootprint::GetHeaders() const {
    std::string line;
    for (auto& [name, bytes] : memoryData) line += "," + name;
    return line;
}
std::string MemoryManager::MemoryFootprint::GetValues() const {
    std::string line = memoryFootprintName;
    for (auto& [name, bytes] : memoryData) line += "," + StringExt::FormatMemSize(bytes);
    return line;
}

std::string MemoryManager::GetMemoryDump() const {
    if (!m_isInitialized) return "MemoryManager not yet initialized.";
    auto footprints = m_footprintsQueue->ToArray();
    std::string csv = footprints.empty() ? "" : footprints[0].GetHeaders() + "\n";
    for (auto& footprint : footprints) csv += footprint.GetValues() + "\n";
    return csv;
}

void MemoryManager::OnStart() { FeatureManager::FeatureInitFinish.Add(this, &MemoryManager::Initialize); }
void MemoryManager::Initialize() {
    if (!FeatureManager::IsMemoryLogsEnabled || m_isInitialized) return;
    m_verboseLogging = !FeatureManager::IsStandardLogsEnabled;
    m_footprintsQueue.emplace(m_verboseLogging ? MAX_STORED_LINES : 1);
    m_errors = LoggedErrors();
    Scenes::loaded.Add(this, &MemoryManager::OnSceneLoaded);
    App::lowMemory.Add(this, &MemoryManager::OnLowMemory);
    Every(1, 1, &MemoryManager::WatchErrors, Clock::Real);
    m_isInitialized = true;
}
void MemoryManager::OnFocus(bool focus) { if (m_isInitialized) LogMemory(focus ? "Focus: True" : "Focus: False"); }

void MemoryManager::LogMemory(const std::string& source) {
    static constexpr const char* counters[] = {"Material Memory", "Texture Memory", "GC Used Memory", "GC Reserved Memory",
        "Total Reserved Memory", "Total Used Memory", "System Used Memory"};
    MemoryFootprint footprint{source, {}};
    for (size_t i = m_verboseLogging ? 0 : 4; i < std::size(counters); ++i)
        if (auto bytes = ReadCounter(counters[i])) footprint.memoryData.push_back({counters[i], *bytes});
        else footprint.memoryData.push_back({});
    m_footprintsQueue->Enqueue(footprint);

    int64_t reserved = footprint.GetFootprintForStatName("Total Reserved Memory"),
            used = footprint.GetFootprintForStatName("Total Used Memory");
    TotalMaxReservedMemory = std::max(TotalMaxReservedMemory, reserved);
    TotalMaxUsedMemory = std::max(TotalMaxUsedMemory, used);
    auto size = [](int64_t bytes) { return StringExt::FormatMemSize(bytes); };
    int64_t device = int64_t(App::MemoryBytes());
    LogWarning(source + " | Reserved [current/max] = " + size(reserved) + " / " + size(TotalMaxReservedMemory) +
               " | Used [current/max] = " + size(used) + " / " + size(TotalMaxUsedMemory) + " | Device memory: " + size(device) + " | " +
               Format("Memory left:  {0}% ", (1 - float(used) / device) * 100));
}

void MemoryManager::OnLowMemory() {
    if (!m_isInitialized || std::exchange(m_outOfMemoryLogSent, true)) return;
    LogInfo("Low device memory footprint:\n" + GetMemoryDump());
}
// Each error line: what was thrown and caught is logged as one.
void MemoryManager::WatchErrors() { if (LoggedErrors() > m_errors) OnLowMemory(); }

}  // namespace game
