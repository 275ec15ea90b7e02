/*
 * Copies pugixml's tree into nodes that own their strings, with prefixes resolved to namespaces,
 * and searches the copy. Parse loads the document and Convert descends from its root element,
 * asking NamespaceOf for the prefixes it meets. The searches return pointers into the tree, which
 * hold only as long as its nodes stay where they are.
 */
#include "engine/services/xml.h"

#include <algorithm>
#include <pugixml.hpp>
#include <stdexcept>

namespace Engine {

namespace {

// A name cut at its first colon: "a:b" gives "a" and "b", while "b" has an empty prefix. Both
// parts are views into the text given.
struct Name {
    std::string_view Prefix, Local;

    explicit Name(std::string_view name) {
        const size_t colon = name.find(':');
        Prefix = colon == name.npos ? std::string_view() : name.substr(0, colon);
        Local = colon == name.npos ? name : name.substr(colon + 1);
    }
};

/// The declaration in force is the one of the nearest element that has one.
std::string NamespaceOf(pugi::xml_node element, std::string_view prefix) {
    // This prefix is bound by the XML standard and needs no declaration.
    if (prefix == "xml") return std::string(XmlNode::XmlNamespace);
    const std::string declaration = prefix.empty() ? "xmlns" : "xmlns:" + std::string(prefix);
    // The search starts at the element itself and goes outward. An empty xmlns="" on the way ends
    // it too, and takes the element out of the outer default namespace.
    for (; element; element = element.parent())
        if (const auto attribute = element.attribute(declaration.c_str())) return attribute.value();
    if (prefix.empty()) return {};
    throw std::runtime_error("The namespace prefix " + std::string(prefix) + " is not declared.");
}

XmlNode Convert(pugi::xml_node source, int depth = 0) {
    constexpr int maxDepth = 100;
    // The root has depth 0, so 101 levels pass. The limit also bounds the recursion of Collect and
    // Text, which walk the result.
    if (depth > maxDepth) throw std::runtime_error("The XML document is nested too deeply.");
    XmlNode node;
    // Besides plain texts these are CDATA sections, which pugixml keeps by default; comments it
    // drops.
    if (source.type() != pugi::node_element) {
        node.OwnText = source.value();
        return node;
    }
    const Name name(source.name());
    node.Namespace = NamespaceOf(source, name.Prefix);
    node.Name = name.Local;
    for (const auto attribute : source.attributes()) {
        const Name attributeName(attribute.name());
        if (attributeName.Prefix == "xmlns" || attributeName.Local == "xmlns") continue;
        // An attribute without a prefix has no namespace, since the default one applies to
        // elements only.
        node.Attributes.push_back(
            {attributeName.Prefix.empty() ? std::string() : NamespaceOf(source, attributeName.Prefix),
             std::string(attributeName.Local), attribute.value()});
    }
    for (const auto child : source.children()) node.Children.push_back(Convert(child, depth + 1));
    return node;
}

void Collect(const XmlNode& node, std::string_view namespaceName, std::string_view name,
             std::vector<const XmlNode*>& found) {
    for (const XmlNode& child : node.Children) {
        if (child.Name == name && child.Namespace == namespaceName) found.push_back(&child);
        // Matches are searched as well, so one inside another is found too, after the outer one.
        Collect(child, namespaceName, name, found);
    }
}

}  // namespace

XmlNode XmlNode::Parse(std::string_view document) {
    pugi::xml_document parsed;
    const auto result = parsed.load_buffer(document.data(), document.size());
    if (!result) {
        // The offset counts in the parser's own copy, which is longer when it had to convert the encoding.
        const auto line = std::ranges::count(document.substr(0, static_cast<size_t>(result.offset)), '\n') + 1;
        throw std::runtime_error("Line " + std::to_string(line) + ": " + result.description());
    }
    return Convert(parsed.document_element());
}

const XmlNode* XmlNode::Child(std::string_view namespaceName, std::string_view name) const {
    const auto child = std::find_if(Children.begin(), Children.end(), [&](const XmlNode& node) {
        return node.Name == name && node.Namespace == namespaceName;
    });
    return child == Children.end() ? nullptr : &*child;
}

std::vector<const XmlNode*> XmlNode::Descendants(std::string_view namespaceName, std::string_view name) const {
    std::vector<const XmlNode*> found;
    Collect(*this, namespaceName, name, found);
    return found;
}

const std::string* XmlNode::Find(std::string_view attribute, std::string_view namespaceName) const {
    for (const Attribute& a : Attributes)
        if (a.Name == attribute && a.Namespace == namespaceName) return &a.Value;
    return nullptr;
}

std::string XmlNode::Text() const {
    std::string text = OwnText;
    // Depth first, so that the order of the document is kept: <a>x<b>y</b>z</a> gives "xyz".
    for (const XmlNode& child : Children) text += child.Text();
    return text;
}

}  // namespace Engine
