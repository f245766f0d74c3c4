#pragma once

namespace Protocol {
class response1741;
}

namespace sandbox {

class Change;

/// The shop as the player's client has to know it: without offers whose time is over.
Protocol::response1741 ShopOf(const Change& change);
/// Tells it to his client, if he is here. What he buys from then on is what it tells.
void TellShop(Change& change);
/// Whether it can still be bought, and once more.
bool IsOnSale(const Change& change, int offer);

}  // namespace sandbox
