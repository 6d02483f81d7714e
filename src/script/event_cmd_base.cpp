#include "script/event_cmd_base.h"

#include "core/enums/scripts.h"
#include "core/format.h"
#include "script/event_records.h"

using EnumData::EventCellTypes;

// ---- The tree

EventCmdBase& EventCmdBase::AddChild(std::unique_ptr<EventCmdBase> child) {
    child->parent = this;
    return *children.emplace_back(std::move(child));
}

EventCmdBase* EventCmdBase::Seek(int offset) const {
    if (!parent) return nullptr;
    const auto& siblings = parent->children;
    const auto self = std::ranges::find(siblings, this, &std::unique_ptr<EventCmdBase>::get);
    const auto place = static_cast<std::size_t>(self - siblings.begin() + offset);
    return place < siblings.size() ? siblings[place].get() : nullptr;
}

// ---- The walk

void EventCmdBase::InitStatus() {
    isCompleted = isFailed = isFinished = false;
    m_next = 0;
    for (const auto& child : children) child->InitStatus();
}

EventCmdBase& EventCmdBase::Next() {
    if (isFinished || isFailed || !isCompleted) return *this;
    for (; m_next < children.size(); ++m_next) {
        EventCmdBase& next = children[m_next]->Next();
        if (next.enable && !next.isFailed && !next.isCompleted && !next.isFinished) return next;
    }
    isFinished = true;
    return *this;
}

void EventCmdBase::Fail() {
    isFailed = true;
    if (!parent) return;
    parent->lastFailed = this;
    if (dynamic_cast<EventScene*>(parent)) return;
    if (dynamic_cast<EventSection*>(parent)) parent->isFailed = true;
    EventCmdBase* const before = parent->Seek(-1);
    if (before && before->id() == ToInt(EventCellTypes::_01_INOUT_EVENT)) before->isFailed = true;
}

// ---- What several kinds of commands do

void RecordedCmd::Do() {
    _Apply();
    BattleRecorder::Manager::RecordEventExecution(*this);
}

void EventScene::SetClosed(bool closed) {
    if (std::exchange(m_isClosed, closed) != closed)
        BattleRecorder::Manager::RecordEventSceneClose(*this, closed);
}

// ---- The classes

namespace {

// Commands of modes that aren't built yet: scripts go on without them, and what they would have asked for
// doesn't hold. A row goes when its command comes.
struct LaterCmd final : EventCmdBase {
    struct Row {
        EventCellTypes type;
        void (*tell)();
    };
    explicit LaterCmd(const Row& row) : row(row) {}
    std::string ToString() const override { return EnumName(row.type); }
    void Do() override {
        row.tell();
        const bool isCondition = ToInt(row.type) / 100 == 7;
        if (isCondition) Fail();
    }
    const Row& row;
};

using enum EventCellTypes;
constexpr LaterCmd::Row laterCommands[] = {
    {_634_GUILDSIEGE_DEFENCE_SLOT_SETTING, [] { NOT_BUILT("the places of a guild's defence"); }},
    {_635_SPAWN_UNIT_SETTING, [] { NOT_BUILT("who comes to a guild's help during a siege"); }},
    {_636_GUILDSIEGE_ARRANGE_DEFENCE_SLOT, [] { NOT_BUILT("where a guild's defence stands"); }},
    {_637_GUILDSIEGE_ARRANGE_DEFENCE_UNIT, [] { NOT_BUILT("who stands in a guild's defence"); }},
    {_638_GUILDSIEGE_DEFAULT_POSITION_SET, [] { NOT_BUILT("where a guild's defence stands at first"); }},
    {_728_CHECK_BUILDING_EFFECT, [] { NOT_BUILT("which buildings of a guild still stand"); }},
};

}  // namespace

std::unique_ptr<EventCmdBase> EventCmdBase::CreateCmd(int id) {
    if (id >= 0 && id < static_cast<int>(ms_makers.size()) && ms_makers[static_cast<std::size_t>(id)])
        return ms_makers[static_cast<std::size_t>(id)]();
    const auto later =
        std::ranges::find(laterCommands, static_cast<EventCellTypes>(id), &LaterCmd::Row::type);
    if (later == std::end(laterCommands))
        throw std::invalid_argument(Format("unregistered commnad. [{0}]", static_cast<EventCellTypes>(id)));
    return std::make_unique<LaterCmd>(*later);
}
