#pragma once
#include "engine/engine.h"

// Many functions asked for in one call, when the game starts.
namespace game {

struct HandlerRequest { std::string Name; Json Parameters; FIELDS(Name, Parameters) };
struct RequestMany { std::vector<HandlerRequest> Handlers; bool SerializeResults = true; FIELDS(Handlers, SerializeResults) };
struct HandlerResult { std::string Name; std::optional<std::string> Result; FIELDS(Name, Result) };      // JSON; none: it refused
struct RequestManyResults { std::vector<HandlerResult> Results; FIELDS(Results) };

}  // namespace game
