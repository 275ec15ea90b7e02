/*
 * Turns XML text into elements that carry their file, their scope of names and their depth. Open
 * parses a file once, and OpenTemplate gives a template a scope of its own; Children then opens
 * includes and stores styles in the scope, from where Styles fetches them by name. A style is
 * therefore found only after Children has passed it. Views handed out point into the documents or
 * into the kept expansions, so they live as long as this object.
 */
#include "engine/assets/authored_files.h"

#include <algorithm>

namespace Engine {

namespace {

// Depth grows with each child, include and style on the way, so a file that includes itself gets
// here soon.
constexpr int maxDepth = 200;
/// Includes and templates that double each other stay far below the depth and still never end.
constexpr size_t maxElements = 500'000;

template <class Map>
const auto* FindIn(const Map& map, std::string_view name) {
    const auto found = map.find(name);
    return found == map.end() ? nullptr : &found->second;
}

/// The next word of a text in which blanks separate.
std::string_view TakeWord(std::string_view& text) {
    // At the end of the text the search gives npos, which min turns into the size; the word is
    // then empty.
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
    const std::string_view word = text.substr(0, text.find_first_of(" \t\r\n"));
    text.remove_prefix(word.size());
    return word;
}

/// "Path:line: ". The parser's offset may lie beyond the text, when it had to convert the encoding.
std::string PlaceIn(const AuthoredFile& file, ptrdiff_t offset) {
    const auto before = std::string_view(file.Text).substr(0, static_cast<size_t>(std::max<ptrdiff_t>(offset, 0)));
    return file.Path + ":" + std::to_string(1 + std::ranges::count(before, '\n')) + ": ";
}

}  // namespace

void AuthoredFiles::Report(const Element& where, std::string_view mistake) {
    std::string line;
    if (where.File) {
        line = PlaceIn(*where.File, where.Node.offset_debug());
    }
    Mistakes.push_back(line + std::string(mistake));
}

Element AuthoredFiles::Open(std::string_view id, const Element& user) {
    if (!store_.Contains(id)) {
        Report(user, "there is no asset " + Quoted(id));
        return {};
    }
    // Kept by pointer, since elements refer to the file while the map grows. One that failed to
    // parse stays here with an empty document, so its mistake is told once.
    std::unique_ptr<AuthoredFile>& file = files_[std::string(id)];
    if (!file) {
        file = std::make_unique<AuthoredFile>(AuthoredFile{store_.ReadAuthored(id), {}});
        const auto result = file->Document.load_buffer(file->Text.data(), file->Text.size());
        if (!result) {
            Mistakes.push_back(PlaceIn(*file, result.offset) + result.description());
            file->Document.reset();
        }
    }
    names_.emplace_back();
    // An include shares the scope of its user: styles it defines are known to the including file.
    return {file->Document.document_element(), file.get(), user.Names ? user.Names : &names_.back(), user.Depth};
}

Element AuthoredFiles::OpenTemplate(std::string_view id, const Element& user) {
    Element root = Open(id, user);
    if (!root.Node) return {};
    if (root.Name() != "template") {
        Report(user, Quoted(id) + " is no template");
        return {};
    }
    root.Names = &names_.emplace_back();
    root.Names->Outer = user.Names;
    for (const pugi::xml_node parameter : root.Node.children("parameter")) {
        const char* name = parameter.attribute("name").value();
        const pugi::xml_attribute given = user.Node.attribute(name), usual = parameter.attribute("value");
        // Opened on its own, without a user, a template is not asked for its values.
        if (!given && !usual && user.Node) {
            Report(user, Quoted(id) + " needs the attribute " + name);
        }
        // A given value is expanded in the user's scope, so a template within a template can pass
        // its own parameters on. The parameters must be filled before Children runs below, as the
        // path of an include may use them.
        root.Names->Parameters[name] = given ? Expand(user, given.value()) : usual.value();
    }
    for (const Element& child : Children(root)) {
        if (child.Name() == "object") return child;
    }
    Report(root, "a template needs an <object>");
    return {};
}

std::vector<Element> AuthoredFiles::Children(const Element& element) {
    std::vector<Element> children;
    AddChildren(element, children);
    return children;
}

void AuthoredFiles::AddChildren(const Element& element, std::vector<Element>& children) {
    for (const pugi::xml_node node : element.Node.children()) {
        const Element child{node, element.File, element.Names, element.Depth + 1};
        if (node.type() != pugi::node_element || child.Name() == "parameter") continue;
        CheckDepth(child);
        if (child.Name() == "style") {
            // A later style of the same name in this scope replaces the earlier.
            element.Names->Styles[node.attribute("name").value()] = child;
        } else if (child.Name() == "include") {
            AddChildren(Open(Attribute(child, "file"), child), children);
        } else {
            children.push_back(child);
        }
    }
}

void AuthoredFiles::CheckDepth(const Element& element) {
    if (element.Depth < maxDepth && ++elements_ <= maxElements) return;
    Report(element, element.Depth < maxDepth ? "the file expands to too many elements" : "the file contains itself");
    throw EndlessFile();
}

std::vector<Element> AuthoredFiles::Styles(const Element& element) {
    std::vector<Element> styles;
    std::string_view text = Attribute(element, "style");
    for (std::string_view name = TakeWord(text); !name.empty(); name = TakeWord(text)) {
        const Element* style = nullptr;
        for (const Names* names = element.Names; names && !style; names = names->Outer) {
            style = FindIn(names->Styles, name);
        }
        if (!style) {
            Report(element, "there is no style " + Quoted(name));
            continue;
        }
        styles.push_back(*style);
        // Depth of the use, not of the definition: a style that names itself goes deeper each
        // round until CheckDepth ends it.
        styles.back().Depth = element.Depth + 1;
        CheckDepth(styles.back());
    }
    return styles;
}

std::string_view AuthoredFiles::Attribute(const Element& element, const char* name) {
    return Expand(element, element.Node.attribute(name).value());
}

std::string_view AuthoredFiles::Expand(const Element& element, std::string_view text) {
    if (element.Names->Parameters.empty() || text.find('{') == text.npos) return text;
    std::string expanded;
    while (!text.empty()) {
        const size_t open = std::min(text.find('{'), text.size()), close = text.find('}', open);
        const std::string_view* value =
            close == text.npos ? nullptr : FindIn(element.Names->Parameters, text.substr(open + 1, close - open - 1));
        // With a = 1 and no b, "{a}x{b}" gives "1", then "x{" as plain text, then "b}": "1x{b}".
        // Inserted values are not searched again.
        const size_t end = value ? open : std::min(open + 1, text.size());  // other braces are part of the text
        expanded += text.substr(0, end);
        if (value) expanded += *value;
        text.remove_prefix(value ? close + 1 : end);
    }
    return expanded_.emplace_back(std::move(expanded));
}

}  // namespace Engine
