#include "battle/ai/ai_manager.h"

#include "battle/flow/control_flow.h"

engine::Routine nAI::AiManager::Process(std::vector<UnitData*> aiUnits) {
    NOT_BUILT("the computer's turn: its units stay where they are");
    co_await engine::NextFrame();
    co_await ControlFlow::instance().UnitActionCompleted(std::move(aiUnits),
                                                         EnumData::UnitActionChangeReason::turnComplete);
}
