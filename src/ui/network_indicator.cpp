#include "ui/network_indicator.h"

#include "engine/log.h"

namespace NetworkIndicator {

void On() { NOT_BUILT("the network indicator"); }
void Off() {}

}  // namespace NetworkIndicator
