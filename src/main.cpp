#include "engine/platform/app.h"

int main(int argc, char** argv) { return engine::App::Run(argc, argv); }
