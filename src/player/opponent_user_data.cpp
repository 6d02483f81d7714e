/*
 * Gets the opponent's data from the UserDataSet.
 */
#include "player/opponent_user_data.h"

#include "player/user_data_set.h"

OpponentUserData& OpponentUserData::instance() { return UserDataSet::instance().GetOpponentUserData(); }
