#include "engine/base/root.h"

// The only source that knows the folder, so that compiled files can be shared between checkouts.
std::string ProjectRoot() { return QUORVEL_ROOT; }
