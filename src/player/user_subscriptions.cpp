/*
 * Answers every question about remaining subscription time through NOT_BUILT, whatever the kind.
 */
#include "player/user_subscriptions.h"

#include "engine/log.h"

TimeSpan UserSubScriptions::RemainTime(int) { return NOT_BUILT("the player's subscriptions"); }
