/*
 * Sorts guild members by several columns at once and shows them in a grid of reused rows. A tap on
 * a column changes its direction or type and passes it to SortBy, which puts it first in m_order;
 * Refresh then sorts the members and hands them to the grid, whose rows fill one label for each
 * column. A tap on a row goes through Choose to Select, which redraws the rows concerned and calls
 * back. The columns are collected when they are first needed, so columns() has to run before
 * m_order is used.
 */
#include "guild/guild_member_list_view.h"

#include "core/enum_field.h"
#include "engine/widgets/button.h"
#include "guild/guild_member.h"
#include "guild/guild_member_sorting.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"

COMPONENT(GuildUIMemberCategory)
COMPONENT(GuildUIMemberListObject)
COMPONENT(GuildUIRecruitMemberListItem)

using EnumData::GuildMemberSortType;

// ---- A column

void GuildUIMemberCategory::Describe(engine::ComponentClass& type) {
    // Templates use these names as they are spelled here, so a changed string has to be changed in
    // the templates too.
    type.Field("sortTypes", &GuildUIMemberCategory::sortTypes);
    type.Field("sortPiriority", &GuildUIMemberCategory::sortPiriority);
    type.Field("isAscending", &GuildUIMemberCategory::isAscending);
    type.Operation("Sort", &GuildUIMemberCategory::Sort);
    type.Operation("Rotate", &GuildUIMemberCategory::Rotate);
}

GuildMemberSortType GuildUIMemberCategory::sortType() const {
    return m_rotateIndex < sortTypes.size() ? sortTypes[m_rotateIndex] : SortType::None;
}

void GuildUIMemberCategory::ShowState(bool isFirst) const {
    // A Custom column has no name of its own in the sorting table, so it keeps the label from its
    // template.
    if (sortType() != SortType::Custom)
        Util::SetUILabel(object().Find("Label"), Util::GetGuildMemberSortingColumnName(sortType()));
    Util::SetObjectVisible(object().Find("Arrow"), isFirst);
    if (engine::Object* const arrow = object().Find("Arrow")) arrow->SetLocalRotation(isAscending ? 90 : -90);
}

void GuildUIMemberCategory::OnCreated() {
    ShowState(false);
    Util::SetObjectVisible(object().Find("Rotate"), sortTypes.size() > 1);
}

void GuildUIMemberCategory::Sort() {
    // The direction turns with each tap, even if another column was leading. A column that starts
    // with isAscending off therefore sorts upwards at the first tap. It keeps its direction when
    // it later only decides between equal members.
    isAscending = !isAscending;
    if (auto* const list = object().GetInParents<GuildUIMemberListObject>()) list->SortBy(*this);
}
void GuildUIMemberCategory::Rotate() {
    // Without sort types the remainder below would divide by 0. With three types the index goes 0,
    // 1, 2, 0.
    if (sortTypes.empty()) return;
    m_rotateIndex = (m_rotateIndex + 1) % sortTypes.size();
    if (auto* const list = object().GetInParents<GuildUIMemberListObject>()) list->SortBy(*this);
}

// ---- The table

void GuildUIMemberListObject::Describe(engine::ComponentClass& type) {
    type.Field("grid", &GuildUIMemberListObject::m_grid);
    type.Field("columns", &GuildUIMemberListObject::m_header);
    type.Field("useSelection", &GuildUIMemberListObject::useSelection);
}

const std::vector<GuildUIMemberCategory*>& GuildUIMemberListObject::columns() {
    // Runs once the header has columns, and the result is kept: columns added later aren't
    // noticed. Since the sort is stable, columns of equal priority rank from left to right.
    // Priorities 2, 0, 1 make the second column lead, then the third, then the first.
    if (m_columns.empty() && m_header) {
        m_columns = m_header->GetAllInChildren<GuildUIMemberCategory>(true);
        m_order = m_columns;
        std::ranges::stable_sort(m_order, {}, &GuildUIMemberCategory::sortPiriority);
    }
    return m_columns;
}

// Counts the Custom columns to the left. With Name, Custom, Rank, Custom the last column takes
// customColumns[1]. The current sort types count, so a column that rotates to or from Custom
// shifts those to its right. Call this only for a Custom column.
const GuildUIMemberListObject::CustomColumn* GuildUIMemberListObject::CustomOf(
    const GuildUIMemberCategory& column) {
    std::size_t place = 0;
    for (const GuildUIMemberCategory* const other : columns()) {
        if (other == &column) break;
        if (other->sortType() == GuildMemberSortType::Custom) ++place;
    }
    return place < customColumns.size() ? &customColumns[place] : nullptr;
}

int GuildUIMemberListObject::Compare(const GuildMember& a, const GuildMember& b) {
    for (const GuildUIMemberCategory* const column : m_order) {
        const CustomColumn* const custom =
            column->sortType() == GuildMemberSortType::Custom ? CustomOf(*column) : nullptr;
        // This is decided before the direction is applied, so these members stay at the end when
        // the arrow is turned.
        if (custom && custom->isLast && custom->isLast(a) != custom->isLast(b))
            return custom->isLast(a) ? 1 : -1;
        const int order = custom && custom->compare
                              ? custom->compare(a, b)
                              : Util::GetGuildMemberSortingFunc(column->sortType())(a, b);
        if (order != 0) return column->isAscending ? order : -order;
    }
    return 0;
}

void GuildUIMemberListObject::SetMembers(std::vector<Pointer> members) {
    m_members = std::move(members);
    // Sorting comes first, so that front() below is the top row of the table and not the first
    // member that was passed.
    Refresh();
    const auto isSelected = [this](const Pointer& member) {
        return m_selected && member->uid == m_selected->uid;
    };
    // The search goes by uid, since the new list may hold other objects for the same players. The
    // old selection is then cleared, because Select would take an unchanged pointer for a second
    // tap and run onReselectedItem.
    const auto kept = std::ranges::find_if(m_members, isSelected);
    m_selected = nullptr;
    if (useSelection && !m_members.empty()) Select(kept == m_members.end() ? m_members.front() : *kept);
}

void GuildUIMemberListObject::SortBy(GuildUIMemberCategory& column) {
    // Fills m_order if nothing has been shown yet; otherwise the column wouldn't be found.
    columns();
    const auto place = std::ranges::find(m_order, &column);
    if (place == m_order.end()) return;
    // Moves the column to the front and keeps the order of the others: Name, Rank, Job becomes
    // Job, Name, Rank when Job is tapped.
    std::rotate(m_order.begin(), place, place + 1);
    Refresh();
}

void GuildUIMemberListObject::Refresh() {
    for (const GuildUIMemberCategory* const column : columns()) column->ShowState(column == m_order.front());
    // Members who are equal in all columns keep their places. m_members itself is sorted, so its
    // indexes match the cells of the grid, on which UpdateRow relies.
    std::ranges::stable_sort(m_members,
                             [this](const Pointer& a, const Pointer& b) { return Compare(*a, *b) < 0; });
    std::vector<Entry> entries;
    for (const Pointer& member : m_members) entries.push_back({member, this});
    if (m_grid) m_grid->ChangeItem(std::move(entries));
}

void GuildUIMemberListObject::Select(const Pointer& member) {
    if (!useSelection) return;
    if (m_selected == member) return onReselectedItem();
    // The selection changes before the rows are redrawn, because each row compares its member with
    // m_selected to show its mark.
    const Pointer before = std::exchange(m_selected, member);
    UpdateRow(before);
    UpdateRow(member);
    onSelectedItem();
}
void GuildUIMemberListObject::UpdateRow(const Pointer& member) {
    const auto place = std::ranges::find(m_members, member);
    if (m_grid && place != m_members.end())
        m_grid->UpdateCellData(static_cast<int>(place - m_members.begin()));
}
void GuildUIMemberListObject::UpdateSelected() { UpdateRow(m_selected); }

// ---- A row

void GuildUIRecruitMemberListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Choose", &GuildUIRecruitMemberListItem::Choose);
}

void GuildUIRecruitMemberListItem::MakeLabels() {
    const engine::Object* const model = object().Find("Label");
    // Rows are reused for other members, so the labels are made only once.
    if (!m_labels.empty() || !model) return;
    float width = 0;
    for (const GuildUIMemberCategory* const column : m_entry.list->columns()) {
        const engine::Object& cell = column->object();
        const auto* const frame = cell.Get<engine::Widget>();
        engine::Object* const label = object().AddChild(model->Clone());
        label->SetActive(true);
        label->SetLocalPosition({cell.localPosition().x, 0, 0});
        if (frame) label->Get<engine::Widget>()->SetWidth(frame->width() - 16);
        // The row reaches equally far to both sides of its centre, so it needs twice the distance
        // of the farthest edge. A column at -300 with width 220 ends at 410 and asks for 820.
        if (frame) width = std::max(width, 2 * (std::abs(cell.localPosition().x) + frame->width() / 2));
        // One label is added for each column, even one without a frame, so m_labels[i] belongs to
        // columns[i].
        m_labels.emplace_back(label);
    }
    if (auto* const frame = object().Get<engine::Widget>(); frame && width > 0) frame->SetWidth(width);
}

void GuildUIRecruitMemberListItem::UpdateData(const GuildUIMemberListObject::Entry& entry) {
    m_entry = entry;
    if (!m_entry.list) return;
    MakeLabels();
    GuildUIMemberListObject& list = *m_entry.list;
    const auto& columns = list.columns();
    for (std::size_t i = 0; i < m_labels.size(); ++i) {
        auto* const label = m_labels[i]->Get<UILabelLocalized>();
        if (!label) continue;
        if (columns[i]->sortType() == GuildMemberSortType::Custom) {
            const auto* const custom = list.CustomOf(*columns[i]);
            // Set for each cell anew, since a rotated column may have shown translated text in
            // this label before.
            label->SetTransalatable(false);
            label->SetKey(custom && custom->text ? custom->text(*entry.member) : "");
        } else {
            // Throws for a sort type that has no cell text; such a column has to be Custom to show
            // anything.
            const auto cell = Util::GetGuildMemberSortingValue(*entry.member, columns[i]->sortType());
            label->SetTransalatable(cell.isTranslated);
            label->SetKey(cell.text);
        }
    }
    Util::SetObjectVisible(object().Find("Select"), list.m_selected == entry.member);
    if (auto* const button = object().Get<engine::Button>()) button->Component::SetEnabled(list.useSelection);
}

void GuildUIRecruitMemberListItem::Choose() {
    if (m_entry.list) m_entry.list->Select(m_entry.member);
}
