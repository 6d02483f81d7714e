/*
 * Opens the "Instance" scene and sets the "Limit" tag, which follows the player's limited
 * instances only when CheckLimitTag runs: once on creation, then whenever a caller asks.
 */
#include "ui/widgets/buttons/instance_button.h"

#include "core/zorvik_load_indicator.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"

COMPONENT(InstanceButton)

void InstanceButton::Describe(engine::ComponentClass& type) {
    type.Operation("ShowInstancePanel", &InstanceButton::ShowInstancePanel);
}
void InstanceButton::CheckLimitTag() {
    Util::SetObjectVisible(object().Find("Limit"), !Mine().instances->GetLimitedUserInstances(true).empty());
}
void InstanceButton::ShowInstancePanel() { ZorvikLoadIndicator::instance().LoadScene("Instance", false); }
