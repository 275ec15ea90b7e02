#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// An element of an XML document, or a text between elements, which has no name. Texts of nothing but white space are
/// left out. Document types are not read and entities of one's own not known, so a document reaches no other file.
struct XmlNode {
    static constexpr std::string_view XmlNamespace = "http://www.w3.org/XML/1998/namespace";  // of xml:lang

    struct Attribute {
        std::string Namespace, Name, Value;
    };

    std::string Namespace, Name;  // without prefix
    std::string OwnText;          // of a text
    std::vector<Attribute> Attributes;
    std::vector<XmlNode> Children;

    /// Throws with the reason when the text is not well-formed.
    static XmlNode Parse(std::string_view document);

    /// Null when there is none.
    const XmlNode* Child(std::string_view namespaceName, std::string_view name) const;
    /// At any depth, in the order of the document.
    std::vector<const XmlNode*> Descendants(std::string_view namespaceName, std::string_view name) const;
    /// Null when there is none.
    const std::string* Find(std::string_view attribute, std::string_view namespaceName = {}) const;
    /// The texts of all descendants, joined.
    std::string Text() const;
};

}  // namespace Engine
