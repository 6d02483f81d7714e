// The names by which templates know the classes of components, in the order of the alphabet.
#pragma once

#include <string_view>
#include <vector>

namespace engine {

std::vector<std::string_view> ComponentNames();

}
