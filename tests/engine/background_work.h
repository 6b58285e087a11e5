#pragma once

// Until all is done that runs beside the game: so no test hangs on how busy the machine is.
namespace engine::detail { void WaitForBackground(); }
