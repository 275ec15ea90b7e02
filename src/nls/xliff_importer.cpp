/*
 * Turns an XLIFF document into a flat list of translation units. ImportXliff parses the text and
 * passes the trans-unit elements in turn to ReadUnit, which copies what it needs out of the tree.
 */
#include "nls/xliff_importer.h"

#include <charconv>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/services/xml.h"

namespace Vornholt::NLS {

using Engine::XmlNode;

namespace {

constexpr std::string_view xliff = "urn:oasis:names:tc:xliff:document:1.2";

std::optional<TranslationUnit> ReadUnit(const XmlNode& element) {
    // An empty target still wins over the source: the text then comes from the fallback language.
    const XmlNode* text = element.Child(xliff, "target");
    if (!text) text = element.Child(xliff, "source");
    const std::string* id = element.Find("id");
    // The language is that of the chosen element: a French target beside an English source gives a
    // French unit.
    const std::string* language = text ? text->Find("lang", XmlNode::XmlNamespace) : nullptr;
    if (!id || !language) return {};

    const XmlNode* note = element.Child(xliff, "note");
    TranslationUnit unit{*id, *language, text->Text(), note ? note->Text() : ""};
    if (const std::string* width = element.Find("maxwidth")) {
        // Text that does not start with a number leaves MaxCharacters at 0, while "12px" gives 12.
        std::from_chars(width->data(), width->data() + width->size(), unit.MaxCharacters);
    }
    const std::string* translate = element.Find("translate");
    // A missing attribute counts as no.
    unit.DoTranslate = translate && Engine::EqualIgnoringCase(*translate, "yes");
    return unit;
}

}  // namespace

std::optional<std::vector<TranslationUnit>> ImportXliff(std::string_view document) {
    XmlNode root;
    try {
        root = XmlNode::Parse(document);
    } catch (const std::exception& failure) {
        Engine::Logger::Get("NLSXLIFFImporter").Error("Failed to parse xliff document.", failure);
        return {};
    }
    std::vector<TranslationUnit> units;
    for (const XmlNode* element : root.Descendants(xliff, "trans-unit")) {
        if (auto unit = ReadUnit(*element)) units.push_back(std::move(*unit));
    }
    // Empty, not none, for a well-formed document without usable units.
    return units;
}

}  // namespace Vornholt::NLS
