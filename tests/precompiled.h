// Headers that most tests need, compiled once.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/precompiled.h"
#include "support/test_application.h"
