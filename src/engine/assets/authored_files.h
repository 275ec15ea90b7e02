#pragma once

#include <deque>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/assets/asset_store.h"

namespace Engine {

class Referable;
struct Names;

struct AuthoredFile : AssetStore::AuthoredText {
    pugi::xml_document Document;
};

/// An element where it is used: the same one may be included, or stand in a template, at several places.
struct Element {
    pugi::xml_node Node;
    const AuthoredFile* File = nullptr;
    Engine::Names* Names = nullptr;
    int Depth = 0;

    std::string_view Name() const { return Node.name(); }
    /// The name of a style is none of the attributes that it gives.
    bool IsOwnName(std::string_view attribute) const { return attribute == "name" && Name() == "style"; }
};

/// Ends the reading of a file that contains itself.
struct EndlessFile {};

/// What names mean within one file, with all that it includes, or within one use of a template. What is not found here
/// is looked up outside.
struct Names {
    Engine::Names* Outer = nullptr;
    std::unordered_map<std::string_view, std::string_view> Parameters;
    std::unordered_map<std::string_view, Element> Styles;
    std::unordered_map<std::string_view, Referable*> Ids;
};

inline std::string Quoted(std::string_view text) { return '"' + std::string(text) + '"'; }

/// The text level of authored files: finds the elements of a file as its author meant them, with includes opened,
/// styles looked up and parameters filled in. Mistakes are collected, so that an author sees all of them at once.
class AuthoredFiles {
public:
    explicit AuthoredFiles(AssetStore& store) : store_(store) {}

    /// The root element; none when the file is missing or not well-formed.
    Element Open(std::string_view id, const Element& user = {});
    /// The object of a template, with the attributes of `user` as its parameters.
    Element OpenTemplate(std::string_view id, const Element& user);

    std::vector<Element> Children(const Element& element);
    /// What `style="…"` adds, the first one first.
    std::vector<Element> Styles(const Element& element);
    std::string_view Attribute(const Element& element, const char* name);
    /// Fills in parameters.
    std::string_view Expand(const Element& element, std::string_view text);
    /// The text between the tags.
    std::string_view Content(const Element& element) { return Expand(element, element.Node.text().get()); }

    void Report(const Element& where, std::string_view mistake);
    std::vector<std::string> Mistakes;

private:
    void AddChildren(const Element& element, std::vector<Element>& children);
    void CheckDepth(const Element& element);

    AssetStore& store_;
    std::unordered_map<std::string, std::unique_ptr<AuthoredFile>> files_;
    std::deque<Names> names_;
    std::deque<std::string> expanded_;
    size_t elements_ = 0;
};

}  // namespace Engine
