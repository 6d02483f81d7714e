// Names of nations by their players' records, as arguments of a LocalizedText. A nation that has no name yet
// goes by its lord's. They stand apart from player/nation_name.h, whose function NationName has the name of a
// namespace that the nation's screen uses.
#pragma once

#include <string>

class UserInfo;

std::string NationNameOf(const UserInfo& player);
std::string OwnNationName();
