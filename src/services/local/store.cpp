/*
 * Sells products without payment and keeps each purchase in the record tree until it is confirmed.
 * Buy writes a row under a new transaction, a watcher on the same path hands new rows to the
 * subscriber, and Confirm removes the row. The products for sale are held in memory only.
 */
#include "services/store.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/cipher.h"
#include "engine/data/formats.h"
#include "services/backend.h"
#include "services/local/local_service.h"

namespace services {
namespace {

constexpr const char* kPurchases = "store/purchases";  // by transaction, until they are confirmed

std::vector<Product> for_sale;

// There is no payment here.
class LocalStore final : public LocalService<Store> {
public:
    Async<std::vector<Product>> Products(std::vector<std::string> ids) override {
        return Later([=] {
            std::vector<Product> known;
            for (const std::string& id : ids)
                if (const Product* product = Find(id)) known.push_back(*product);
            return known;
        });
    }

    // The first news has no earlier value, so all stored purchases count as new. If the rows later
    // go from {A} to {A, B}, only B is delivered.
    Subscription OnPurchase(std::function<void(Purchase)> call) override {
        return tree::Watch(kPurchases, [call = std::move(call)](const tree::News& news) {
            if (!news.now) return;
            for (const auto& [transaction, row] : news.now->items()) {
                Purchase purchase;
                const bool is_new = !news.before || !news.before->contains(transaction);
                // Tests wanted for each row, because a callback may end the subscription while
                // rows are left.
                if (news.wanted && is_new && engine::FromRow(purchase, row, kPurchases)) call(purchase);
            }
        });
    }

    Async<void> Buy(std::string product) override {
        return Later([=, this] {
            if (InjectedFault::Of(*this).player_cancels) throw Cancelled();
            const Product* found = Find(product);
            if (!found) throw ServiceError("The store doesn't have this product: " + product);
            // The row holds a copy of the product, so the purchase outlasts a change of the list.
            const Purchase purchase{.transaction = engine::NewGuid(), .product = *found};
            tree::Set(std::string(kPurchases) + '/' + purchase.transaction, engine::ToRow(purchase));
        });
    }

    Async<void> Confirm(std::string transaction) override {
        return Now([&] { tree::Set(std::string(kPurchases) + '/' + transaction, nullptr); });
    }

private:
    // The pointer leads into for_sale and is invalid after SetProducts, so callers copy the
    // product at once.
    static const Product* Find(const std::string& id) {
        const auto found =
            std::find_if(for_sale.begin(), for_sale.end(), [&](const Product& product) { return product.id == id; });
        return found == for_sale.end() ? nullptr : &*found;
    }
};

}  // namespace

Store& Store::Instance() {
    static LocalStore store;
    return store;
}

void backend::SetProducts(std::vector<Product> products) {
    for_sale = std::move(products);
}

}  // namespace services
