#pragma once
// The store of the device. On a phone, players would pay there with real money; here purchases cost nothing. A purchase
// is delivered again with every start of the game, until the game confirms that the player has received it.

#include <functional>
#include <string>
#include <vector>

#include "engine/data/describe.h"
#include "services/service.h"

namespace services {

struct Product {
    std::string id;
    std::string price;     // the text that the player sees, such as "4.99 €"
    std::string currency;  // such as "EUR"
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

    virtual Async<std::vector<Product>> Products(std::vector<std::string> ids) = 0;  // only those that exist

    // Calls back for each purchase that hasn't been confirmed yet, then for each new one.
    virtual Subscription OnPurchase(std::function<void(Purchase purchase)> call) = 0;
    virtual Async<void> Buy(std::string product) = 0;  // completes when the product is bought; OnPurchase delivers it
    virtual Async<void> Confirm(std::string transaction) = 0;
};

}  // namespace services
