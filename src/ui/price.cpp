/*
 * Turns goods or items into an icon, an amount and a verdict on whether the player can pay, then
 * writes these to widgets. The verdict is fixed when the price is made, so a new Price is needed
 * after the player's goods change.
 */
#include "ui/price.h"

#include "core/looks/sprites_lib.h"
#include "core/resource_manager.h"
#include "core/texts/number_util.h"
#include "data/tables/items.h"
#include "ui/widget_util.h"

static engine::SpriteFrame Icon(std::string_view name) {
    const auto atlas = ResourceManager::instance().LoadResource<engine::Atlas>("TextureAtlas/UI/Icon");
    // A missing atlas or name gives an empty frame, which OfItem tests to try its next source.
    const engine::SpriteFrame* const frame = atlas ? atlas->Find(name) : nullptr;
    return frame ? *frame : engine::SpriteFrame();
}

// Guilds pay in silver, as players do.
static std::string_view IconOf(EnumData::GoodsType goods) {
    using enum EnumData::GoodsType;
    // Only the picture is swapped: the constructor still checks the guild's money when it asks
    // whether the amount can be paid.
    return Util::GetGoodsSpriteNameOfIconAtlas(goods == GuildMoney ? Silver : goods);
}

Price::Price(std::string_view iconName, int amount, bool canPay)
    : icon(Icon(iconName)), amount(amount), canPay(canPay) {}

Price::Price(EnumData::GoodsType goodsType, int amount)
    : Price(IconOf(goodsType), amount, Util::CanUseGoods(goodsType, amount)) {}

// Looks for a picture in three places, in order: the icon atlas, the item's own icon, then its
// plain texture.
Price Price::OfItem(int itemId, int amount) {
    const int owned = Util::GetItemCount(itemId);
    Price price(Util::GetItemSpriteNameOfIconAtlas(itemId), amount, owned >= amount);
    price.owned = owned;
    if (!price.icon) price.icon = SpritesLib::GetItemIcon(itemId);
    if (price.icon) return price;
    price.icon.texture = SpritesLib::GetItemTexture(Rows<Item>()[itemId]);
    // A plain texture has no frame of its own, so the part is set to cover the whole picture.
    if (const auto& picture = price.icon.texture)
        price.icon.part = {0, 0, picture->size().x, picture->size().y};
    return price;
}

Price Price::Lacking(EnumData::GoodsType goodsType, int amount) { return {IconOf(goodsType), amount, false}; }
Price Price::Earned(EnumData::GoodsType goodsType, int amount) { return {IconOf(goodsType), amount, true}; }

void Price::ShowAmount(engine::Object* label) const { Util::SetAmount(label, amount, canPay); }

void Price::Show(engine::Object* object, std::string_view labelPath) const {
    if (!object) return;
    Util::SetUISprite(object, icon);
    ShowAmount(object->Find(labelPath));
}

void Price::ShowWithOwned(engine::Object* object, std::string_view labelPath) const {
    Show(object, labelPath);
    // Replaces the bare amount that Show has just written. Only OfItem fills in the owned count,
    // so prices in goods keep the bare amount.
    if (object && owned)
        Util::SetUILabel(object->Find(labelPath),
                         {"{0} / {1}", Util::Commify(*owned), Util::Commify(amount)});
}

namespace Util {

void SetAmount(engine::Object* label, std::int64_t amount, bool canPay) {
    SetUILabel(label, canPay ? payable : lacking, Commify(amount));
}
void SetGoodsText(engine::Object* label, EnumData::GoodsType goodsType, int value) {
    SetAmount(label, value, CanUseGoods(goodsType, value));
}
void SetItemIconsText(engine::Object* label, int itemID, int value) {
    SetAmount(label, value, GetItemCount(itemID) >= value);
}

}  // namespace Util
