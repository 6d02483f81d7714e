// Forwards to where texts live now.
#pragma once

#include "engine/text.h"
