#pragma once
// The shop of the device, where players pay with real money. What was bought is delivered with every start of the game
// until the game confirms that the player has got it.

#include <functional>
#include <string>
#include <vector>

#include "engine/data/describe.h"
#include "services/service.h"

namespace services {

struct Product {
    std::string id;
    std::string price;     // as the player reads it: "4.99 €"
    std::string currency;  // "EUR"
    int cents = 0;

    DESCRIBE(Product, fields(id, price, currency, cents))
};

struct Purchase {
    std::string transaction;
    Product product;

    DESCRIBE(Purchase, fields(transaction, product))
};

class Store : public Service {
public:
    static Store& Instance();

    virtual Async<std::vector<Product>> Products(std::vector<std::string> ids) = 0;  // those that it knows

    // Delivers first what nobody has confirmed yet, then each new purchase.
    virtual Subscription OnPurchase(std::function<void(Purchase purchase)> call) = 0;
    virtual Async<void> Buy(std::string product) = 0;  // ends when the player has paid; then it is delivered
    virtual Async<void> Confirm(std::string transaction) = 0;
};

}  // namespace services
