#include "backend/client/server_api.h"

#include "foundation/app_utils.h"

namespace game {

std::shared_ptr<APIRequest> ServerAPI::Request(
    const char* function, const Json& parameters, Answer answer, Failure failure, Keys readOnlyKeys) const {
    return std::make_shared<APIRequest>(
        function, parameters, Reply(&m_server, std::move(answer)), std::move(failure), std::move(readOnlyKeys));
}
int ServerAPI::AppVersion() { return AppUtils::VersionToNumber(App::Version()); }

}  // namespace game
