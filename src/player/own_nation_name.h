// Names of nations by their players' records, as arguments of a LocalizedText. A nation that has no name yet
// goes by its lord's.
#pragma once

#include <string>

class UserInfo;

std::string NationNameOf(const UserInfo& player);
std::string OwnNationName();
