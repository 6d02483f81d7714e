/*
 * Keeps the tree of script commands, finds the command to run next and creates commands by their
 * ids. The register is filled as the static ids of the command classes are initialized, and
 * CreateCmd draws on it. Next stays at a command until isCompleted is set, then goes down into its
 * children; Fail closes that way. InitStatus must reset the tree before it is run again.
 */
#include "script/event_cmd_base.h"

#include "core/enums/scripts.h"
#include "core/texts/format.h"
#include "script/event_records.h"

using EnumData::EventCellTypes;

// ---- The tree of commands

EventCmdBase& EventCmdBase::AddChild(std::unique_ptr<EventCmdBase> child) {
    child->parent = this;
    return *children.emplace_back(std::move(child));
}

EventCmdBase* EventCmdBase::Seek(int offset) const {
    if (!parent) return nullptr;
    const auto& siblings = parent->children;
    const auto self = std::ranges::find(siblings, this, &std::unique_ptr<EventCmdBase>::get);
    // One comparison covers both ends: for the first child, an offset of -1 wraps round to a huge
    // number that no list reaches.
    const auto place = static_cast<std::size_t>(self - siblings.begin() + offset);
    return place < siblings.size() ? siblings[place].get() : nullptr;
}

// ---- Progress

void EventCmdBase::InitStatus() {
    isCompleted = isFailed = isFinished = false;
    m_next = 0;
    for (const auto& child : children) child->InitStatus();
}

EventCmdBase& EventCmdBase::Next() {
    if (isFinished || isFailed || !isCompleted) return *this;
    for (; m_next < children.size(); ++m_next) {
        EventCmdBase& next = children[m_next]->Next();
        // A child that has run out returns itself with isFinished set, so the loop moves on;
        // m_next stays put while something below it is left.
        if (next.enable && !next.isFailed && !next.isCompleted && !next.isFinished) return next;
    }
    isFinished = true;
    return *this;
}

void EventCmdBase::Fail() {
    isFailed = true;
    if (!parent) return;
    parent->lastFailed = this;
    // A scene outlives a failure directly below it; only a section fails along with its command.
    if (dynamic_cast<EventScene*>(parent)) return;
    if (dynamic_cast<EventSection*>(parent)) parent->isFailed = true;
    EventCmdBase* const before = parent->Seek(-1);
    if (before && before->id() == ToInt(EventCellTypes::_01_INOUT_EVENT)) before->isFailed = true;
}

// ---- Helpers for several kinds of commands

void RecordedCmd::Do() {
    // Applied first, so a command that throws leaves no record.
    _Apply();
    BattleRecorder::Manager::RecordEventExecution(*this);
}

void EventScene::SetClosed(bool closed) {
    // Setting the same state again records nothing, which lets the record undo a change by
    // negating it.
    if (std::exchange(m_isClosed, closed) != closed)
        BattleRecorder::Manager::RecordEventSceneClose(*this, closed);
}

// ---- The register of classes

int EventCmdBase::Register(int id, Maker maker) {
    Maker& place = ms_makers.at(static_cast<std::size_t>(id));
    if (place) throw std::logic_error(Format("two commands of scripts have the id {0}", id));
    place = maker;
    return id;
}

std::unique_ptr<EventCmdBase> EventCmdBase::CreateCmd(int id) {
    if (id >= 0 && id < static_cast<int>(ms_makers.size()) && ms_makers[static_cast<std::size_t>(id)])
        return ms_makers[static_cast<std::size_t>(id)]();
    throw std::invalid_argument(Format("unregistered commnad. [{0}]", static_cast<EventCellTypes>(id)));
}
