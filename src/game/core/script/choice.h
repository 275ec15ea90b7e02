#pragma once

#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Vornholt::Game::Core {

/// One row of a table, which files choose by its `Name`. At first it is the first one.
template <class Row>
class Choice {
public:
    explicit Choice(std::span<const Row> rows) : rows_(rows), chosen_(&rows.front()) {}

    const Row* operator->() const { return chosen_; }
    const Row& operator*() const { return *chosen_; }

    std::string Name() const { return std::string(chosen_->Name); }
    void Set(std::string_view name) {
        std::string names;
        for (const Row& row : rows_) {
            if (row.Name == name) return void(chosen_ = &row);
            names.append(names.empty() ? "" : ", ").append(row.Name);
        }
        throw std::invalid_argument("\"" + std::string(name) + "\" is none of " + names);
    }

private:
    std::span<const Row> rows_;
    const Row* chosen_;
};

}  // namespace Vornholt::Game::Core
