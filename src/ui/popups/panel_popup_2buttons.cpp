/*
 * Switches parts of one stock template on and off and fills them, so that the same popup can ask
 * for a yes, a purchase, a ticket, a quantity, a name or extra turns. Callers first set the
 * content and buttons and add handlers, then show the popup. A click ends in Press of the base
 * class, which raises the event and closes the popup unless a handler objects. The slider, the
 * turn options and the countdown keep updating the labels while the popup is open.
 */
#include "ui/popups/panel_popup_2buttons.h"

#include "core/central_timer.h"
#include "core/texts/number_util.h"
#include "core/texts/text_util.h"
#include "core/texts/time_texts.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_input.h"
#include "net/server_time.h"
#include "ui/click_handler.h"
#include "ui/guild_mark.h"
#include "ui/widget_util.h"

using EnumData::GoodsType;

COMPONENT(PanelPopup2Buttons)

void PanelPopup2Buttons::Describe(engine::ComponentClass& type) {
    PanelPopupBase::Describe(type);
    type.Operation("ClickYes", &PanelPopup2Buttons::ClickYes);
    type.Operation("ClickPurchase", &PanelPopup2Buttons::ClickPurchase);
    type.Operation("ClickCancel", &PanelPopup2Buttons::ClickCancel);
    type.Operation("ClickConfirm", &PanelPopup2Buttons::ClickConfirm);
    type.Operation("OnInputChange", &PanelPopup2Buttons::OnInputChange);
    type.Operation("OnInputSubmit", &PanelPopup2Buttons::OnInputSubmit);
    type.Operation("OnAddTurnSelected", &PanelPopup2Buttons::OnAddTurnSelected);
}

// ---- Buttons

engine::Object* PanelPopup2Buttons::Offer(std::string_view row, std::string_view button,
                                          std::string_view other, LocalizedText text) {
    // Children of the row that aren't named here are hidden, so of the yes, purchase and ticket
    // buttons the last one offered replaces the others. An empty second name simply matches no
    // button.
    ShowButtons(row, {button, other});
    engine::Object* const offered = Part(std::string(row) + "/" + std::string(button));
    if (offered && !text.IsEmpty()) Util::SetUILabel(offered->Find("Label"), std::move(text));
    return offered;
}

void PanelPopup2Buttons::SetPurchase(LocalizedText text, const Price& price) {
    Offer("2btn", "btn_purchase", "btn_cancel", std::move(text));
    UpdatePurchase(price);
}

// Changes the price alone, not which buttons are visible, so it can run on every move of a slider.
// SetPurchase must have shown the button before.
void PanelPopup2Buttons::UpdatePurchase(const Price& price) {
    price.Show(Part("2btn/btn_purchase/Icon_gold"));
}

void PanelPopup2Buttons::SetEnablePurchaseBtn(bool enable) {
    Util::SetButtonEnable(Part("2btn/btn_purchase"), enable);
}

void PanelPopup2Buttons::SetTicketBtn(int count) {
    Offer("2btn", "btn_Ticket", "btn_cancel", {});
    Util::SetUILabel(Part("2btn/btn_Ticket/Icon_Ticket/Label"), Util::Commify(count));
}

void PanelPopup2Buttons::SetCancel(LocalizedText text) {
    // Shows the row without touching its other buttons, so this works before or after SetPurchase:
    // Offer keeps the cancel button visible too.
    ShowRow("2btn");
    Util::SetObjectVisible(Part("2btn/btn_cancel"), true);
    if (!text.IsEmpty()) Util::SetUILabel(Part("2btn/btn_cancel/Label"), std::move(text));
}

// ---- Tickets, guilds, quantities and times

void PanelPopup2Buttons::SetTicket(int count) {
    // An empty name hides all the centre texts, which leaves their place to the tickets.
    ShowText({});
    Util::SetObjectVisible(Part("Ticket"), true);
    Util::SetUILabel(Part("Ticket/Count"), {"x{0}", count});
}

void PanelPopup2Buttons::SetGuild(const std::string& guildName, std::shared_ptr<engine::Texture> mark,
                                  int guildWarRank) {
    Util::SetObjectVisible(Part("GuildCreate"), true);
    Util::SetUILabel(Part("GuildCreate/GuildName"), {"{0}", text::AsWritten(guildName)});
    engine::Object* const picture = Part("GuildCreate/inst_GuildMarkSmall/GuildMarkSmall/Texture");
    Util::SetUITexture(picture, std::move(mark));
    if (picture)
        Util::SetUISprite(picture->Find("Frame"), Util::GetGuildWarkFrameSpriteName(guildWarRank, false));
}

void PanelPopup2Buttons::SetSlider(QuantitySlider::Range range, int each, int limit, LocalizedText text) {
    SetLabel1(std::move(text));
    ShowSlider(range, {this, [=, this](int quantity) {
                           // The product is taken in 64 bits, since a large quantity at a high
                           // price can exceed an int. At 300 each with a limit of 1000, 3 pieces
                           // cost 900 and are within it; 4 cost 1200 and are not. The limit is the
                           // one given at the call and doesn't follow later changes of what the
                           // player owns.
                           const std::int64_t cost = std::int64_t{quantity} * each;
                           Util::SetAmount(Part("2btn/btn_purchase/Icon_gold/Label"), cost, cost <= limit);
                           OnSlider.Raise(quantity);
                       }});
}

void PanelPopup2Buttons::SetSlider(QuantitySlider::Range range, GoodsType goodsType,
                                   engine::Callback<int(int)> costOf, LocalizedText text) {
    SetLabel1(std::move(text));
    ShowSlider(range, {this, [=, this](int quantity) {
                           // The price is asked for again at each change, so it need not grow in
                           // proportion to the quantity. It is shown before OnSlider is raised, so
                           // a handler can still replace it.
                           UpdatePurchase({goodsType, costOf(quantity)});
                           OnSlider.Raise(quantity);
                       }});
}

void PanelPopup2Buttons::SetRemainedTime(DateTime expireTime, LocalizedText body,
                                         std::string_view timeTextFormat) {
    // Both values are kept as members because each tick needs them again; the format is copied, as
    // the caller's text may not last. They must be set before the first display, which is done at
    // once so that the line isn't empty until the first tick.
    m_expireTime = expireTime;
    m_remainTimeTextFormat = timeTextFormat;
    SetLabel1(std::move(body));
    ShowRemainedTime();
    CentralTimer::instance().AddTimer(1, {this, &PanelPopup2Buttons::OnTick});
}

void PanelPopup2Buttons::ShowRemainedTime() {
    // Each tick selects this centre again, so a popup with a countdown can't keep another centre
    // next to it.
    Util::SetUILabel(ShowCenter("Center_1/Text_1line"),
                     {m_remainTimeTextFormat, Util::GetRemainingTime(m_expireTime - ServerTime::Now(), 2)});
}

void PanelPopup2Buttons::OnTick() {
    ShowRemainedTime();
    // Closes without Press: running out of time raises no event and records no answer. The exact
    // moment of expiry already counts as over.
    if (m_expireTime <= ServerTime::Now()) ClosePanel();
}

// ---- A name to type

void PanelPopup2Buttons::SetNationName(std::string_view nationName) {
    ShowCenter("NationName");
    engine::Object* const field = Part("NationName/TextBox/text");
    if (!field) return;
    if (auto* const input = field->Get<engine::TextInput>()) input->SetValue(nationName);
    Util::MakeRoomForKeyboard(object(), *field);
}

// Letters beyond Latin count twice against the field's limit.
void PanelPopup2Buttons::OnInputChange() {
    engine::TextInput* const input = engine::TextInput::current();
    const std::string value = input->characterLimit > 0
                                  ? Util::TruncateWithByteCount(input->value(), input->characterLimit)
                                  : input->value();
    // A text that is too long is replaced and not reported, so handlers of OnNationNameChange see
    // just names that fit. With a limit of 6, four Hangul letters count as 8 and are cut to three.
    // The second call must find nothing left to cut, or the two would call each other forever. A
    // limit of 0 or less leaves the text as typed.
    if (value != input->value()) return input->SetValue(value);  // the field then calls this function again
    OnNationNameChange.Raise(value);
}

void PanelPopup2Buttons::OnInputSubmit() {
    // The name is raised before the button is pressed, so that the button's handler can already
    // use it.
    OnNationNameSubmit.Raise(engine::TextInput::current()->value());
    // Enter presses the main button that the player sees.
    const auto isShown = [this](std::string_view button) {
        // ShowRow hides a whole row and leaves the flags of its buttons alone, hence IsActive and
        // not IsActiveSelf.
        const engine::Object* const object = Part(button);
        return object && object->IsActive();
    };
    // OnYes is what remains, which covers the yes button of either row and the ticket button.
    Press(isShown("1btn/btn") ? OnConfirm : isShown("2btn/btn_purchase") ? OnPurchase : OnYes);
}

// ---- More turns

static constexpr std::string_view turnOptions[] = {"turn_plus_01", "turn_plus_02", "turn_plus_03",
                                                   "turn_plus_04"};

void PanelPopup2Buttons::SetTurn(int cost1, int cost2, int cost3, int cost5) {
    ShowText({});
    engine::Object* const turns = ShowCenter("Center_turn_plus");
    // The order must match turnOptions and the counts in SelectTurn, since one index serves all
    // three. The costs are stored because each later selection reads them.
    m_turnCosts = {cost1, cost2, cost3, cost5};
    for (std::size_t i = 0; turns && i < m_turnCosts.size(); ++i)
        Util::SetGoodsText(turns->Find(std::string(turnOptions[i]) + "/gold/Label"), GoodsType::Gold,
                           m_turnCosts[i]);
    // Chooses one turn at first, which raises OnAddTurnChangeSelection right here; a handler must
    // be added before SetTurn to hear of it.
    SelectTurn(0);
}

void PanelPopup2Buttons::OnAddTurnSelected() {
    // The pressed button is known by its name, and its place in the list is the option.
    // "turn_plus_04" is at index 3 and so stands for 5 turns, not 4. Other names are ignored.
    const auto option = std::ranges::find(turnOptions, engine::Button::current()->object().name());
    if (option != std::end(turnOptions)) SelectTurn(static_cast<std::size_t>(option - turnOptions));
}

void PanelPopup2Buttons::SelectTurn(std::size_t chosen) {
    const engine::Object* const turns = Part("Center_turn_plus");
    for (std::size_t i = 0; turns && i < std::size(turnOptions); ++i)
        Util::SetObjectVisible(turns->Find(std::string(turnOptions[i]) + "/pattern"), i == chosen);
    // The empty text keeps the button's wording while its price changes. Each selection also
    // brings back the purchase and cancel buttons, in place of any other button offered since.
    SetPurchase({}, {GoodsType::Gold, m_turnCosts[chosen]});
    constexpr int turnCounts[] = {1, 2, 3, 5};
    OnAddTurnChangeSelection.Raise(turnCounts[chosen]);
}
