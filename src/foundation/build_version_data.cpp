#include "foundation/build_version_data.h"

#include "foundation/string_ext.h"

#include <stdexcept>

namespace game {

DATA_ASSET(BuildVersionData)

std::shared_ptr<BuildVersionData> BuildVersionData::Data() {
    auto data = Resources::Load<BuildVersionData>("BuildVersionData");
    if (data) return data;
    LogError("No Build Version Data found in the build!");
    throw std::logic_error("BuildVersionData is missing");
}
void BuildVersionData::GenerateBuildCode() {
    auto date = DateTime::FromUnix(double(m_buildDate)).Split();
    std::string month(1, char('A' + date.month - 1));
    m_buildCode = Format("{0}{1:00}{2:00}-{3}", month, date.day, date.hour, RemoveAll(m_engineVersion, '.'));
}

}  // namespace game
