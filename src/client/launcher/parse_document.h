#pragma once

#include <stdexcept>
#include <string>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/services/json.h"

namespace Vornholt::Game::Client {

/// Reads a JSON document of the start-up. A failure is logged with the text; what is thrown is short enough for the
/// launcher's status line.
template <class Document>
Document ParseDocument(const std::string& text, const Engine::Logger& log) {
    try {
        Document document;
        Engine::FromJson(text, document);
        return document;
    } catch (const std::exception& failure) {
        constexpr size_t mostLogged = 2000;
        log.Error(Engine::Format("Failed to parse {0} from content: {1}", Engine::TypeOf<Document>().Name,
                                 text.substr(0, mostLogged)),
                  failure);
        throw std::runtime_error(Engine::Format("{0} is damaged.", Engine::TypeOf<Document>().Name));
    }
}

}  // namespace Vornholt::Game::Client
