#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace Engine {

/// An authored file that cannot be used, with all that is wrong in it: "GameData/Tanks/Mole.xml:12: …"
struct AssetError : std::runtime_error {
    std::vector<std::string> Mistakes;

    explicit AssetError(std::vector<std::string> mistakes) : std::runtime_error(Joined(mistakes)), Mistakes(mistakes) {}

private:
    static std::string Joined(const std::vector<std::string>& lines) {
        std::string text;
        for (const std::string& line : lines) text.append(text.empty() ? "" : "\n").append(line);
        return text;
    }
};

}  // namespace Engine
