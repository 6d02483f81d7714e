// Offers that a service chooses for the moment. One placement is on show at a time; a placement that can't be
// shown soon is given up.
#include "commerce/purchase/purchase_item.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/singleton.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/network_indicator.h"

namespace {

// Keeps a queue of placements and shows the one at its front. Show queues a name and requests it
// from the platform, whose messages reach OnTold and change only the state of the entry. OnUpdate
// acts on that state: it shows the front placement when it is ready, and removes it when it is
// done or has taken too long. Names in m_kept are requested again after they were shown, so they
// are loaded ahead of the next Show. A purchase request from a placement goes through Follow,
// which opens a page, another placement, a place in the game or a purchase.
class OfferWallPlacement : public Singleton<OfferWallPlacement> {
public:
    void Preload(std::string_view name);
    void Unload(std::string_view name) { std::erase(m_kept, name); }
    void Show(std::string_view name, bool addFirst);
    // An empty queue counts as ready, since there is nothing to wait for. Otherwise only the front
    // placement is looked at, and an empty name accepts whichever it is.
    bool IsReady(std::string_view name) const {
        return m_waiting.empty() ||
               ((name.empty() || m_waiting.front().name == name) && m_waiting.front().state >= State::ready);
    }
    bool isPending = false;  // ready placements wait

    void OnCreated() override;
    void OnUpdate() override;

private:
    // The order matters: IsReady compares with >=, so showing and done must come after ready.
    enum class State { requested, ready, showing, done };
    struct Placement {
        std::string name;
        State state = State::requested;
        int frames = 0;  // how long it has kept the others waiting
    };
    static void Request(std::string_view name) { Platform::instance().Call("requestPlacement", {name}); }
    void OnTold(const std::string& name, State state);
    void OnPurchaseRequest(const std::string& told);
    bool Follow(Placement& placement, std::string_view wish);
    // The seller is cleared as its placement is ended, so that a later purchase made elsewhere
    // isn't credited to it again.
    void OnPurchased(const ZorvikIAB::Purchase&) { OnTold(std::exchange(m_seller, {}), State::done); }

    std::deque<Placement> m_waiting;
    std::string m_seller;             // the placement from which the player buys something
    std::vector<std::string> m_kept;  // placements to preload, also again after they were shown
    DateTime m_keptUntil;
};
COMPONENT(OfferWallPlacement)

void OfferWallPlacement::OnCreated() {
    // The handlers remain in the platform's listeners, so they hold a Ref and test it before each
    // call.
    const engine::Ref offers = this;
    const std::pair<const char*, State> messages[] = {{"OnPlacementReady", State::ready},
                                                      {"OnPlacementFailed", State::done},
                                                      {"OnPlacementDismissed", State::done}};
    for (const auto& [message, state] : messages)
        Platform::instance().listeners[message] = [offers, state](const std::string& name) {
            if (offers) offers->OnTold(name, state);
        };
    Platform::instance().listeners["OnPlacementPurchase"] = [offers](const std::string& told) {
        if (offers) offers->OnPurchaseRequest(told);
    };
}

// Placements that were preloaded on an earlier day are requested anew.
void OfferWallPlacement::Preload(std::string_view name) {
    if (!PluginManager::IsAvailableOfferwall()) return;
    const bool isFresh = ServerTime::Now() < m_keptUntil;
    if (isFresh && std::ranges::count(m_kept, name) > 0) return;
    if (std::ranges::count(m_kept, name) == 0) m_kept.emplace_back(name);
    // The names count as fresh until the next midnight of the server: after a preload at 15:00 on
    // the 3rd, the same name isn't requested again before the 4th.
    m_keptUntil = ServerTime::Now().date() + TimeSpan::FromDays(1);
    Request(name);
}

void OfferWallPlacement::Show(std::string_view name, bool addFirst) {
    // A name that is already waiting keeps its place, even when addFirst is set.
    if (!PluginManager::IsAvailableOfferwall() || std::ranges::count(m_waiting, name, &Placement::name) > 0)
        return;
    // With addFirst the new placement goes before one that is showing, which returns to the front
    // once the new one has been removed.
    m_waiting.insert(addFirst ? m_waiting.begin() : m_waiting.end(), Placement{std::string(name)});
    Request(name);
}

void OfferWallPlacement::OnTold(const std::string& name, State state) {
    const auto placement = std::ranges::find(m_waiting, name, &Placement::name);
    // Names that aren't waiting are ignored, as happens when a placement was merely preloaded.
    // Show requests it anew and so gets a message of its own.
    if (placement != m_waiting.end()) placement->state = state;
}

void OfferWallPlacement::OnUpdate() {
    if (m_waiting.empty()) return;
    constexpr int patience = 300;
    Placement& first = m_waiting.front();
    // Frames are counted only at the front and not while showing, so a player may look at an offer
    // for any length of time. A ready placement held back by isPending or an indicator goes on
    // counting, and is given up at the 301st update.
    const bool isGivenUp = first.state != State::showing && ++first.frames > patience;
    if (isGivenUp || first.state == State::done) {
        // The name is copied because pop_front destroys the placement to which first refers.
        const std::string name = first.name;
        m_waiting.pop_front();
        // A kept placement that ran out of patience is no longer preloaded; one that is done is
        // requested at once for its next showing.
        if (std::ranges::count(m_kept, name) > 0) isGivenUp ? Unload(name) : Request(name);
    } else if (first.state == State::ready && !isPending && !ZorvikLoadIndicator::instance().isLoading() &&
               !NetworkIndicator::activated()) {
        first.state = State::showing;
        Platform::instance().Call("showPlacement", {first.name});
    }
}

// The message holds the placement's name, a line end, and where the player wants to go from there.
void OfferWallPlacement::OnPurchaseRequest(const std::string& told) {
    const std::size_t end = told.find('\n');
    const std::string name = told.substr(0, end);
    const auto placement = std::ranges::find(m_waiting, name, &Placement::name);
    if (placement == m_waiting.end() || end == told.npos) return;
    // False means that the wish led nowhere, and the placement is ended here. After true it stays
    // as it is until the platform reports its dismissal or a purchase succeeds.
    if (!Follow(*placement, std::string_view(told).substr(end + 1))) OnTold(name, State::done);
}

bool OfferWallPlacement::Follow(Placement& placement, std::string_view wish) {
    // Only the comparison of the prefix ignores case. Addresses and product ids are taken from
    // wish itself, where case may matter.
    const std::string kind = text::ToLower(wish);
    // For "gamelink#12#5", number(1) is 12 and number(2) is 5. A part that is absent or isn't a
    // number gives nullopt, which the branches below answer with false.
    const auto number = [parts = text::Split(wish, '#')](std::size_t index) {
        return index < parts.size() ? text::Parse<int>(parts[index]) : std::nullopt;
    };
    if (kind.starts_with("http")) {
        PluginManager::ShowWebView("title", wish);
        return true;
    }
    if (kind.starts_with("placement")) {
        const auto parts = text::Split(wish, '-');
        if (parts.size() >= 2) Show(parts[1], true);
        return parts.size() >= 2;
    }
    if (kind.starts_with("gamelink")) {
        if (!number(1) || !number(2)) return false;
        CommonMissionShortCut::ShortCut(EnumData::ShortCutType{*number(1)}, *number(2),
                                        {.closeAllPanelPopup = true});
        return true;
    }
    // Without a known prefix the whole wish is the product id; "unified#7" instead makes an id
    // that ends in ".7".
    std::string productId(wish);
    if (kind.starts_with("unified")) {
        if (!number(1)) return false;
        productId = "com.vornel.zorvik." + std::to_string(*number(1));
    }
    const auto* const details = ZorvikIABManager::instance().GetSkuDetails(productId);
    if (!details) return false;
    // This has to be set before the purchase starts, because OnPurchased learns only from here
    // which placement to end.
    m_seller = placement.name;
    auto& purchaseSucceed = ZorvikIABManager::instance().purchaseSucceed;
    // Several purchases may start from placements in one session; removing the handler first keeps
    // it registered once.
    purchaseSucceed.Remove({this, &OfferWallPlacement::OnPurchased});
    purchaseSucceed.Add({this, &OfferWallPlacement::OnPurchased});
    PurchaseItem(Localization::Get(details->title), details->price, productId);
    return true;
}

void Tag(const char* method, std::string_view tag) { Platform::instance().Call(method, {tag}); }

}  // namespace

namespace PluginManager {

void ShowPlacementContent(std::string_view name, bool addFirst) {
    OfferWallPlacement::instance().Show(name, addFirst);
}
void PreloadPlacementContents(std::string_view name) { OfferWallPlacement::instance().Preload(name); }
void UnloadPlacmentContents(std::string_view name) { OfferWallPlacement::instance().Unload(name); }
bool CheckContentReady(std::string_view name) { return OfferWallPlacement::instance().IsReady(name); }
void SetPlacementPending(bool value) { OfferWallPlacement::instance().isPending = value; }

void CommunitySyncGameUserId(std::string_view brxCode) { Tag("syncGameUserId", brxCode); }
void SetUserID(std::string_view userId) { Tag("setUserId", userId); }
void SetUserLevel(int level) { Platform::instance().Call("setUserLevel", {level}); }
void SetUserTags(std::string_view tag) { AddUserTag(tag); }
void AddUserTag(std::string_view tag) { Tag("addUserTag", tag); }
void RemoveUserTag(std::string_view tag) { Tag("removeUserTag", tag); }

void SetPurchasedUserTag(std::string_view productId) {
    const std::string id(productId);
    // Products of a chain are offered one after the other. In a chain a, b, c, buying a removes
    // a_ready and adds a_purchased and b_ready; buying c adds no further ready tag. A product
    // outside any chain only gets its purchased tag.
    const std::vector<std::string>* const chain = ZorvikIABManager::instance().FindChain(productId);
    if (chain) RemoveUserTag(id + "_ready");
    AddUserTag(id + "_purchased");
    if (!chain) return;
    const auto next = std::ranges::find(*chain, id) + 1;
    if (next != chain->end()) AddUserTag(*next + "_ready");
}
void SetCountryTag(EnumData::CountryCode country) {
    // Tags add up, so those of all countries are removed first, and a player whose country changes
    // ends up with just one. A new country has to be added to this list too.
    for (const char* const other : {"TWN", "CHN", "JPN", "KOR", "GLB"}) RemoveUserTag(other);
    AddUserTag(EnumName(country));
}
void SetLinkedAccountTag(bool isLinked) {
    // The opposite tag is removed first, so that the two never stand side by side.
    RemoveUserTag(isLinked ? "account.unlinked" : "account.linked");
    AddUserTag(isLinked ? "account.linked" : "account.unlinked");
}

}  // namespace PluginManager
